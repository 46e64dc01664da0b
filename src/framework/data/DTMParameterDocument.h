// An XML document that describes the current state of a DTM to the frame application and to other DTMs.
#pragma once

#include "framework/base/FdtEnumerations.h"
#include "framework/data/DTMDocument.h"

class CBusInformation;
class IParameterDocumentOwner;
struct IFdtChannel;

class CDTMParameterDocument final : public CDTMDocument
{
public:
    // Pass null as `owner` if `xml` comes from another DTM. If `xml` is empty, creates a new document.
    void Initialize(IParameterDocumentOwner* owner, std::u16string_view xml = {});

    Text GetParameters(); // Like GetXML(), but updates the document first.
    Text GetXML() const;

    // SetDataSetState() and SetTag() do nothing if the XML attribute is missing.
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
