// Stores the response data of a command in the parameters of the active store.
#pragma once

#include "DeviceModel/commands/CommandDataBase.h"
#include "platform/Text.h"

#include <functional>

// What becomes of a value that an answer does not hold whole. A bit string is a list as long as it happens to be: what
// it leaves out is 0 in any case.
enum class MissingBytes
{
    CountAsZero,
    KeepTheValue
};

using ParameterReadHandler = std::function<void(std::uint32_t parameter)>;

class CCommandDataDisassembler final : public CCommandDataBase
{
public:
    // The handler, if there is one, hears of each parameter that has been read.
    CCommandDataDisassembler(IParameters& parameters, ParameterReadHandler onParameterRead, bool swapsEnumerations)
        : CCommandDataBase(parameters, swapsEnumerations),
          m_onParameterRead(std::move(onParameterRead))
    {
    }

    // Bytes behind the last value are ignored.
    void Disassemble(const CTransaction::Items& items, std::u16string_view data, MissingBytes missing) const;

private:
    const ParameterReadHandler m_onParameterRead;
};
