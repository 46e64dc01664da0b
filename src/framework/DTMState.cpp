#include "framework/DTMState.h"

#include <span>

namespace {

constexpr int c_stateCount = 12;

// A row in one of the tables below. `states` marks each allowed DTMState with an X and the others with a dot, in the
// order of the enumeration.
struct Row
{
    const char16_t* name;
    const char* states;
};

// clang-format off

// The state transitions of a DTM. An X means that the DTM can change from the old state (row) to the new state
// (column). The rows and the columns are in the order of DTMState.
constexpr Row c_transitions[] = {
//  Old state                   New state (first letter only): U N N E R C G O G D C Z
    {u"Up",                                                   ". X . X . . . . . . . ."},
    {u"NewCreated",                                           ". . X . . . . . . . . ."},
    {u"NewEnabled",                                           ". . . . X . . . . . . X"},
    {u"ExistingCreated",                                      ". . . . X . . . . . . ."},
    {u"Running",                                              ". . . . . X . . . . . ."},
    {u"Configured",                                           ". . . . . . . . . X X X"},
    {u"GoingOffline",                                         ". . . . . . . X . . X ."},
    {u"Online",                                               ". . . . . . X . . . X ."},
    {u"GoingOnline",                                          ". . . . . . . X . . X ."},
    {u"Destroyed",                                            ". . . . . . . . . . . X"},
    {u"CommunicationSet",                                     ". . . . . X . . X . . ."},
    {u"Zombie",                                               ". X . X . . . . . . . ."},
};

// The COM calls that a DTM can receive, in the order of DTMCondition. An X means that the call is allowed in that
// state. The columns are the states Up, NewCreated, NewEnabled, ExistingCreated, Running, Configured, GoingOffline,
// Online, GoingOnline, Destroyed, CommunicationSet and Zombie.
constexpr Row c_incomingCalls[] = {
//  COM call                    DTM state (first letter only): U N N E R C G O G D C Z
    {u"IPersistXXX::InitNew",                                 "X . . . . . . . . . . X"},
    {u"IPersistXXX::Load",                                    "X . . . . . . . . . . X"},
    {u"IPersistXXX::Save",                                    ". . . . . X X X X . X ."},
    {u"IDtm::Environment",                                    ". X . X . . . . . . . ."},
    {u"IDtm::InitNew",                                        ". . X . . . . . . . . ."},
    {u"IDtm::Config",                                         ". . . . X . . . . . . ."},
    {u"IDtm::SetCommunication",                               ". . . . . X . . . . . ."},
    {u"IDtm::ReleaseCommunication",                           ". . . . . . . . . . X ."},
    {u"IDtm::PreparedToDelete",                               ". . . . . X . . . . . ."},
    {u"IDtm::PrepareToRelease",                               ". . X . . X . . . X . ."},
    {u"IDtm::SetLanguage",                                    ". . X . X X . . . . X ."},
    {u"IDtm::InvokeFunctionRequest",                          ". . . . . X X X X . X ."},
    {u"IDtm::PrepareToReleaseCommunication",                  ". . . . . . X X X . X ."},
    {u"IDtm::PrivateDialogEnabled",                           ". . . . . X X X X . X ."},
    {u"IDtm::GetFunctions",                                   ". . . . X X X X X . X ."},
    {u"IDtmActiveXInformation",                               ". . . . X X X X X . X ."},
    {u"IDtmApplication",                                      ". . . . . X X X X . X ."},
    {u"IDtmChannel",                                          ". . . . X X X X X . X ."},
    {u"IDtmDocumentation",                                    ". . . . . X X X X . X ."},
    {u"IDtmDiagnosis",                                        ". . . . . X X X X . X ."},
    {u"IDtmInformation",                                      ". . X . X X X X X . X ."},
    {u"IDtmImportExport",                                     ". . . . . X . . . . . ."},
    {u"IDtmOnlineDiagnosis",                                  ". . . . . . . X X . X ."},
    {u"IDtmOnlineParameter",                                  ". . . . . . . X X . X ."},
    {u"IDtmParameter",                                        ". . . . . X X X X . X ."},
    {u"IFdtCommunicationEvents",                              ". . . . . . X X X . X ."},
    {u"IFdtEvents",                                           ". . . . X X X X X . X ."},
    {u"IFdtChannel",                                          ". . . . X X X X X . X ."},
    {u"IFdtChannelActiveXInformation",                        ". . . . X X X X X . X ."},
    {u"IFdtChannelSubTopology::OnAddChild",                   ". . . . X X X X X . X ."},
    {u"IFdtChannelSubTopology::OnRemoveChild",                ". . . . X X X X X . X ."},
    {u"IFdtChannelSubTopology::ScanRequest",                  ". . . . . . . X X . X ."},
    {u"IFdtChannelSubTopology::ValidateAddChild",             ". . . . X X X X X . X ."},
    {u"IFdtChannelSubTopology::ValidateRemoveChild",          ". . . . X X X X X . X ."},
    {u"IFdtCommunication::Abort",                             ". . . . . . X X X . X ."},
    {u"IFdtCommunication::ConnectRequest",                    ". . . . . . X X X . X ."},
    {u"IFdtCommunication::DisconnectRequest",                 ". . . . . . X X X . X ."},
    {u"IFdtCommunication::TransactionRequest",                ". . . . . . X X X . X ."},
    {u"IFdtCommunication::GetSupportedProtocols",             ". . . . . X X X X . X ."},
    {u"IFdtCommunication::SequenceBegin",                     ". . . . . . X X X . X ."},
    {u"IFdtCommunication::SequenceStart",                     ". . . . . . X X X . X ."},
    {u"IFdtCommunication::SequenceEnd",                       ". . . . . . X X X . X ."},
    {u"IFdtFunctionBlockData",                                ". . . . . X X X X . X ."},
    {u"IDtm2::Environment2",                                  ". X . X . . . . . . . ."},
    {u"IDtm2::SetSystemGuiLabel",                             ". . X . X X X X X . X ."},
    {u"IDtmInformation2",                                     ". . X . X X X X X . X ."},
    {u"IDtmHardwareIdentification",                           ". . . . . . X X X . X ."},
    {u"IFdtCommunicationEvents2",                             ". . . . . . X X X . X ."},
    {u"IFdtChannelSubTopology2::SetChildrenAddresses",        ". . . . X X X X X . X ."},
    {u"IFdtChannelScan::ScanRequest",                         ". . . . . . . X X . X ."},
    {u"IFdtChannelScan::CancelAction",                        ". . . . . . . X X . X ."},
    {u"IDtmSingleInstanceDataAccess::GetItemList",            ". . . . . X X X X . X ."},
    {u"IDtmSingleInstanceDataAccess::Read",                   ". . . . . X X X X . X ."},
    {u"IDtmSingleInstanceDataAccess::Write",                  ". . . . . X X X X . X ."},
    {u"IDtmSingleDeviceDataAccess::CancelRequest",            ". . . . . . X X X . X ."},
    {u"IDtmSingleDeviceDataAccess::ItemListRequest",          ". . . . . X X X X . X ."},
    {u"IDtmSingleDeviceDataAccess::ReadRequest",              ". . . . . . . X X . X ."},
    {u"IDtmSingleDeviceDataAccess::WriteRequest",             ". . . . . . . X X . X ."},
};

// The COM calls that a DTM can make to the frame application, in the order of DTMOutgoingCondition. An X means that the
// call is allowed in that state. The columns are the states Up, NewCreated, NewEnabled, ExistingCreated, Running,
// Configured, GoingOffline, Online, GoingOnline, Destroyed, CommunicationSet and Zombie.
constexpr Row c_outgoingCalls[] = {
//  COM call                    DTM state (first letter only): U N N E R C G O G D C Z
    {u"IFdtContainer::GetXMLSchemaPath",                      ". . X X X X X X X . X ."},
    {u"IFdtContainer::LockDataSet",                           ". . . . X X X X X . X ."},
    {u"IFdtContainer::SaveRequest",                           ". . . . X X X X X . X ."},
    {u"IFdtContainer::UnlockDataSet",                         ". . . . X X X X X . X ."},
    {u"IDtmEvents::OnApplicationClosed",                      ". . . . X X X X X . X ."},
    {u"IDtmEvents::OnDownloadFinished",                       ". . . . . . . X . . . ."},
    {u"IDtmEvents::OnErrorMessage",                           ". . X X X X X X X . X ."},
    {u"IDtmEvents::OnFunctionChanged",                        ". . . . X X X X X . X ."},
    {u"IDtmEvents::OnChannelFunctionChanged",                 ". . . . X X X X X . X ."},
    {u"IDtmEvents::OnInvokedFunctionFinished",                ". . . . X X X X X . X ."},
    {u"IDtmEvents::OnNavigation",                             ". . . . . X X X X . X ."},
    {u"IDtmEvents::OnOnlineStateChanged",                     ". . . . . . X X X . X ."},
    {u"IDtmEvents::OnParameterChanged",                       ". . . . X X X X X . X ."},
    {u"IDtmEvents::OnPreparedToRelease",                      ". . . . . . . . . . . X"},
    {u"IDtmEvents::OnPreparedToReleaseCommunication",         ". . . . . . X X X . X ."},
    {u"IDtmEvents::OnPrint",                                  ". . . . X X X X X . X ."},
    {u"IDtmEvents::OnProgress",                               ". . . . . X X X X . X ."},
    {u"IDtmEvents::OnScanResponse",                           ". . . . . . . X . . . ."},
    {u"IDtmEvents::OnUploadFinished",                         ". . . . . . . X . . . ."},
    {u"IDtmAuditTrailEvents",                                 ". . . . . X X X X . X ."},
    {u"IFdtActiveX",                                          ". . . . X X X X X . X ."},
    {u"IFdtActiveX2",                                         ". . . . X X X X X . X ."},
    {u"IFdtBulkData",                                         ". . X . X X X X X . X ."},
    {u"IFdtDialog",                                           ". . . . X X X X X . X ."},
    {u"IFdtTopology",                                         ". . . . . X X X X . X ."},
    {u"IDtmSingleDeviceDataAccessEvents::OnItemListResponse", ". . . . . X X X X . X ."},
    {u"IDtmSingleDeviceDataAccessEvents::OnDeviceItemListChanged", ". . . . . X X X X . X ."},
    {u"IDtmSingleDeviceDataAccessEvents::OnReadResponse",     ". . . . . . . X X . X ."},
    {u"IDtmSingleDeviceDataAccessEvents::OnWriteResponse",    ". . . . . . . X X . X ."},
    {u"IDtmSingleInstanceDataAccessEvents",                   ". . . . . X X X X . X ."},
};
// clang-format on

const Row* FindRow(std::span<const Row> table, std::int32_t row)
{
    return row >= 0 && static_cast<std::size_t>(row) < table.size() ? &table[static_cast<std::size_t>(row)] : nullptr;
}

bool IsMarked(std::span<const Row> table, std::int32_t row, DTMState state)
{
    const auto column = static_cast<std::int32_t>(state);
    const Row* found = FindRow(table, row);
    return found && column >= 0 && column < c_stateCount && found->states[2 * column] == 'X';
}

Text GetRowName(std::span<const Row> table, std::int32_t row, const char16_t* unknown)
{
    const Row* found = FindRow(table, row);
    return found ? found->name : unknown;
}

} // namespace

bool IsTransitionAllowed(DTMState from, DTMState to)
{
    return IsMarked(c_transitions, static_cast<std::int32_t>(from), to);
}

bool IsAllowed(DTMCondition incomingCall, DTMState state)
{
    return IsMarked(c_incomingCalls, static_cast<std::int32_t>(incomingCall), state);
}

bool IsAllowed(DTMOutgoingCondition outgoingCall, DTMState state)
{
    return IsMarked(c_outgoingCalls, static_cast<std::int32_t>(outgoingCall), state);
}

bool IsCommunicationState(DTMState state)
{
    return state == DTMState::CommunicationSet || state == DTMState::GoingOffline || state == DTMState::Online ||
           state == DTMState::GoingOnline;
}

Text StateToText(DTMState state)
{
    return GetRowName(c_transitions, static_cast<std::int32_t>(state), u"?Unknown State?");
}

Text ConditionToText(DTMCondition incomingCall)
{
    return GetRowName(c_incomingCalls, static_cast<std::int32_t>(incomingCall), u"? Unknown Condition ?");
}

Text OutgoingConditionToText(DTMOutgoingCondition outgoingCall)
{
    return GetRowName(c_outgoingCalls, static_cast<std::int32_t>(outgoingCall), u"? Unknown Condition ?");
}
