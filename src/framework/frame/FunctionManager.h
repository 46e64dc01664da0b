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

    // LoadTemplate and LoadTemplateFromFile replace the functions document. Call them before AddFunction and similar
    // functions, which add an element to the current document.
    void LoadTemplate(std::u16string_view xml);
    void LoadTemplateFromFile(const std::filesystem::path& file);
    XmlDocument GetDocument() const;

    // Each call adds one function that the DTM offers to its frame. Throws CBaseException (InvalidKey) if another
    // function has the same id. AddActiveXFunction and AddStandardFunction add functions that open a user interface.
    // `applicationId` identifies one of the standard functions that FDT defines. `isPrintable` tells the frame whether
    // the function has a document that can be printed.
    IFunction& AddFunction(std::int32_t id, std::u16string_view label, FunctionOnlineMode mode, bool isPrintable);
    IFunction& AddActiveXFunction(std::int32_t id, std::u16string_view label, std::u16string_view progId,
                                  FunctionOnlineMode mode, bool isPrintable);
    IFunction& AddStandardFunction(std::int32_t id, FdtApplicationId applicationId, std::u16string_view progId,
                                   FunctionOnlineMode mode, bool isPrintable);
    void RegisterFunction(std::unique_ptr<IFunction> function); // Does not add an element to the functions document.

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
    // Describes the element that represents a function in the functions document.
    struct FunctionElementFormat
    {
        std::u16string_view name;
        std::u16string_view printableAttribute; // The name of the attribute that stores `isPrintable`.
        bool hasLabel;
        bool hasUserInterface;
    };
    void AppendFunctionElement(const FunctionElementFormat& format, std::int32_t id, bool isPrintable,
                               FdtApplicationId applicationId);
    IFunction& Register(std::unique_ptr<CFunctionBase> function, std::u16string_view label, FunctionOnlineMode mode);
    IFunction* FindFunction(std::int32_t id) const;
    void SetDocument(const XmlDocument& document);
    void UpdateStatus(FdtOperationPhase phase);

    IDTMStatus* m_status = nullptr;
    IDTMNotification* m_notification = nullptr;
    CUIManager* m_userInterfaces = nullptr;
    IDTMBaseCallback* m_callback = nullptr;

    // Guards the members below. To prevent deadlocks, never lock this mutex while holding the mutex of CUIManager. The
    // reverse order is allowed.
    mutable std::mutex m_mutex;
    XmlDocument m_document;
    std::map<std::int32_t, std::unique_ptr<IFunction>> m_functions;
};
