// The hooks that the framework calls in a DTM. A DTM overrides the hooks that it needs. All hooks may throw. The
// framework then logs the exception and treats the request as rejected.
#pragma once

#include "framework/base/FdtEnumerations.h"
#include "platform/Guid.h"
#include "platform/Variant.h"

class CDTMInformationDocument;
class CDTMParameterDocument;
class CDeviceType;
class XmlDocument;

// The events that Callback_StatusChanged reports. State and SystemGuiLabel are not reported yet, because no DTM needs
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

    // Override only one of these functions. Callback_GetInformationDocument returns the complete document. If it
    // returns an empty string, the framework creates a document, and Callback_FillInformationDocument adds the data of
    // the DTM.
    virtual void Callback_FillInformationDocument(CDTMInformationDocument&) {}
    virtual Text Callback_GetInformationDocument() { return {}; }

    virtual GUID Callback_GetClassID() const { return {}; }
    virtual void Callback_ConfigureLogging() {} // Called before anything is logged.

    // Called when the device type is known, both for a new data set and for a loaded one. The DTM should register its
    // persistent objects here.
    virtual void Callback_Initialize(const CDeviceType&) {}

    // Returns the DTM's name, which is shown to users and written to the log.
    virtual Text Callback_GetTag() const { return u"_tag_not_available"; }

    // Return false to reject the request. If an override of Callback_PrepareToReleaseCommunication sets `signalLater`
    // to true, the DTM must call SignalPreparedToReleaseCommunication as soon as the communication can be released.
    virtual bool Callback_SetCommunication() { return true; }
    virtual bool Callback_PrepareToReleaseCommunication(bool& signalLater)
    {
        signalLater = false;
        return true;
    }
    virtual bool Callback_ReleaseCommunication() { return true; }
    virtual bool Callback_PrepareToRelease() { return true; }
    virtual bool Callback_PrepareToDelete() { return true; }

    // Executes a function that has no user interface, and returns whether the function succeeded. If an override sets
    // `handled` to true, the DTM must call SignalFunctionFinished when the function has finished.
    virtual bool Callback_ExecuteFunction(std::int32_t /*functionId*/, std::u16string_view /*invokeId*/,
                                          std::u16string_view /*text*/, bool& handled)
    {
        handled = false;
        return false;
    }

    // Adds the data that is specific to this DTM. The document already contains the data that every DTM has.
    virtual void Callback_FillParameterDocument(CDTMParameterDocument&) {}

    // Applies a document from the frame. Returns true if this has modified the data set, which must then be saved. To
    // reject the document, throw an exception.
    virtual bool Callback_SetParameterDocument(CDTMParameterDocument&) { return false; }

    virtual void Callback_Reserved18(std::int32_t, std::int32_t, std::int32_t) {}
    virtual void Callback_StatusChanged(DTMStatusItem) {}
    virtual void Callback_UpdateFunctionsDocument(const XmlDocument&, FdtOperationPhase) {}

    // Read and write named values for the user interfaces. Callback_GetItem returns VT_EMPTY if the name is unknown.
    virtual Variant Callback_GetItem(std::u16string_view /*name*/) { return {}; }
    virtual bool Callback_SetItem(std::u16string_view /*name*/, const VARIANT&) { return true; }

    // `text` is passed on from the frame without changes.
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
