// What differs between the models of the family. Nobody tests the model; everybody asks this object.
#pragma once

#include "DtmJobs/JobHandler.h"
#include "core/MuxModel.h"

#include <cstdint>
#include <memory>

class IHartAccess;

class CDeviceTypeInterface
{
public:
    struct Constants
    {
        std::u16string_view name; // Of the device type, as the frame knows it.
        MuxModel modelCode;
        std::int32_t channelCount;        // One for each loop.
        std::uint8_t defaultShortAddress; // Polling addresses of the multiplexer itself.
        std::uint8_t minShortAddress;
        std::uint8_t maxShortAddress;
        std::uint32_t resetPollLimit; // How often a reset is asked for its end before it counts as failed.
        std::uint32_t eventLogPageType;
        bool isHART7;
        std::unique_ptr<CJobHandler> (*createJobHandler)(const CJobHandler::Owner& owner);
    };

    explicit CDeviceTypeInterface(const Constants& constants) : m_constants(constants) {}
    virtual ~CDeviceTypeInterface() = default;

    std::u16string_view GetName() const { return m_constants.name; }
    std::int32_t GetChannelCount() const { return m_constants.channelCount; }
    std::uint8_t GetDefaultShortAddress() const { return m_constants.defaultShortAddress; }
    std::uint8_t GetMinShortAddress() const { return m_constants.minShortAddress; }
    std::uint8_t GetMaxShortAddress() const { return m_constants.maxShortAddress; }
    std::uint32_t GetResetPollLimit() const { return m_constants.resetPollLimit; }
    MuxModel GetModelCode() const { return m_constants.modelCode; }
    std::uint32_t GetEventLogPageType() const { return m_constants.eventLogPageType; }
    bool IsHART7() const { return m_constants.isHART7; }
    std::unique_ptr<CJobHandler> CreateJobHandler(const CJobHandler::Owner& owner) const
    {
        return m_constants.createJobHandler(owner);
    }

    // Which channels are fitted. Loops count from 0. All of them are until the multiplexer says otherwise.
    virtual bool IsChannelAvailable(std::uint8_t /*loop*/) const { return true; }
    virtual void ReadConfiguration(IHartAccess& /*multiplexer*/) {}
    virtual void ResetConfiguration() {}

private:
    const Constants& m_constants;
};

// Null for a name that no model has.
std::unique_ptr<CDeviceTypeInterface> CreateDeviceTypeInterface(std::u16string_view name);
