// Parses the response data of a command, and stores the values in the parameters.
#pragma once

#include "DeviceModel/commands/CommandDataBase.h"
#include "platform/Text.h"

#include <functional>

// How to handle a value if the response is too short. Does not apply to bit strings, whose missing bits are always set
// to 0.
enum class ShortResponsePolicy
{
    FillWithZeros,
    KeepOldValue
};

using ParameterReadHandler = std::function<void(std::uint32_t parameter)>;

class CCommandDataDisassembler final : public CCommandDataBase
{
public:
    // If `onParameterRead` is set, it is called for each parameter that the response should contain, even if the
    // response is too short.
    CCommandDataDisassembler(IParameters& parameters, ParameterReadHandler onParameterRead,
                             bool hasBigEndianEnumerations)
        : CCommandDataBase(parameters, hasBigEndianEnumerations),
          m_onParameterRead(std::move(onParameterRead))
    {
    }

    // Stores the response values in the calling thread's active parameter store. Ignores extra bytes at the end of the
    // response.
    void Disassemble(const CTransaction::Items& items, std::u16string_view responseHex,
                     ShortResponsePolicy missingBytes) const;

private:
    const ParameterReadHandler m_onParameterRead;
};
