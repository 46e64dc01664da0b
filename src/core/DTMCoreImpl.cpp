/*
 * Implements the life cycle of the DTM and the callbacks through which its base class exchanges
 * documents, state changes and child DTMs with it. Branding data supplies the supported device
 * types, icons and identification data. The address and the tag are kept in objects that are
 * accessed through Read() and Change(), and the default tag is derived from the address, so both
 * must change together. For child DTMs, validation comes first and the change is recorded in
 * m_children afterwards, which later validations consult.
 */
#include "core/DTMCoreImpl.h"

#include "common/Conversions.h"
#include "core/ChannelNames.h"
#include "framework/base/LanguageSupport.h"
#include "framework/base/Logger.h"
#include "framework/data/DTMInformationDocument.h"
#include "framework/data/DTMParameterDocument.h"
#include "framework/data/PersistenceManager.h"
#include "framework/frame/DTMProxy.h"
#include "framework/frame/IDTMNotification.h"
#include "platform/Files.h"

#include <numeric>

// Element i gets the value i, so the loop numbers count up from 0.
CDTMCoreImpl::CDTMCoreImpl() { std::iota(m_channelLoopNumbers.begin(), m_channelLoopNumbers.end(), 0u); }

// The branding data must be loaded before the base class is initialized, because callbacks such as
// Callback_FillInformationDocument() read it.
bool CDTMCoreImpl::Initialize(const std::filesystem::path& libraryFolder, IDtm& self)
{
    m_installationFolder = libraryFolder;
    m_dtmThreadQueue = std::make_unique<MessageReceiver>();
    ReadSettings();
    m_branding.Initialize(libraryFolder, u".\\XML\\DTMInfo.xml");
    return CDTMBase::Initialize(libraryFolder, self);
}

// The order matters. Setting m_isReleasing first makes the queue functions refuse new commands.
// The communication must end before the thread queue is destroyed, because commands that run or
// are dropped until then may still post to that queue.
void CDTMCoreImpl::Terminate()
{
    m_isReleasing = true;
    EnsureCommunicationEnded();
    m_dtmThreadQueue = nullptr;
    CDTMBase::Terminate();
}

std::uint8_t CDTMCoreImpl::GetShortAddress() const
{
    return m_slaveAddressInfo.Read([](const CSlaveAddressInfo& address) { return address.GetSlaveAddress(); });
}

// Callers compare a tag with this text to find out whether the user has changed it, so the format
// must stay the same for old and new addresses.
Text CDTMCoreImpl::MakeDefaultTag(const CDeviceType& deviceType, std::uint8_t shortAddress)
{
    return deviceType.GetVerInfo_Name() + u" [" + CConversions::uchar_to_string(shortAddress) + u"]";
}

// Documents

bool CDTMCoreImpl::Callback_IsDeviceTypeSupported(const CDeviceType& deviceType)
{
    // Without branding data, no device type is supported. Otherwise only the type's name has to
    // match an entry; other properties are not compared.
    const XmlNode information = m_branding.GetDTMInformation();
    if (!information) return false;
    CDTMInformationDocument document;
    document.LoadTemplate(information.ToXml());
    const Text name = deviceType.GetVerInfo_Name();
    for (std::size_t i = 0; i < document.GetDeviceTypeCount(); ++i)
        if (document.GetDeviceType(i)->GetVerInfo_Name() == name) return true;
    return false;
}

// Starts from the branding data and looks up an icon for each device type by its name.
void CDTMCoreImpl::Callback_FillInformationDocument(CDTMInformationDocument& document)
{
    document.LoadTemplate(m_branding.GetDTMInformation().ToXml());
    for (std::size_t i = 0; i < document.GetDeviceTypeCount(); ++i) {
        CDeviceType deviceType = *document.GetDeviceType(i);
        const auto icon = m_branding.GetDeviceIconPath(deviceType.GetVerInfo_Name());
        deviceType.AddDeviceIcon(DeviceGraphicState::None, Files::ToText(icon));
    }
}

Text CDTMCoreImpl::Callback_GetDeviceIdentificationInformation(const CDeviceType& deviceType,
                                                               std::u16string_view protocolId)
{
    Text id(protocolId);
    // Converts only the letters a to f, so that hexadecimal digits match the upper-case form used
    // for the lookup: "1a2f" becomes "1A2F". Other characters stay as they are.
    for (char16_t& c : id)
        if (c >= u'a' && c <= u'f') c = static_cast<char16_t>(c - u'a' + u'A');
    const XmlNode information = m_branding.GetDeviceIdentInformation(deviceType.GetVerInfo_Name(), id);
    return information ? information.ToXml() : Text();
}

// Without a device model, the document receives only the bus information and no variables.
void CDTMCoreImpl::Callback_FillParameterDocument(CDTMParameterDocument& document)
{
    m_slaveAddressInfo.Read([&](const CSlaveAddressInfo& address) { document.SetBusInformation(address); });
    if (m_deviceModel) m_deviceModel->GetExportService().ExportVariables(document);
}

// Applies the address, the tag and the parameters from the frame application.
bool CDTMCoreImpl::Callback_SetParameterDocument(CDTMParameterDocument& document)
{
    constexpr auto here = u"CDTMCoreImpl::Callback_SetParameterDocument";
    const std::uint8_t oldAddress = GetShortAddress();
    CSlaveAddressInfo wanted;
    document.GetBusInformation(wanted);
    const std::uint8_t address = wanted.GetSlaveAddress();
    // Validate before anything is changed, so that a refused document leaves the address, tag and
    // parameters as they were. Without a multiplexer type the range is unknown and the check is
    // skipped.
    if (m_muxType && (address < m_muxType->GetMinShortAddress() || address > m_muxType->GetMaxShortAddress())) {
        const Text message = GetLanguageText(u"INVALID_ADDRESS");
        GetLogger().Log(LogLevel::Trace, Callback_GetTag(), here, message);
        throw CBaseException(here, message);
    }

    // The default tag contains the address, so it must be updated if the address changes.
    Text tag = document.GetTag();
    const bool isRenamed = address != oldAddress && tag == MakeDefaultTag(GetDeviceType(), oldAddress);
    if (isRenamed) tag = MakeDefaultTag(GetDeviceType(), address);

    // Compare the whole XML and not just the address, so that a change of the access rights alone
    // is noticed as well.
    const bool isAddressChanged = m_slaveAddressInfo.Change([&](CSlaveAddressInfo& kept) {
        const Text before = kept.WriteToXML();
        document.GetBusInformation(kept);
        return kept.WriteToXML() != before;
    });
    // GetBusInformation() does not mark the address and its access rights as modified.
    if (isAddressChanged) GetPersistenceManager().SetModified();
    m_tag.Change([&](CStringObject& kept) { kept.SetValue(tag); });
    LinkSlaveAddressWithDeviceModel();
    if (m_deviceModel) m_deviceModel->GetExportService().ImportVariables(document);
    // The frame application sent the old tag and does not know about the new one, so it must be
    // told.
    if (isRenamed) GetNotification().SignalParameterChanged();
    // Return false: the changed objects are already marked as modified, so the caller does not have to do it.
    return false;
}

// Reading the address can throw, and a stored data set may contain anything, so an exception
// counts as an invalid address.
bool CDTMCoreImpl::HasValidAddress(const CSlaveAddressInfo& address)
try {
    return address.GetSlaveAddress() <= c_highestShortAddress;
} catch (...) { // The address is empty or not a number.
    return false;
}

void CDTMCoreImpl::OnStateChanged(DTMState, DTMState newState, const Text&)
{
    if (newState == DTMState::ExistingCreated) { // A stored data set has been loaded.
        if (!m_slaveAddressInfo.Read(HasValidAddress)) {
            m_slaveAddressInfo.Change([&](auto& kept) { kept.SetSlaveAddress(m_muxType->GetDefaultShortAddress()); });
            GetNotification().SignalError(GetLanguageText(u"INVALID_ADDRESS"));
        }
        // Link only after an invalid address has been replaced, so that the model does not get the
        // invalid one. The marks are reset after both steps, because either of them may mark
        // objects as modified.
        LinkSlaveAddressWithDeviceModel();
        // Saving would destroy any data that this version cannot read, so mark all objects as unmodified.
        for (IPersistence* object : GetPersistentObjects())
            object->ResetDirty();
        GetPersistenceManager().GetRepository().ResetModified();
    }
    GetNotification().SignalFunctionChanged(); // The available DTM functions depend on the state.
}

// Child DTMs

bool CDTMCoreImpl::Callback_ValidateChild(const Text& channelId, CDTMProxy&, bool isAdded)
try {
    if (!isAdded) return true;
    // Slot numbers start at 1 and the multiplexer type counts channels from 0, so slot 1 is
    // checked as channel 0.
    const std::int32_t slot = m_children.GetSlotNumber(channelId);
    if (!m_muxType->IsChannelAvailable(static_cast<std::uint8_t>(slot - 1))) {
        ReportMissingChannel(u"CDTMCoreImpl::Callback_ValidateChild", channelId, GetNotification(), Callback_GetTag());
        return false;
    }
    // A channel can hold one child DTM. This is tested after the availability, so a channel
    // without a module is reported as missing, not as occupied.
    if (m_children.IsChannelUnused(channelId)) return true;
    GetNotification().SignalError(GetLanguageText(u"error_channel_occupied"));
    return false;
} catch (...) {
    // If the check itself fails, refuse the child, because its channel could not be verified.
    LogException(Callback_GetTag());
    return false;
}

// The polling address of an instrument behind the multiplexer is unused and must be 0.
static void SetShortAddressToZero(CDTMProxy& child)
{
    CSlaveAddressInfo address;
    child.GetBusInformation(address);
    // Leave the child untouched if there is nothing to change.
    if (address.GetSlaveAddress() == 0) return;
    address.SetSlaveAddress(0);
    child.SetBusInformation(address);
}

// Called after a child was added or removed. The two steps have separate try blocks: even if the
// child's address cannot be set, m_children must record the change, or the channel would look free
// to Callback_ValidateChild().
void CDTMCoreImpl::Callback_OnChildChanged(const Text& channelId, CDTMProxy& child, bool isAdded)
{
    try {
        if (isAdded) SetShortAddressToZero(child);
    } catch (...) {
        LogException(Callback_GetTag());
    }
    try {
        if (isAdded)
            m_children.AddChildDTM(channelId);
        else
            m_children.RemoveChildDTM(channelId);
    } catch (...) {
        LogException(Callback_GetTag());
    }
}
