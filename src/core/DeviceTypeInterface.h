// Describes how a multiplexer model differs from the others, for example in its number of channels.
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
        std::u16string_view name; // The frame application selects the model by this name.
        MuxModel modelCode;
        std::int32_t channelCount;
        std::uint8_t defaultShortAddress; // The polling address of a new DTM.
        std::uint8_t minShortAddress;
        std::uint8_t maxShortAddress;
        std::uint32_t resetPollLimit;   // The maximum number of status requests during a reset.
        std::uint32_t eventLogPageType; // The layout of the event log page, or 0 if there is no such page.
        bool isHART7;
        std::unique_ptr<CJobHandler> (*createJobHandler)(const CJobHandler::Dependencies& dependencies);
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
    std::unique_ptr<CJobHandler> CreateJobHandler(const CJobHandler::Dependencies& dependencies) const
    {
        return m_properties.createJobHandler(dependencies);
    }

    // Returns false if ReadConfiguration() has found that the channel's module is not installed. The first channel is
    // `loop` 0.
    virtual bool IsChannelAvailable(std::uint8_t /*loop*/) const { return true; }
    virtual void ReadConfiguration(IHartAccess& /*multiplexer*/) {}
    virtual void ResetConfiguration() {}

private:
    const ModelProperties& m_properties;
};

// Creates the object for the multiplexer model called `name`. Returns null if there is no such model.
std::unique_ptr<CDeviceTypeInterface> CreateDeviceTypeInterface(std::u16string_view name);
