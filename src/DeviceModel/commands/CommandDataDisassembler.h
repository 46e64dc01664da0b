// Stores the response data of a command in the parameters of the active store.
#pragma once

#include "DeviceModel/commands/CommandDataBase.h"
#include "platform/Text.h"

#include <functional>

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

    // Missing bytes count as 0, further ones are ignored.
    void Disassemble(const CTransaction::Items& items, std::u16string_view data) const;

private:
    const ParameterReadHandler m_onParameterRead;
};
