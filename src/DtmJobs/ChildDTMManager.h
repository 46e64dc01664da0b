// Knows which channels have a child DTM below them, and keeps that in the data set. Channels count from 1 and are
// called "Channel_001" and so on.
#pragma once

#include "framework/base/ModifiedFlag.h"
#include "framework/data/IPersistence.h"
#include "platform/Xml.h"

#include <cstdint>
#include <mutex>
#include <vector>

class CDeviceTypeInterface;

class CChildDTMManager final : public IPersistence
{
public:
    // Before all below. It must outlive this object.
    void SetMuxType(const CDeviceTypeInterface& muxType) { m_muxType = &muxType; }

    // Throw CBaseException InvalidArgument for a channel that the model does not have.
    Text MakeChannelId(std::uint32_t slot) const;
    std::int32_t GetSlotNumber(std::u16string_view channelId) const;

    bool IsChannelUnused(std::u16string_view channelId) const;
    void AddChildDTM(std::u16string_view channelId); // Throws CBaseException InvalidArgument if there is one already.
    void RemoveChildDTM(std::u16string_view channelId);

    // The loops of the channels in use; they count from 0. Any thread.
    std::vector<std::uint16_t> GetOccupiedChannels() const;

    void ReadFromXML(std::u16string_view xml) override; // What is no channel list changes nothing.
    Text WriteToXML() const override;
    bool IsDirty() const override { return m_isDirty; }
    void ResetDirty() override { m_isDirty = false; }

private:
    std::int32_t CheckSlot(std::int64_t slot) const;
    XmlNode FindChannel(std::u16string_view channelId) const;

    const CDeviceTypeInterface* m_muxType = nullptr;
    ModifiedFlag m_isDirty = true;

    mutable std::mutex m_mutex;                                   // Guards the list.
    XmlDocument m_channels = LoadXml(u"<ChannelList/>").document; // <ChannelList><Channel id='Channel_005'/>...
};
