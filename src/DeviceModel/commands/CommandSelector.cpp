/*
 * Keeps one map for reading and one for writing, so that a parameter can have a different command
 * for each direction. Registration fills the maps and a lookup searches them. A failed lookup is
 * logged with the parameter id before the exception is thrown, because the exception's text does
 * not contain the id.
 */
#include "DeviceModel/commands/CommandSelector.h"

#include "DeviceModel/ICommonServices.h"
#include "DeviceModel/IDeviceModelLogger.h"
#include "framework/base/BaseException.h"
#include "framework/base/LanguageSupport.h"
#include "platform/Format.h"

void CCommandSelector::RegisterParameterCommand(std::uint32_t parameter, std::uint32_t command,
                                                std::uint32_t transaction, CommandPurpose purpose)
{
    CommandsByParameterId& commands = purpose == CommandPurpose::Read ? m_readCommands : m_writeCommands;
    // try_emplace keeps an existing entry: if commands 1 and 9 are both registered to read
    // parameter 5, the lookup returns 1.
    commands.try_emplace(parameter, CCommandIdentifier{.command = command, .transaction = transaction});
}

CCommandIdentifier CCommandSelector::GetCommandIdentifierForParameter(std::uint32_t parameter,
                                                                      CommandPurpose purpose) const
{
    const bool isRead = purpose == CommandPurpose::Read;
    const CommandsByParameterId& commands = isRead ? m_readCommands : m_writeCommands;
    const auto found = commands.find(parameter);
    if (found != commands.end()) return found->second;

    m_services.GetDeviceModelLogger().Log(
        ModelLogLevel::Error,
        Format(isRead ? u"No command to read parameter with ID %d" : u"No command to write parameter with ID %d",
               parameter),
        {});
    throw CBaseException(
        u"CCommandSelector::GetCommandIdentifierForParameter",
        GetLanguageText(isRead ? u"COMMAND_SELECTOR_NO_COMMAND_READ" : u"COMMAND_SELECTOR_NO_COMMAND_WRITE"));
}
