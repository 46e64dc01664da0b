// Manages the functions that a DTM offers to its frame, and the functions document, which describes them to the frame.
//
// All functions must be added during the initialization of the DTM. After that, this class is thread-safe. A function
// can only be executed if it was enabled in the functions document that the frame last requested.
#pragma once

#include "framework/frame/Function.h"
#include "platform/Xml.h"

#include <filesystem>
#include <map>
#include <memory>
#include <mutex>

class IDTMBaseCallback;

// Returns the id of the function that a function call document refers to, or 0 if the document does not contain an id.
// Throws CBaseException if `functionCall` is not a function call document.
std::int32_t ReadFunctionId(std::u16string_view functionCall);

class CFunctionManager
{
public:
    void Initialize(IDTMStatus& status, IDTMNotification& notification, CUIManager& userInterfaces,
                    IDTMBaseCallback& callback);

    // Both functions replace the functions document. They must be called before any function is added, because the
    // elements of the functions are added to the current document.
    void LoadTemplate(std::u16string_view xml);
    void LoadTemplateFromFile(const std::filesystem::path& file);
    XmlDocument GetDocument() const;

    // These functions add a function, which this class then owns. They throw CBaseException (InvalidKey) if another
    // function has the same id. AddActiveXFunction and AddStandardFunction add functions that open a user interface.
    // `applicationId` identifies one of the standard functions that FDT defines.
    IFunction& AddFunction(std::int32_t id, std::u16string_view label, FunctionOnlineMode mode, bool isPrintable);
    IFunction& AddActiveXFunction(std::int32_t id, std::u16string_view label, std::u16string_view progId,
                                  FunctionOnlineMode mode, bool isPrintable);
    IFunction& AddStandardFunction(std::int32_t id, FdtApplicationId applicationId, std::u16string_view progId,
                                   FunctionOnlineMode mode, bool isPrintable);
    void RegisterFunction(std::unique_ptr<IFunction> function);

    // These functions handle the requests of the frame. `operationPhase` and `functionCall` are XML documents from the
    // frame. All of these functions throw CBaseException on failure.
    Text GetXML(std::u16string_view operationPhase);
    void ExecuteFunction(std::u16string_view invokeId, std::u16string_view functionCall);
    Text FindActiveXClassId(std::u16string_view functionCall) const; // Returns the class id without braces.
    Text FindActiveXProgId(std::u16string_view functionCall) const;

    // These functions create a function call document, with which the DTM asks the frame to open or print one of the
    // DTM's functions. If `check` is true, CreateFunctionCall throws CBaseException if the function is disabled, and
    // CreatePrintFunctionCall throws CBaseException if the function cannot be printed.
    Text CreateFunctionCall(std::int32_t id, bool check, FdtOperationPhase phase, FdtApplicationId applicationId) const;
    Text CreatePrintFunctionCall(std::int32_t id, bool check, FdtOperationPhase phase,
                                 FdtApplicationId applicationId) const;
    void CheckFunctionAvailable(std::int32_t id, bool forPrint) const;

private:
    // Describes how a function is written to the functions document.
    struct FunctionElementFormat
    {
        std::u16string_view name;
        std::u16string_view printableAttribute; // The attribute that says whether the function can be printed.
        bool hasLabel;
        bool hasUserInterface;
    };
    void AppendFunctionElement(const FunctionElementFormat& element, std::int32_t id, bool isPrintable,
                               FdtApplicationId applicationId);
    IFunction& Register(std::unique_ptr<CFunctionBase> function, std::u16string_view label, FunctionOnlineMode mode);
    IFunction* FindFunction(std::int32_t id) const;
    void SetDocument(const XmlDocument& document);
    void UpdateStatus(FdtOperationPhase phase);

    IDTMStatus* m_status = nullptr;
    IDTMNotification* m_notification = nullptr;
    CUIManager* m_userInterfaces = nullptr;
    IDTMBaseCallback* m_callback = nullptr;

    // Guards the members below. The mutex of CUIManager may be locked while this mutex is held, but never the other way
    // round, otherwise there could be a deadlock.
    mutable std::mutex m_mutex;
    XmlDocument m_document;
    std::map<std::int32_t, std::unique_ptr<IFunction>> m_functions;
};
