// Stores the response data of a command in the parameters of the active store.
#pragma once

#include "DeviceModel/commands/CommandDataBase.h"
#include "platform/Text.h"

#include <functional>

// What to do if the response is too short to contain the complete value of a parameter. Does not apply to bit strings,
// because devices may send fewer bits. The missing bits are always treated as zero.
enum class MissingBytesPolicy
{
    TreatAsZero,
    KeepOldValue
};

using ParameterReadHandler = std::function<void(std::uint32_t parameter)>;

class CCommandDataDisassembler final : public CCommandDataBase
{
public:
    // `onParameterRead` is called for each parameter in a response, and may be empty. It is also called if a parameter
    // keeps its old value because the response is too short.
    CCommandDataDisassembler(IParameters& parameters, ParameterReadHandler onParameterRead,
                             bool hasBigEndianEnumerations)
        : CCommandDataBase(parameters, hasBigEndianEnumerations),
          m_onParameterRead(std::move(onParameterRead))
    {
    }

    // `data` is the response as a hexadecimal string. Additional bytes at its end are ignored.
    void Disassemble(const CTransaction::Items& items, std::u16string_view data, MissingBytesPolicy missingBytes) const;

private:
    const ParameterReadHandler m_onParameterRead;
};
