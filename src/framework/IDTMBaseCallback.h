// Override these functions to adapt CDTMBase to your DTM. If a function throws an exception, the exception is logged
// and the current request is rejected.
#pragma once

#include "framework/base/FdtEnumerations.h"
#include "platform/Guid.h"
#include "platform/Variant.h"

class CDTMInformationDocument;
class CDTMParameterDocument;
class CDeviceType;
class XmlDocument;

// The events passed to Callback_StatusChanged(). Loaded and Saved are also sent after a failure.
enum class DTMStatusEvent : std::int32_t
{
    StateChanged = 1, // Currently not sent.
    Loading,
    Loaded,
    Saving,
    Saved,
    SystemGuiLabelChanged // Currently not sent.
};

class IDTMBaseCallback
{
public:
    // `localeId` is a Windows locale id, such as "1031".
    virtual void Callback_SetLanguage(std::u16string_view /*localeId*/) {}

    virtual bool Callback_IsDeviceTypeSupported(const CDeviceType&) { return false; }
    virtual Text Callback_GetVersionInfo() const { return {}; }

    // Override this to add data to the information document, which describes the DTM to the frame application.
    virtual void Callback_FillInformationDocument(CDTMInformationDocument&) {}

    // Override this instead of Callback_FillInformationDocument() to build the entire information document.
    virtual Text Callback_GetInformationDocument() { return {}; }

    virtual GUID Callback_GetClassID() const { return {}; }
    virtual void Callback_ConfigureLogging() {} // Called before anything is logged.

    // Override this to register the objects that are saved in the data set.
    virtual void Callback_Initialize(const CDeviceType&) {}

    // Return the DTM's name, which is shown to users and written to the log.
    virtual Text Callback_GetTag() const { return u"_tag_not_available"; }

    // The next five functions handle the frame application's calls to IDtm. Return false to reject the request.
    virtual bool Callback_SetCommunication() { return true; }

    // If the DTM still needs the communication channel, set `signalLater` and return true. Call
    // SignalPreparedToReleaseCommunication() when the channel can be released.
    virtual bool Callback_PrepareToReleaseCommunication(bool& signalLater)
    {
        signalLater = false;
        return true;
    }

    virtual bool Callback_ReleaseCommunication() { return true; }
    virtual bool Callback_PrepareToRelease() { return true; }
    virtual bool Callback_PrepareToDelete() { return true; }

    // Runs a DTM function that has no user interface. Return true on success. If the function is still running on
    // return, set `signalLater`, and call SignalFunctionFinished() when it ends.
    virtual bool Callback_ExecuteFunction(std::int32_t /*functionId*/, std::u16string_view /*invokeId*/,
                                          std::u16string_view /*text*/, bool& signalLater)
    {
        signalLater = false;
        return false;
    }

    // Override this to add your DTM's own data to the parameter document.
    virtual void Callback_FillParameterDocument(CDTMParameterDocument&) {}

    // Override this to store new parameters from the frame application. Return true if the data set has changed. To
    // reject the parameters, throw an exception.
    virtual bool Callback_SetParameterDocument(CDTMParameterDocument&) { return false; }

    virtual void Callback_Reserved18(std::int32_t, std::int32_t, std::int32_t) {}
    virtual void Callback_StatusChanged(DTMStatusEvent) {}
    virtual void Callback_UpdateFunctionsDocument(const XmlDocument&, FdtOperationPhase) {}

    // The DTM's own user interfaces call these functions to read and write values. An override should return VT_EMPTY
    // for an unknown name, and false to reject a new value.
    virtual Variant Callback_GetItem(std::u16string_view /*name*/) { return {}; }
    virtual bool Callback_SetItem(std::u16string_view /*name*/, const VARIANT&) { return true; }

    virtual void Callback_OnChildParameterChanged(std::u16string_view /*text*/) {}

    virtual bool Callback_Reserved24(std::int32_t) { return true; }
    virtual bool Callback_Reserved25(std::int32_t) { return true; }

    // Return a document that helps the frame application recognize the devices of this DTM on the bus.
    virtual Text Callback_GetDeviceIdentificationInformation(const CDeviceType&, std::u16string_view /*protocolId*/)
    {
        return {};
    }

protected:
    ~IDTMBaseCallback() = default;
};
