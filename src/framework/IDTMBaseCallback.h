// The functions that a DTM can override to customize CDTMBase. All of them may throw. The framework then logs the
// exception and rejects the request that led to the call.
#pragma once

#include "framework/base/FdtEnumerations.h"
#include "platform/Guid.h"
#include "platform/Variant.h"

class CDTMInformationDocument;
class CDTMParameterDocument;
class CDeviceType;
class XmlDocument;

// The events that Callback_StatusChanged() reports. State and SystemGuiLabel are not reported yet, because no DTM needs
// them.
enum class DTMStatusItem : std::int32_t
{
    State = 1,
    Loading, // The device type has been accepted. The rest of the data set is loaded next.
    Loaded,  // Loading has ended, possibly with an error.
    Saving,
    Saved, // Saving has ended, possibly with an error.
    SystemGuiLabel
};

class IDTMBaseCallback
{
public:
    // `id` is a Windows locale id, such as "1031".
    virtual void Callback_SetLanguage(std::u16string_view /*id*/) {}

    virtual bool Callback_IsDeviceTypeSupported(const CDeviceType&) { return false; }
    virtual Text Callback_GetVersionInfo() const { return {}; }

    // Create the document that describes the DTM to the frame. Override only one of these functions:
    // Callback_GetInformationDocument() to return a complete document, or Callback_FillInformationDocument() to add the
    // DTM's data to a document that the framework has created.
    virtual void Callback_FillInformationDocument(CDTMInformationDocument&) {}
    virtual Text Callback_GetInformationDocument() { return {}; }

    virtual GUID Callback_GetClassID() const { return {}; }
    virtual void Callback_ConfigureLogging() {} // Called before anything is logged.

    // Called when the device type is known, both for a new data set and for a loaded one. The DTM should now register
    // the objects that it saves in the data set.
    virtual void Callback_Initialize(const CDeviceType&) {}

    // Returns the DTM's name, which is shown to users and written to the log.
    virtual Text Callback_GetTag() const { return u"_tag_not_available"; }

    // Called when the frame makes the request of the same name. Return false to reject the request.
    //
    // If Callback_PrepareToReleaseCommunication() needs time, set `signalLater` to true, and call
    // SignalPreparedToReleaseCommunication() as soon as the communication can be released.
    virtual bool Callback_SetCommunication() { return true; }
    virtual bool Callback_PrepareToReleaseCommunication(bool& signalLater)
    {
        signalLater = false;
        return true;
    }
    virtual bool Callback_ReleaseCommunication() { return true; }
    virtual bool Callback_PrepareToRelease() { return true; }
    virtual bool Callback_PrepareToDelete() { return true; }

    // Executes a function that has no user interface. Returns true if the function has succeeded. If an override sets
    // `handled` to true, the DTM must call SignalFunctionFinished() when the function has finished.
    virtual bool Callback_ExecuteFunction(std::int32_t /*functionId*/, std::u16string_view /*invokeId*/,
                                          std::u16string_view /*text*/, bool& handled)
    {
        handled = false;
        return false;
    }

    // Adds the data that is specific to this DTM. The document already contains the data that every DTM has.
    virtual void Callback_FillParameterDocument(CDTMParameterDocument&) {}

    // Applies a parameter document from the frame. Returns true if the data set has been modified and must be saved. To
    // reject the document, throw an exception.
    virtual bool Callback_SetParameterDocument(CDTMParameterDocument&) { return false; }

    virtual void Callback_Reserved18(std::int32_t, std::int32_t, std::int32_t) {}
    virtual void Callback_StatusChanged(DTMStatusItem) {}
    virtual void Callback_UpdateFunctionsDocument(const XmlDocument&, FdtOperationPhase) {}

    // Called when a user interface reads or writes a named value. Callback_GetItem() returns VT_EMPTY if the name is
    // unknown.
    virtual Variant Callback_GetItem(std::u16string_view /*name*/) { return {}; }
    virtual bool Callback_SetItem(std::u16string_view /*name*/, const VARIANT&) { return true; }

    // Called when the frame reports that a child DTM has changed its parameters. `text` is the string that the frame
    // has passed.
    virtual void Callback_OnChildParameterChanged(std::u16string_view /*text*/) {}

    virtual bool Callback_Reserved24(std::int32_t) { return true; }
    virtual bool Callback_Reserved25(std::int32_t) { return true; }

    // Returns the document that the frame uses to identify the devices of this DTM on the bus.
    virtual Text Callback_GetDeviceIdentificationInformation(const CDeviceType&, std::u16string_view /*protocolId*/)
    {
        return {};
    }

protected:
    ~IDTMBaseCallback() = default;
};
