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
    // `onParameterRead` can be empty. It is called for each parameter in the command's response, even if the device
    // sent a shorter response.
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
