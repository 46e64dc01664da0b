// Parses the response data of a command, and stores the values in the parameters.
#pragma once

#include "DeviceModel/commands/CommandDataBase.h"
#include "platform/Text.h"

#include <functional>

// How to handle a parameter value that is cut off because the response is too short. Bit strings always use
// FillWithZeros, because devices may send fewer bits.
enum class ShortResponsePolicy
{
    FillWithZeros,
    KeepOldValue
};

using ParameterReadHandler = std::function<void(std::uint32_t parameter)>;

class CCommandDataDisassembler final : public CCommandDataBase
{
public:
    // If `onParameterRead` is not empty, it is called for each parameter that belongs to the response, even if the
    // response was too short to contain the value.
    CCommandDataDisassembler(IParameters& parameters, ParameterReadHandler onParameterRead,
                             bool hasBigEndianEnumerations)
        : CCommandDataBase(parameters, hasBigEndianEnumerations),
          m_onParameterRead(std::move(onParameterRead))
    {
    }

    // Stores the values in the calling thread's active store (see IParameters). `responseHex` is a hexadecimal string.
    // Extra bytes at the end are ignored.
    void Disassemble(const CTransaction::Items& items, std::u16string_view responseHex,
                     ShortResponsePolicy missingBytes) const;

private:
    const ParameterReadHandler m_onParameterRead;
};
