// Manages the functions that a DTM offers to its frame, and the functions document that describes them. Add all
// functions during the initialization of the DTM. After that, this class is thread-safe. A function can only be
// executed if it was enabled when the frame last requested the document.
#pragma once

#include "framework/frame/Function.h"
#include "platform/Xml.h"

#include <filesystem>
#include <map>
#include <memory>
#include <mutex>

class IDTMBaseCallback;

// Returns the function id from a function call document, or 0 if the document does not contain an id. Throws
// CBaseException if `functionCall` is another kind of document.
std::int32_t ReadFunctionId(std::u16string_view functionCall);

class CFunctionManager
{
public:
    void Initialize(IDTMStatus& status, IDTMNotification& notification, CUIManager& userInterfaces,
                    IDTMBaseCallback& callback);

    // Load the document to which the functions are added. Must be called before any function is added, because the
    // previous document is discarded.
    void LoadTemplate(std::u16string_view xml);
    void LoadTemplateFromFile(const std::filesystem::path& file);
    XmlDocument GetDocument() const;

    // Throw CBaseException (InvalidKey) if another function has the same id. The manager owns the function.
    IFunction& AddFunction(std::int32_t id, std::u16string_view label, FunctionOnlineMode mode, bool isPrintable);
    IFunction& AddActiveXFunction(std::int32_t id, std::u16string_view label, std::u16string_view progId,
                                  FunctionOnlineMode mode, bool isPrintable);
    IFunction& AddStandardFunction(std::int32_t id, FdtApplicationId applicationId, std::u16string_view progId,
                                   FunctionOnlineMode mode, bool isPrintable);
    void RegisterFunction(std::unique_ptr<IFunction> function);

    // Handle the requests of the frame. `operationPhase` and `functionCall` are documents from the frame. These
    // functions throw CBaseException.
    Text GetXML(std::u16string_view operationPhase);
    void ExecuteFunction(std::u16string_view invokeId, std::u16string_view functionCall);
    Text FindActiveXClassId(std::u16string_view functionCall) const; // Without braces.
    Text FindActiveXProgId(std::u16string_view functionCall) const;

    // Create a function call document. If `check` is true, CreateFunctionCall throws CBaseException if the function is
    // disabled, and CreatePrintFunctionCall throws if the function cannot be printed.
    Text CreateFunctionCall(std::int32_t id, bool check, FdtOperationPhase phase, FdtApplicationId applicationId) const;
    Text CreatePrintFunctionCall(std::int32_t id, bool check, FdtOperationPhase phase,
                                 FdtApplicationId applicationId) const;
    void CheckFunctionAvailable(std::int32_t id, bool forPrint) const;

private:
    struct Element
    {
        std::u16string_view name;
        std::u16string_view printableAttribute; // The name of the attribute for isPrintable.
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

    // Guards the members below. To avoid deadlocks, never lock this mutex while the mutex of CUIManager is held. The
    // other order is allowed.
    mutable std::mutex m_mutex;
    XmlDocument m_document;
    std::map<std::int32_t, std::unique_ptr<IFunction>> m_functions;
};
