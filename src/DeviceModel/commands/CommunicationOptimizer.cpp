/*
 * Decides from a set of pending parameter ids whether a read command has to be sent. IsReadNeeded
 * marks the plain parameters of the response, RemoveParameter unmarks them one by one as they
 * arrive, and Clear or ForgetReadCommand unmark them if they will not arrive. The mutex protects
 * the set alone, so the command is looked up before the lock is taken.
 */
#include "DeviceModel/commands/CommunicationOptimizer.h"

#include "DeviceModel/commands/CommandAssembler.h"
#include "DeviceModel/commands/CommandSelector.h"

void CCommunicationOptimizer::RemoveParameter(std::uint32_t receivedParameter)
{
    const std::lock_guard lock(m_mutex);
    m_pendingParameters.erase(receivedParameter);
}

void CCommunicationOptimizer::AddParameter(std::uint32_t requestedParameter)
{
    const std::lock_guard lock(m_mutex);
    m_pendingParameters.insert(requestedParameter);
}

bool CCommunicationOptimizer::IsMarked(std::uint32_t parameter) const
{
    const std::lock_guard lock(m_mutex);
    return m_pendingParameters.contains(parameter);
}

bool CCommunicationOptimizer::IsReadNeeded(std::uint32_t parameter)
{
    const CTransaction* const read = FindReadTransaction(parameter);
    if (!read) return false;
    const std::lock_guard lock(m_mutex);
    bool isNeeded = false;
    for (const CTransactionItem& item : read->GetResponseItems()) {
        // `second` is true if the id was not pending yet, and |= does not short-circuit, so the
        // remaining parameters are marked too. If 7 is pending and the response contains 7 and 8,
        // the result is true and both are pending afterwards.
        if (item.kind == TransactionItemKind::Parameter) isNeeded |= m_pendingParameters.insert(item.parameter).second;
        // The index may have changed since the last read, so always read array elements again.
        if (item.kind == TransactionItemKind::IndexedParameter) isNeeded = true;
    }
    return isNeeded;
}

void CCommunicationOptimizer::Clear()
{
    const std::lock_guard lock(m_mutex);
    m_pendingParameters.clear();
}

void CCommunicationOptimizer::ForgetReadCommand(std::uint32_t parameter)
{
    const std::set<std::uint32_t> parameters = GetParametersOfReadCommand(parameter);
    const std::lock_guard lock(m_mutex);
    for (const std::uint32_t id : parameters)
        m_pendingParameters.erase(id);
}

std::set<std::uint32_t> CCommunicationOptimizer::GetParametersOfReadCommand(std::uint32_t parameter) const
{
    std::set<std::uint32_t> parameters;
    const CTransaction* const read = FindReadTransaction(parameter);
    if (!read) return parameters;
    for (const CTransactionItem& item : read->GetResponseItems())
        if (item.kind == TransactionItemKind::Parameter) parameters.insert(item.parameter);
    return parameters;
}

const CTransaction* CCommunicationOptimizer::FindReadTransaction(std::uint32_t parameter) const
{
    // Check this first, because the selector logs an error and throws for a parameter without a
    // read command, which is a normal case here.
    if (!m_selector.HasReadCommand(parameter)) return nullptr;
    const CCommandIdentifier identifier = m_selector.GetCommandIdentifierForParameter(parameter, CommandPurpose::Read);
    const CCommand* const command = m_assembler.GetCommand(identifier.command);
    return command ? command->GetTransaction(identifier.transaction) : nullptr;
}
