// The functions that a DTM offers to the frame: their entries, and the document that describes them. Functions are
// added once, at the start. What may run the document says, as the frame last got it. Any thread may ask.
#pragma once

#include "framework/frame/Function.h"
#include "platform/Xml.h"

#include <filesystem>
#include <map>
#include <memory>
#include <mutex>

class IDTMBaseCallback;

// The id in a function call of the frame, 0 without one. Throws CBaseException for another document.
std::int32_t ReadFunctionId(std::u16string_view functionCall);

class CFunctionManager
{
public:
    void Initialize(IDTMStatus& status, IDTMNotification& notification, CUIManager& userInterfaces,
                    IDTMBaseCallback& callback);

    // The document to which functions are added. Replaces the one before, with what was added to it.
    void LoadTemplate(std::u16string_view xml);
    void LoadTemplateFromFile(const std::filesystem::path& file);
    XmlDocument GetDocument() const;

    // Throw CBaseException InvalidKey for an id that is taken. The manager owns the function.
    IFunction& AddFunction(std::int32_t id, std::u16string_view label, FunctionOnlineMode mode, bool isPrintable);
    IFunction& AddActiveXFunction(std::int32_t id, std::u16string_view label, std::u16string_view progId,
                                  FunctionOnlineMode mode, bool isPrintable);
    IFunction& AddStandardFunction(std::int32_t id, FdtApplicationId applicationId, std::u16string_view progId,
                                   FunctionOnlineMode mode, bool isPrintable);
    void RegisterFunction(std::unique_ptr<IFunction> function);

    // All below throw CBaseException. The arguments are documents of the frame.
    Text GetXML(std::u16string_view operationPhase);
    void ExecuteFunction(std::u16string_view invokeId, std::u16string_view functionCall);
    Text FindActiveXClassId(std::u16string_view functionCall) const; // Without braces.
    Text FindActiveXProgId(std::u16string_view functionCall) const;

    // A function call of our own. With `check` only if the function may run, or be printed, now.
    Text CreateFunctionCall(std::int32_t id, bool check, FdtOperationPhase phase, FdtApplicationId applicationId) const;
    Text CreatePrintFunctionCall(std::int32_t id, bool check, FdtOperationPhase phase,
                                 FdtApplicationId applicationId) const;
    void CheckFunctionAvailable(std::int32_t id, bool forPrint) const;

private:
    struct Element
    {
        std::u16string_view name;
        std::u16string_view printable; // The name of that attribute.
        bool hasLabel;
        bool hasUserInterface;
    };
    void AppendElement(const Element& element, std::int32_t id, bool isPrintable, FdtApplicationId applicationId);
    IFunction& Register(std::unique_ptr<CFunctionBase> function, std::u16string_view label, FunctionOnlineMode mode);
    IFunction* FindFunction(std::int32_t id) const;
    void SetDocument(const XmlDocument& document);
    void UpdateStatus(FdtOperationPhase phase);

    IDTMStatus* m_status = nullptr;
    IDTMNotification* m_notification = nullptr;
    CUIManager* m_userInterfaces = nullptr;
    IDTMBaseCallback* m_callback = nullptr;

    mutable std::mutex m_mutex; // Guards the members below. The user-interface manager's lock may be taken inside.
    XmlDocument m_document;
    std::map<std::int32_t, std::unique_ptr<IFunction>> m_functions;
};
