// Stores the response data of a command in the parameters of the active store.
#pragma once

#include "DeviceModel/commands/CommandDataBase.h"
#include "platform/Text.h"

#include <functional>

// What to do if a response ends before the value of a parameter is complete. Bit strings always use TreatAsZero,
// because devices may send fewer bits.
enum class MissingBytesPolicy
{
    TreatAsZero,
    KeepOldValue
};

using ParameterReadHandler = std::function<void(std::uint32_t parameter)>;

class CCommandDataDisassembler final : public CCommandDataBase
{
public:
    // Calls `onParameterRead`, unless it is empty, for each parameter that a response should contain. This includes
    // parameters that keep their old value because the response is too short.
    CCommandDataDisassembler(IParameters& parameters, ParameterReadHandler onParameterRead,
                             bool hasBigEndianEnumerations)
        : CCommandDataBase(parameters, hasBigEndianEnumerations),
          m_onParameterRead(std::move(onParameterRead))
    {
    }

    // `data` is the response as a hexadecimal string. Extra bytes at the end are ignored.
    void Disassemble(const CTransaction::Items& items, std::u16string_view data, MissingBytesPolicy missingBytes) const;

private:
    const ParameterReadHandler m_onParameterRead;
};
