// Stores the response data of a command in the parameters of the active store.
#pragma once

#include "DeviceModel/commands/CommandDataBase.h"
#include "platform/Text.h"

#include <functional>

// Defines how to handle values that are incomplete or missing in a response. Does not apply to bit strings: devices may
// send fewer bits, so the missing bytes always count as zero.
enum class MissingBytes
{
    CountAsZero,
    KeepOldValue
};

using ParameterReadHandler = std::function<void(std::uint32_t parameter)>;

class CCommandDataDisassembler final : public CCommandDataBase
{
public:
    // `onParameterRead` is called for each parameter in a response, even if the parameter keeps its old value because
    // of missing bytes. It may be empty.
    CCommandDataDisassembler(IParameters& parameters, ParameterReadHandler onParameterRead, bool swapsEnumerationBytes)
        : CCommandDataBase(parameters, swapsEnumerationBytes),
          m_onParameterRead(std::move(onParameterRead))
    {
    }

    // `data` is a hexadecimal string. Bytes after the last value are ignored.
    void Disassemble(const CTransaction::Items& items, std::u16string_view data, MissingBytes missing) const;

private:
    const ParameterReadHandler m_onParameterRead;
};
