// The functions that a DTM offers to the frame. Add them all before other threads use this class.
#pragma once

#include "framework/frame/Function.h"
#include "platform/Xml.h"

#include <filesystem>
#include <map>
#include <memory>
#include <mutex>

class IDTMBaseCallback;

// Returns 0 if the function call has no function id. Throws CBaseException if the document is not a function call at
// all.
std::int32_t ReadFunctionId(std::u16string_view functionCall);

class CFunctionManager
{
public:
    void Initialize(IDTMStatus& status, IDTMNotification& notification, CUIManager& userInterfaces,
                    IDTMBaseCallback& callback);

    // Call LoadTemplate() or LoadTemplateFromFile() before adding any DTM functions. They replace the whole functions
    // document.
    void LoadTemplate(std::u16string_view functionsDocument);
    void LoadTemplateFromFile(const std::filesystem::path& file);

    XmlDocument GetDocument() const;

    // Set `isPrintable` if the function can print a report. Throws CBaseException (InvalidKey) if `id` is already in
    // use.
    IFunction& AddFunction(std::int32_t id, std::u16string_view labelKey, FunctionOnlineMode mode, bool isPrintable);

    // Like AddFunction(), but the DTM function opens the user interface `progId`.
    IFunction& AddActiveXFunction(std::int32_t id, std::u16string_view labelKey, std::u16string_view progId,
                                  FunctionOnlineMode mode, bool isPrintable);

    // Like AddActiveXFunction(), but for one of the standard functions that FDT defines.
    IFunction& AddStandardFunction(std::int32_t id, FdtApplicationId applicationId, std::u16string_view progId,
                                   FunctionOnlineMode mode, bool isPrintable);

    // Adds the implementation of a DTM function whose description is already in the functions document.
    void RegisterFunction(std::unique_ptr<IFunction> function);

    // These functions handle requests from the frame and throw CBaseException on failure. `operationPhase` and
    // `functionCall` are XML documents.
    Text GetXML(std::u16string_view operationPhase); // Returns the functions document, updated for this phase.
    void ExecuteFunction(std::u16string_view invokeId, std::u16string_view functionCall);
    Text FindActiveXClassId(std::u16string_view functionCall) const; // Returns the class id without braces.
    Text FindActiveXProgId(std::u16string_view functionCall) const;

    // Returns the document that asks the frame to open a DTM function. Throws CBaseException if `checkEnabled` is true
    // and the function is disabled.
    Text CreateFunctionCall(std::int32_t id, bool checkEnabled, FdtOperationPhase phase,
                            FdtApplicationId applicationId) const;

    // Returns the document that asks the frame to print a report. Throws CBaseException if `checkPrintable` is true and
    // the function has no report.
    Text CreatePrintFunctionCall(std::int32_t id, bool checkPrintable, FdtOperationPhase phase,
                                 FdtApplicationId applicationId) const;

    // Checks that the DTM function was enabled when GetXML() was last called or, if `forPrint` is true, that the
    // function can print a report. Throws CBaseException (FunctionNotFound) if the check fails.
    void CheckFunctionAvailable(std::int32_t id, bool forPrint) const;

private:
    // Describes the XML element of a DTM function in the functions document.
    struct FunctionElementFormat
    {
        std::u16string_view elementName;
        std::u16string_view printableAttributeName; // The attribute that stores `isPrintable`.
        bool hasLabel;
        bool hasUserInterface;
    };
    void AppendFunctionElement(const FunctionElementFormat& format, std::int32_t id, bool isPrintable,
                               FdtApplicationId applicationId);
    IFunction& ConfigureAndRegister(std::unique_ptr<CFunctionBase> function, std::u16string_view labelKey,
                                    FunctionOnlineMode mode);
    IFunction* FindFunction(std::int32_t id) const;
    void SetDocument(const XmlDocument& document);
    void UpdateStatus(FdtOperationPhase phase);

    IDTMStatus* m_status = nullptr;
    IDTMNotification* m_frameNotifier = nullptr;
    CUIManager* m_userInterfaces = nullptr;
    IDTMBaseCallback* m_callback = nullptr;

    // Guards the members below. Never lock it while holding CUIManager's mutex, or the two may deadlock.
    mutable std::mutex m_mutex;
    XmlDocument m_functionsDocument;
    std::map<std::int32_t, std::unique_ptr<IFunction>> m_functions;
};
