// Parses the response data of a command, and stores the values in the parameters.
#pragma once

#include "DeviceModel/commands/CommandDataBase.h"
#include "platform/Text.h"

#include <functional>

// What to do if the response ends before a value is complete. Bit strings ignore this setting: their missing bits are
// always set to 0.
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

    // Stores the response values in the parameter store that the calling thread has selected (see IParameters). Ignores
    // any bytes after the last value.
    void Disassemble(const CTransaction::Items& items, std::u16string_view responseHex,
                     ShortResponsePolicy missingBytes) const;

private:
    const ParameterReadHandler m_onParameterRead;
};
