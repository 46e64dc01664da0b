/*
 * Converts between channel ids and slot numbers, and keeps the channels that have a child DTM as
 * elements of an XML document. Both conversions end in CheckSlot(), so they need the multiplexer
 * type to be set. The public methods that use the document lock m_mutex themselves, while the
 * private FindChannel() relies on its caller for that. Adding or removing a channel marks the list
 * as modified, and reading it from XML clears the mark.
 */
#include "DtmJobs/ChildDTMManager.h"

#include "common/Conversions.h"
#include "common/StringUtilities.h"
#include "core/ChannelNames.h"
#include "core/DeviceTypeInterface.h"
#include "framework/base/BaseException.h"
#include "framework/base/XMLLoader.h"

// The parameter has 64 bits so that the range is checked before the value is narrowed. With 16
// channels, 1 to 16 pass, while 0, 17 and 4294967295 are rejected.
std::int32_t CChildDTMManager::CheckSlot(std::int64_t slot) const
{
    constexpr auto here = u"CChildDTMManager::CheckSlot";
    if (!m_muxType) throw CBaseException(here, BaseErrorCode::NotSupported);
    if (slot < 1 || slot > m_muxType->GetChannelCount()) throw CBaseException(here, BaseErrorCode::InvalidArgument);
    return static_cast<std::int32_t>(slot);
}

Text CChildDTMManager::MakeChannelId(std::uint32_t slot) const
{
    return GetChannelName(static_cast<std::uint32_t>(CheckSlot(slot)));
}

std::int32_t CChildDTMManager::GetSlotNumber(std::u16string_view channelId) const
{
    std::int64_t slot = 0;
    try {
        slot = CConversions::to_long(CStringUtilities::AfterLastOf(channelId, u"Channel_"));
    } catch (const std::exception&) { // The id contains no number. CheckSlot() throws, because `slot` is still 0.
    }
    return CheckSlot(slot);
}

// The caller must hold m_mutex, also while it uses the result, because the node belongs to the
// shared document.
XmlNode CChildDTMManager::FindChannel(std::u16string_view channelId) const
{
    return m_occupiedChannels.SelectOne(u"//Channel[@id={}]", {channelId});
}

bool CChildDTMManager::IsChannelUnused(std::u16string_view channelId) const
{
    const std::scoped_lock lock(m_mutex);
    return !FindChannel(channelId);
}

void CChildDTMManager::AddChildDTM(std::u16string_view channelId)
{
    // One lock covers both the search and the insertion. Otherwise two threads could both find the
    // id missing and add it twice.
    const std::scoped_lock lock(m_mutex);
    if (FindChannel(channelId))
        throw CBaseException(u"CChildDTMManager::AddChildDTM", BaseErrorCode::InvalidArgument, channelId);
    const XmlNode channel = XmlNode::CreateElement(u"Channel");
    channel.SetAttribute(u"id", channelId);
    m_occupiedChannels.SelectOne(u"//ChannelList").Append(channel);
    m_isDirty = true;
}

void CChildDTMManager::RemoveChildDTM(std::u16string_view channelId)
{
    const std::scoped_lock lock(m_mutex);
    const XmlNode channel = FindChannel(channelId);
    // Removing a channel that is not in the list is allowed and does not mark the list as
    // modified.
    if (!channel) return;
    channel.Remove();
    m_isDirty = true;
}

// GetSlotNumber() does not lock, so it can be called here under m_mutex. "Channel_005" is slot 5
// and is returned as 4. Without a multiplexer type the result is empty, because the exception from
// CheckSlot() is caught here too.
std::vector<std::uint16_t> CChildDTMManager::GetOccupiedChannels() const
{
    const std::scoped_lock lock(m_mutex);
    std::vector<std::uint16_t> loops;
    try {
        for (const XmlNode& channel : m_occupiedChannels.Select(u"//Channel"))
            loops.push_back(static_cast<std::uint16_t>(GetSlotNumber(channel.AttributeValue(u"id").value_or(u"")) - 1));
    } catch (const CBaseException&) { // An invalid channel id ends the list: return only the channels before it.
    }
    return loops;
}

void CChildDTMManager::ReadFromXML(std::u16string_view xml)
{
    try {
        // Parsing happens before the lock is taken, so other threads wait only for the replacement
        // of the document.
        const XmlDocument channels = GetXMLLoader().LoadFromString(xml, false);
        const std::scoped_lock lock(m_mutex);
        if (channels.SelectOne(u"//ChannelList")) m_occupiedChannels = channels;
    } catch (...) {
        LogException({});
    }
    m_isDirty = false;
}

Text CChildDTMManager::WriteToXML() const
{
    const std::scoped_lock lock(m_mutex);
    return m_occupiedChannels.ToXml();
}
