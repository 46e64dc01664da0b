// The functions that a DTM offers to the frame application. Add them all before other threads use this class.
#pragma once

#include "framework/frame/Function.h"
#include "platform/Xml.h"

#include <filesystem>
#include <map>
#include <memory>
#include <mutex>

class IDTMBaseCallback;

// Returns the function id from the XML document `functionCall`, or 0 if the id is missing. Throws CBaseException if
// `functionCall` is not a valid function call document.
std::int32_t ReadFunctionId(std::u16string_view functionCall);

class CFunctionManager
{
public:
    void Initialize(IDTMStatus& status, IDTMNotification& notification, CUIManager& userInterfaces,
                    IDTMBaseCallback& callback);

    // Loads a list of DTM functions from an XML document. Call this before adding other DTM functions, because the
    // whole list is replaced.
    void LoadTemplate(std::u16string_view functionsDocument);
    void LoadTemplateFromFile(const std::filesystem::path& file);

    XmlDocument GetDocument() const;

    // The next four functions throw CBaseException (InvalidKey) if the id is already in use.
    IFunction& AddFunction(std::int32_t id, std::u16string_view labelKey, FunctionOnlineMode mode, bool isPrintable);
    IFunction& AddActiveXFunction(std::int32_t id, std::u16string_view labelKey, std::u16string_view progId,
                                  FunctionOnlineMode mode, bool isPrintable);

    // Like AddActiveXFunction(), but for a function that FDT defines, such as "Configuration".
    IFunction& AddStandardFunction(std::int32_t id, FdtApplicationId applicationId, std::u16string_view progId,
                                   FunctionOnlineMode mode, bool isPrintable);

    // Use this instead of AddFunction() if the DTM function is already in the XML document passed to LoadTemplate().
    void RegisterFunction(std::unique_ptr<IFunction> function);

    // These functions throw CBaseException on failure. `operationPhase` and `functionCall` are XML documents.
    Text GetXML(std::u16string_view operationPhase); // Updates and returns the XML list of DTM functions.
    void ExecuteFunction(std::u16string_view invokeId, std::u16string_view functionCall);
    Text FindActiveXClassId(std::u16string_view functionCall) const; // Returns the class id without braces.
    Text FindActiveXProgId(std::u16string_view functionCall) const;

    // These functions return an XML request to open a DTM function or to print its report. They throw CBaseException if
    // `checkEnabled` is true and the DTM function is disabled, or if `checkPrintable` is true and there is no report.
    Text CreateFunctionCall(std::int32_t id, bool checkEnabled, FdtOperationPhase phase,
                            FdtApplicationId applicationId) const;
    Text CreatePrintFunctionCall(std::int32_t id, bool checkPrintable, FdtOperationPhase phase,
                                 FdtApplicationId applicationId) const;

    // Throws CBaseException if the DTM function has no report to print (`forPrint` is true), or if the DTM function was
    // disabled when GetXML() was last called (`forPrint` is false).
    void CheckFunctionAvailable(std::int32_t id, bool forPrint) const;

private:
    // Tells AppendFunctionElement() which XML element and attributes to create for a DTM function.
    struct FunctionElementFormat
    {
        std::u16string_view elementName;
        std::u16string_view printableAttributeName; // The attribute that says whether the DTM function has a report.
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

    // Guards the members below. Never lock this mutex while holding CUIManager's mutex, to avoid a deadlock.
    mutable std::mutex m_mutex;
    XmlDocument m_functionsDocument;
    std::map<std::int32_t, std::unique_ptr<IFunction>> m_functions;
};
