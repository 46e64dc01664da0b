// The hooks that a DTM can override to customize CDTMBase. If a hook throws, the framework logs the exception and
// rejects the current request.
#pragma once

#include "framework/base/FdtEnumerations.h"
#include "platform/Guid.h"
#include "platform/Variant.h"

class CDTMInformationDocument;
class CDTMParameterDocument;
class CDeviceType;
class XmlDocument;

// The events passed to Callback_StatusChanged(). StateChanged and SystemGuiLabelChanged are disabled in
// DTMStatus::m_isNotificationEnabled.
enum class DTMStatusEvent : std::int32_t
{
    StateChanged = 1,
    Loading, // The device type has been loaded, and the rest of the data set comes next.
    Loaded,  // Loading has ended, successfully or not.
    Saving,
    Saved, // Saving has ended, successfully or not.
    SystemGuiLabelChanged
};

class IDTMBaseCallback
{
public:
    // `localeId` is a Windows locale id, such as "1031".
    virtual void Callback_SetLanguage(std::u16string_view /*localeId*/) {}

    virtual bool Callback_IsDeviceTypeSupported(const CDeviceType&) { return false; }
    virtual Text Callback_GetVersionInfo() const { return {}; }

    // Override this function to add data to the document that describes the DTM to the frame.
    virtual void Callback_FillInformationDocument(CDTMInformationDocument&) {}

    // Override this function to create the whole document yourself. Callback_FillInformationDocument() is then not
    // called.
    virtual Text Callback_GetInformationDocument() { return {}; }

    virtual GUID Callback_GetClassID() const { return {}; }
    virtual void Callback_ConfigureLogging() {} // Called before anything is logged.

    // Called as soon as the device type is known. Register the objects that the DTM saves in the data set here.
    virtual void Callback_Initialize(const CDeviceType&) {}

    // Returns the DTM's name, which is shown to users and written to the log.
    virtual Text Callback_GetTag() const { return u"_tag_not_available"; }

    // The next five hooks are called when the frame calls the IDtm method of the same name. Return false to reject the
    // request.
    virtual bool Callback_SetCommunication() { return true; }

    // To delay the release, set `signalLater` and return true. The DTM must call SignalPreparedToReleaseCommunication()
    // once it no longer needs the communication.
    virtual bool Callback_PrepareToReleaseCommunication(bool& signalLater)
    {
        signalLater = false;
        return true;
    }

    virtual bool Callback_ReleaseCommunication() { return true; }
    virtual bool Callback_PrepareToRelease() { return true; }
    virtual bool Callback_PrepareToDelete() { return true; }

    // Runs a DTM function without a user interface. If the function continues in the background, set `signalLater`, and
    // call SignalFunctionFinished() at the end.
    virtual bool Callback_ExecuteFunction(std::int32_t /*functionId*/, std::u16string_view /*invokeId*/,
                                          std::u16string_view /*text*/, bool& signalLater)
    {
        signalLater = false;
        return false;
    }

    // Adds this DTM's own data to the document, which already contains the data that all DTMs have.
    virtual void Callback_FillParameterDocument(CDTMParameterDocument&) {}

    // Called when the frame sends new parameters. Return true if they changed the data set, or throw an exception to
    // reject them.
    virtual bool Callback_SetParameterDocument(CDTMParameterDocument&) { return false; }

    virtual void Callback_Reserved18(std::int32_t, std::int32_t, std::int32_t) {}
    virtual void Callback_StatusChanged(DTMStatusEvent) {}
    virtual void Callback_UpdateFunctionsDocument(const XmlDocument&, FdtOperationPhase) {}

    // Called when one of the DTM's own user interfaces asks for the value `name`. Returns VT_EMPTY if there is no such
    // value.
    virtual Variant Callback_GetItem(std::u16string_view /*name*/) { return {}; }

    // Stores a value that one of the DTM's own user interfaces has sent. Returns false to reject the value.
    virtual bool Callback_SetItem(std::u16string_view /*name*/, const VARIANT&) { return true; }

    // Called when the parameters of a child DTM have changed. `text` is what the frame passed to
    // IFdtEvents::OnChildParameterChanged().
    virtual void Callback_OnChildParameterChanged(std::u16string_view /*text*/) {}

    virtual bool Callback_Reserved24(std::int32_t) { return true; }
    virtual bool Callback_Reserved25(std::int32_t) { return true; }

    // Returns a document that tells the frame how to recognize this DTM's devices on the bus.
    virtual Text Callback_GetDeviceIdentificationInformation(const CDeviceType&, std::u16string_view /*protocolId*/)
    {
        return {};
    }

protected:
    ~IDTMBaseCallback() = default;
};
