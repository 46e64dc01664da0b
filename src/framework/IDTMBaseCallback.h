// The hooks by which the framework lets a particular DTM take part. A DTM overrides those that it needs. Each may
// throw: whoever called it logs the failure and goes on as after a refusal.
#pragma once

#include "framework/base/FdtEnumerations.h"
#include "platform/Guid.h"
#include "platform/Variant.h"

class CDTMInformationDocument;
class CDTMParameterDocument;
class CDeviceType;
class XmlDocument;

// What Callback_StatusChanged tells of. Nobody has asked yet for the first and the last one, so they are not told.
enum class DTMStatusItem : std::int32_t
{
    State = 1,
    Loading, // The device type of the data set is accepted; the rest follows.
    Loaded,  // Or failed to.
    Saving,
    Saved, // Or failed to be.
    SystemGuiLabel
};

class IDTMBaseCallback
{
public:
    virtual void Callback_SetLanguage(std::u16string_view /*id*/) {} // Such as "1031".
    virtual bool Callback_IsDeviceTypeSupported(const CDeviceType&) { return false; }
    virtual Text Callback_GetVersionInfo() const { return {}; }

    // The second is asked first: a DTM either has the whole document or adds its part to ours.
    virtual void Callback_FillInformationDocument(CDTMInformationDocument&) {}
    virtual Text Callback_GetInformationDocument() { return {}; }

    virtual GUID Callback_GetClassID() const { return {}; }
    virtual void Callback_ConfigureLogging() {} // Before anything is logged.

    // The DTM has its device type, new or loaded: time to register what belongs to the data set.
    virtual void Callback_Initialize(const CDeviceType&) {}

    virtual Text Callback_GetTag() const
    {
        return u"_tag_not_available";
    } // Names the DTM for its users and in the log.

    // Each answers whether it agrees. With `signalLater` set the DTM itself tells the frame when the communication can
    // be released.
    virtual bool Callback_SetCommunication() { return true; }
    virtual bool Callback_PrepareToReleaseCommunication(bool& signalLater)
    {
        signalLater = false;
        return true;
    }
    virtual bool Callback_ReleaseCommunication() { return true; }
    virtual bool Callback_PrepareToRelease() { return true; }
    virtual bool Callback_PrepareToDelete() { return true; }

    // Runs a function without a user interface and answers whether it succeeded. With `handled` set the DTM itself
    // tells the frame that the function has finished.
    virtual bool Callback_ExecuteFunction(std::int32_t /*functionId*/, std::u16string_view /*invokeId*/,
                                          std::u16string_view /*text*/, bool& handled)
    {
        handled = false;
        return false;
    }

    // The document holds what every DTM has; the hook adds the rest.
    virtual void Callback_FillParameterDocument(CDTMParameterDocument&) {}

    // True if the data set is modified now and to be saved. Who refuses the document throws.
    virtual bool Callback_SetParameterDocument(CDTMParameterDocument&) { return false; }

    virtual void Callback_Reserved18(std::int32_t, std::int32_t, std::int32_t) {}
    virtual void Callback_StatusChanged(DTMStatusItem) {}
    virtual void Callback_UpdateFunctionsDocument(const XmlDocument&, FdtOperationPhase) {}

    // Named values that the user interfaces read and set; VT_EMPTY for an unknown one.
    virtual Variant Callback_GetItem(std::u16string_view /*name*/) { return {}; }
    virtual bool Callback_SetItem(std::u16string_view /*name*/, const VARIANT&) { return true; }

    virtual void Callback_OnChildParameterChanged(std::u16string_view /*text*/) {} // As the frame sent it.
    virtual bool Callback_Reserved24(std::int32_t) { return true; }
    virtual bool Callback_Reserved25(std::int32_t) { return true; }

    // The document by which a frame finds out whether a device on the bus is one of ours.
    virtual Text Callback_GetDeviceIdentificationInformation(const CDeviceType&, std::u16string_view /*protocolId*/)
    {
        return {};
    }

protected:
    ~IDTMBaseCallback() = default;
};
