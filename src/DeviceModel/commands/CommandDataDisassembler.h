// Stores the response data of a command in the parameters of the active store.
#pragma once

#include "DeviceModel/commands/CommandDataBase.h"
#include "platform/Text.h"

class CCommunicationService;

class CCommandDataDisassembler final : public CCommandDataBase
{
public:
    // The service, which may be null, hears of each parameter that has been read.
    CCommandDataDisassembler(IParameters& parameters, CCommunicationService* service, bool swapsEnumerations)
        : CCommandDataBase(parameters, swapsEnumerations),
          m_service(service)
    {
    }

    // Missing bytes count as 0, further ones are ignored.
    void Disassemble(const CTransaction::Items& items, std::u16string_view data) const;

private:
    CCommunicationService* const m_service;
};
