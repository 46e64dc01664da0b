// Keeps a list of the channels that have a child DTM (the DTM of an instrument). The list is saved in the data set.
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
    // Must be called first. `muxType` must outlive this object.
    void SetMuxType(const CDeviceTypeInterface& muxType) { m_muxType = &muxType; }

    // Slot 1 has the id "Channel_001". Both functions throw CBaseException if the multiplexer has no such channel.
    Text MakeChannelId(std::uint32_t slot) const;
    std::int32_t GetSlotNumber(std::u16string_view channelId) const;

    bool IsChannelUnused(std::u16string_view channelId) const;

    // Throws CBaseException if the channel already has a child DTM.
    void AddChildDTM(std::u16string_view channelId);

    void RemoveChildDTM(std::u16string_view channelId);

    // Returns the zero-based numbers of the channels that have a child DTM. Thread-safe.
    std::vector<std::uint16_t> GetOccupiedChannels() const;

    void ReadFromXML(std::u16string_view xml) override; // Keeps the current list if `xml` does not contain one.
    Text WriteToXML() const override;
    bool IsDirty() const override { return m_isDirty; }
    void ResetDirty() override { m_isDirty = false; }

private:
    std::int32_t CheckSlot(std::int64_t slot) const;
    XmlNode FindChannel(std::u16string_view channelId) const;

    const CDeviceTypeInterface* m_muxType = nullptr;
    ModifiedFlag m_isDirty = true;

    mutable std::mutex m_mutex;                                           // Guards m_occupiedChannels.
    XmlDocument m_occupiedChannels = LoadXml(u"<ChannelList/>").document; // <ChannelList><Channel id='Channel_005'/>...
};
