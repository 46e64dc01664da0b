#include "framework/frame/Function.h"

#include "framework/IDTMStatus.h"
#include "framework/base/LanguageSupport.h"
#include "framework/frame/IDTMNotification.h"
#include "framework/frame/UIManager.h"

#include <algorithm>

bool CFunctionBase::IsEnabled(FdtOperationPhase phase) const
{
    const bool isOffered = phase == FdtOperationPhase::NotSupported || m_phases.empty() ||
                           std::ranges::find(m_phases, phase) != m_phases.end();
    if (!isOffered || m_onlineMode == FunctionOnlineMode::AnyState) return isOffered;
    return IsCommunicationState(m_status->GetState()) == (m_onlineMode == FunctionOnlineMode::OnlineOnly);
}

std::optional<Text> CFunctionBase::GetLabel() const
{
    if (!m_labelKey) return std::nullopt;
    return GetLanguageSupport().FindText(*m_labelKey).value_or(*m_labelKey);
}

bool CFunctionActiveX::IsEnabled(FdtOperationPhase phase) const
{
    return CFunctionBase::IsEnabled(phase) && !m_userInterfaces.IsControlOpen(m_progId);
}

void CFunctionActiveX::Execute(std::u16string_view invokeId, IDTMNotification* notification)
{
    const bool isOpened = m_userInterfaces.OpenControl(GetId());
    if (notification) notification->SignalFunctionFinished(invokeId, isOpened);
}
