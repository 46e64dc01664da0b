// Parses the response data of a command, and stores the values in the parameters.
#pragma once

#include "DeviceModel/commands/CommandDataBase.h"
#include "platform/Text.h"

#include <functional>

// What to do with a value that a short response does not contain completely. Missing bits of bit strings are always set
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
    // `onParameterRead` can be empty. It is called for every parameter that the response should contain, even if the
    // device sent fewer bytes.
    CCommandDataDisassembler(IParameters& parameters, ParameterReadHandler onParameterRead,
                             bool hasBigEndianEnumerations)
        : CCommandDataBase(parameters, hasBigEndianEnumerations),
          m_onParameterRead(std::move(onParameterRead))
    {
    }

    // Stores the values from the response in the calling thread's active parameter store. Ignores any bytes after the
    // last value.
    void Disassemble(const CTransaction::Items& items, std::u16string_view responseHex,
                     ShortResponsePolicy missingBytes) const;

private:
    const ParameterReadHandler m_onParameterRead;
};
