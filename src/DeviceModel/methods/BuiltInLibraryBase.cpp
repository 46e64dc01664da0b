#include "DeviceModel/methods/BuiltInLibraryBase.h"

#include "DeviceModel/methods/MethodEnvironment.h"
#include "DeviceModel/methods/MethodExceptions.h"
#include "DeviceModel/parameters/NumberFormat.h"
#include "DeviceModel/parameters/PrimitiveParameter.h"
#include "framework/base/XMLLoader.h"
#include "platform/Clock.h"

#include <cstring>
#include <utility>

using namespace std::chrono_literals;

MessageVariables CBuiltInLibraryBase::GetMessageVariables(MessageArgumentIds argumentIds) const
{
    return {m_environment.GetParameters(), *m_methodContext.localVariables, argumentIds};
}

// Pages

void CBuiltInLibraryBase::Delay(std::uint32_t seconds, std::u16string_view prompt, MessageArgumentIds argumentIds)
{
    const CBuiltInDelay page(m_methodContext.labelKey, prompt, GetMessageVariables(argumentIds), seconds);
    ShowPage(page);
    for (std::uint32_t remaining = seconds; remaining > 0; --remaining) {
        if (remaining < seconds) {
            page.SetRemainingSeconds(remaining);
            ShowPage(page);
        }
        if (Clock::WaitForStop(1s, m_abortRequested)) throw cancel_exception();
    }
}

void CBuiltInLibraryBase::Acknowledge(std::u16string_view prompt, MessageArgumentIds argumentIds)
{
    CBuiltInAcknowledge page(m_methodContext.labelKey, prompt, GetMessageVariables(argumentIds));
    RunUIBuiltIn(page);
}

bool CBuiltInLibraryBase::GetLocalVarValue(std::u16string_view prompt, MessageArgumentIds argumentIds,
                                           std::u16string_view variableName)
{
    CBuiltInGetLocalVarValue page(m_methodContext.labelKey, prompt, GetMessageVariables(argumentIds), variableName);
    RunUIBuiltIn(page);
    return page.StoreValue();
}

void CBuiltInLibraryBase::RunUIBuiltIn(CBuiltInUIBase& page)
{
    struct Waiting // Resets m_unansweredPage at the end of the scope, even after an exception.
    {
        Waiting(CBuiltInLibraryBase& itsLibrary, CBuiltInUIBase& itsPage) : library(itsLibrary)
        {
            library.SetUnansweredPage(&itsPage);
        }
        ~Waiting() { library.SetUnansweredPage(nullptr); }
        CBuiltInLibraryBase& library;
    };
    {
        const Waiting waiting(*this, page);
        std::uint32_t window = ShowPage(page);
        Event* const events[] = {&m_abortRequested, &m_responseReceived};
        std::optional<std::size_t> event;
        // The user may have closed and reopened the user interface, so show the page again.
        while (!(event = WaitForAny(events, 500ms)))
            if (m_environment.FindUserInterfaceId(m_methodContext.progId) != window) window = ShowPage(page);
        if (event == 0U) throw cancel_exception();
    }
    if (page.GetPressedButton() == PressedButton::Cancel) throw cancel_exception();
}

std::uint32_t CBuiltInLibraryBase::ShowPage(const CBuiltInUIBase& page)
{
    const std::uint32_t window = m_environment.FindUserInterfaceId(m_methodContext.progId);
    const bool isSeen = window != 0 || m_methodContext.progId.empty();
    if (!isSeen || TakeAbortRequest()) throw cancel_exception();
    m_environment.ShowPage(m_methodContext.progId, page.GetPageXml());
    return window;
}

void CBuiltInLibraryBase::SetUnansweredPage(CBuiltInUIBase* page)
{
    const std::lock_guard lock(m_pageMutex);
    m_unansweredPage = page;
    m_responseReceived.Clear();
}

void CBuiltInLibraryBase::OnResponse(std::u16string_view response)
{
    XmlDocument answer = GetXMLLoader().LoadFromString(response, false);
    const std::lock_guard lock(m_pageMutex);
    if (m_unansweredPage) {
        std::exchange(m_unansweredPage, nullptr)->SetResponse(std::move(answer));
        m_responseReceived.Set();
    } else if (CBuiltInUIBase::ReadPressedButton(answer) == PressedButton::Cancel) {
        // No page is waiting for a response, but Cancel still cancels the device method.
        m_abortRequested.Set();
    }
}

// Values

bool CBuiltInLibraryBase::ValueAssign(std::uint32_t parameterId, double value)
{
    CPrimitiveParameter& target = m_methodContext.store->GetPrimitiveParameter(parameterId);
    const ValueType type = target.GetDataType();
    std::uint8_t bytes[sizeof(double)];
    if (type == ValueType::EDouble) {
        std::memcpy(bytes, &value, sizeof(value));
    } else if (type == ValueType::EFloat) {
        const auto rounded = static_cast<float>(value);
        std::memcpy(bytes, &rounded, sizeof(rounded));
    } else if (target.GetValueWrapper().IsNumeric() && type != ValueType::EBoolean) {
        const std::int64_t whole = TruncateToInteger(value);
        std::memcpy(bytes, &whole, sizeof(whole));
    } else {
        return false;
    }
    // If an integer is too large for the parameter, only its low bytes are stored, as in C.
    target.GetValueWrapper().SetData(std::span(bytes).first(target.GetTransmitSize()));
    m_methodContext.store->OnParameterChanged(parameterId);
    return true;
}
