/*
 * Runs an upload in two phases: first the parameters that were added, then the additional read
 * commands. Each phase hands its items to RunSteps with the step count of both lists together, and
 * an empty phase reports a fixed progress value instead.
 */
#include "DeviceModel/dataset/HartUploadService.h"

#include "DeviceModel/ICommonServices.h"
#include "DeviceModel/INameLookup.h"
#include "DeviceModel/commands/ICommunication.h"
#include "DeviceModel/commands/IHARTCommunication.h"
#include "platform/Format.h"

#include <cmath>

static std::int32_t CalculateRoundedPercent(double done, double total)
{
    // The calculation is done in double, which keeps the fraction: 1 of 8 steps gives 12.5 and so
    // 12, while 3 of 8 gives 37.5 and so 38.
    return static_cast<std::int32_t>(std::lrint(100 * done / total)); // Rounds half to even.
}

void CHartUploadService::TransferParameters()
{
    const std::size_t totalStepCount = m_parameterIds.size() + m_additionalReadCommands.size();
    ProcessParameterList(totalStepCount);
    ProcessCommandList(totalStepCount);
}

void CHartUploadService::ProcessParameterList(std::size_t totalStepCount)
{
    if (m_parameterIds.empty()) return ReportProgress(50);
    RunSteps(m_parameterIds.size(), totalStepCount, CalculateRoundedPercent,
             [this](std::size_t i) { ReadParameter(m_parameterIds[i]); });
}

void CHartUploadService::ProcessCommandList(std::size_t totalStepCount)
{
    if (m_additionalReadCommands.empty()) return ReportProgress(99);
    // The cast throws std::bad_cast if the object lacks this interface. It comes after the check
    // for an empty list, so an upload without extra commands does not need the interface.
    auto& communication = dynamic_cast<IHARTCommunication&>(m_environment.communication);
    RunSteps(m_additionalReadCommands.size(), totalStepCount, CalculateRoundedPercent, [&](std::size_t i) {
        const CCommandIdentifier& identifier = m_additionalReadCommands[i];
        CallAndLogError([&] { communication.ExecuteCommand(identifier); },
                        [&] {
                            return Format(
                                u"Error executing the read command '%s' with command number:\t%u, transaction "
                                u"number:\t%u.",
                                m_environment.services.GetNameLookup().GetNameForID(identifier.command),
                                identifier.command, identifier.transaction);
                        });
    });
}
