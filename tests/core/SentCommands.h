// Lets a test check which commands the simulated multiplexer and its instruments have received:
//
//     EXPECT_EQ(TakeSentCommands(plant), (SentCommandList{{WriteRetryCounts, "0302"}, {ReadMeasurements, "", 4}}));
#pragma once

#include "common/HartProtocol.h"
#include "peers/multiplexer/Multiplexer.h"
#include "platform/Format.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <ostream>

struct SentCommand
{
    std::uint8_t command;
    std::string data = {};            // Hexadecimal.
    int target = Multiplexer::c_self; // Either c_self (the multiplexer) or the loop number of an instrument.

    bool operator==(const SentCommand&) const = default;
};
using SentCommandList = std::vector<SentCommand>;

// GoogleTest calls this function to print a command in a failure message.
inline void PrintTo(const SentCommand& sent, std::ostream* output)
{
    *output << "command " << int{sent.command} << (sent.data.empty() ? "" : " ") << sent.data;
    if (sent.target != Multiplexer::c_self) *output << " to loop " << sent.target;
}

// Returns all commands that the multiplexer and its instruments have received since the last call.
inline SentCommandList TakeSentCommands(Multiplexer& plant)
{
    SentCommandList sent;
    for (const Multiplexer::ExchangeRecord& each : plant.TakeExchanges()) {
        sent.push_back({each.command, {}, each.target});
        for (const std::uint8_t byte : each.request)
            sent.back().data += ToUtf8(Format(u"%02X", byte));
    }
    return sent;
}

inline testing::AssertionResult EndsWith(const SentCommandList& sent, const SentCommandList& last)
{
    if (sent.size() >= last.size() && std::equal(last.rbegin(), last.rend(), sent.rbegin()))
        return testing::AssertionSuccess();
    return testing::AssertionFailure() << testing::PrintToString(sent);
}
