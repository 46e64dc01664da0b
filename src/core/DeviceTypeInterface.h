// The properties of a multiplexer model, such as the number of channels. Use this class instead of comparing model
// codes.
#pragma once

#include "DtmJobs/JobHandler.h"
#include "core/MuxModel.h"

#include <cstdint>
#include <memory>

class IHartAccess;

class CDeviceTypeInterface
{
public:
    struct ModelProperties
    {
        std::u16string_view name; // The device type name that the frame uses.
        MuxModel modelCode;
        std::int32_t channelCount;        // The number of loops.
        std::uint8_t defaultShortAddress; // The multiplexer's default polling address.
        std::uint8_t minShortAddress;
        std::uint8_t maxShortAddress;
        std::uint32_t resetPollLimit; // The maximum number of status requests during a reset.
        std::uint32_t eventLogPageType;
        bool isHART7;
        std::unique_ptr<CJobHandler> (*createJobHandler)(const CJobHandler::Dependencies& owner);
    };

    explicit CDeviceTypeInterface(const ModelProperties& properties) : m_properties(properties) {}
    virtual ~CDeviceTypeInterface() = default;

    std::u16string_view GetName() const { return m_properties.name; }
    std::int32_t GetChannelCount() const { return m_properties.channelCount; }
    std::uint8_t GetDefaultShortAddress() const { return m_properties.defaultShortAddress; }
    std::uint8_t GetMinShortAddress() const { return m_properties.minShortAddress; }
    std::uint8_t GetMaxShortAddress() const { return m_properties.maxShortAddress; }
    std::uint32_t GetResetPollLimit() const { return m_properties.resetPollLimit; }
    MuxModel GetModelCode() const { return m_properties.modelCode; }
    std::uint32_t GetEventLogPageType() const { return m_properties.eventLogPageType; }
    bool IsHART7() const { return m_properties.isHART7; }
    std::unique_ptr<CJobHandler> CreateJobHandler(const CJobHandler::Dependencies& owner) const
    {
        return m_properties.createJobHandler(owner);
    }

    // Returns true if the multiplexer has a module for this loop. Loops are numbered from 0. Before ReadConfiguration()
    // has read the installed modules from the multiplexer, and after ResetConfiguration(), all loops count as
    // available.
    virtual bool IsChannelAvailable(std::uint8_t /*loop*/) const { return true; }
    virtual void ReadConfiguration(IHartAccess& /*multiplexer*/) {}
    virtual void ResetConfiguration() {}

private:
    const ModelProperties& m_properties;
};

// Returns null if there is no model with this name.
std::unique_ptr<CDeviceTypeInterface> CreateDeviceTypeInterface(std::u16string_view name);
