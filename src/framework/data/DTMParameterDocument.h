// Describes the current state of a DTM to the frame and to other DTMs, including the device type, the channels and the
// bus address.
#pragma once

#include "framework/base/FdtEnumerations.h"
#include "framework/data/DTMDocument.h"

class CBusInformation;
class IParameterDocumentOwner;
struct IFdtChannel;

class CDTMParameterDocument final : public CDTMDocument
{
public:
    // `owner` supplies the DTM's current state; pass null for a document from another DTM. If `xml` is empty, a
    // document without values is created.
    void Initialize(IParameterDocumentOwner* owner, std::u16string_view xml = {});

    Text GetParameters(); // Updates the document with the DTM's current state and returns it.
    Text GetXML() const;  // Returns the document without updating it, or "" if there is none.

    // SetDataSetState() and SetTag() only change attributes that already exist in the document. SetModifiedInDevice()
    // adds the attribute if it is missing.
    FdtDataSetState GetDataSetState() const;
    void SetDataSetState(FdtDataSetState state);
    Text GetTag() const;
    void SetTag(std::u16string_view tag);
    bool IsModifiedInDevice() const;
    void SetModifiedInDevice(bool isModified);

    void GetBusInformation(CBusInformation& busInformation) const;
    void SetBusInformation(const CBusInformation& busInformation);

    bool HasExportedVariables() const;

private:
    bool IsFromOtherDTM() const override { return !m_owner; }

    void FillTemplate();
    void FillDeviceType();
    void FillChannels();
    static void FillChannelInformation(IFdtChannel& channel, const XmlNode& channelReference);

    IParameterDocumentOwner* m_owner = nullptr;
};
