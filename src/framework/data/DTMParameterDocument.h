// The state of a DTM as others see it: its device type, its channels, its bus address. A DTM has one document of its
// own, which is brought up to date whenever somebody asks for it. Other objects hold what another DTM sent.
#pragma once

#include "framework/base/FdtEnumerations.h"
#include "framework/data/DTMDocument.h"

class CBusInformation;
class IParameterDocumentOwner;
struct IFdtChannel;

class CDTMParameterDocument final : public CDTMDocument
{
public:
    // `owner` is null for the document of another DTM. Without a text the document is empty but complete.
    void Initialize(IParameterDocumentOwner* owner, std::u16string_view xml = {});

    Text GetParameters(); // The text, up to date.
    Text GetXML() const;  // The text as it is; empty without a document.

    // Setters change only what is there, except for the last one.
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
    bool IsForeign() const override { return !m_owner; }

    void FillTemplate();
    void FillDeviceType();
    void FillChannels();
    static void FillChannelInformation(IFdtChannel& channel, const XmlNode& reference);

    IParameterDocumentOwner* m_owner = nullptr;
};
