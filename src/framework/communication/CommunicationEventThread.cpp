#include "framework/communication/CommunicationEventThread.h"

#include "fdt/IFdtCommunicationEvents2.h"
#include "framework/base/BaseException.h"
#include "framework/base/DisconnectableTarget.h"
#include "framework/base/RegisteredInterface.h"
#include "platform/Apartment.h"
#include "platform/ComObject.h"
#include "platform/MessageLoop.h"
#include "platform/Thread.h"

#include <atomic>
#include <system_error>

using std::chrono::seconds;

// Shared by a CCommunicationEventThread, the thread that it starts, and the parent DTM's callback object.
struct EventThreadData
{
    explicit EventThreadData(ICommunicationEvents& eventTarget) : target(eventTarget) {}

    DisconnectableTarget<ICommunicationEvents> target;
    CRegisteredInterface<IFdtCommunicationEvents> callback;
    std::atomic<std::shared_ptr<Apartment>> apartment;
    std::atomic<bool> isStopped = false;
    Event started{Event::Reset::Manual};
};

namespace {

// Receives the parent DTM's notifications from ParentCallback, and passes them to the ICommunicationEvents object. Runs
// on the event thread.
class CCommunicationEventsProxy final : public ComObject<IFdtCommunicationEvents, IFdtCommunicationEvents2>
{
public:
    explicit CCommunicationEventsProxy(std::shared_ptr<EventThreadData> state) : m_sharedData(std::move(state)) {}

private:
    HRESULT OnAbort(BSTR reference) override
    {
        return Forward([&](ICommunicationEvents& target) { target.OnAbort(ToText(reference)); });
    }
    HRESULT OnConnectResponse(BSTR invokeId, BSTR response) override
    {
        return Forward(
            [&](ICommunicationEvents& target) { target.OnConnectResponse(ToText(invokeId), {}, ToText(response)); });
    }
    HRESULT OnConnectResponse2(BSTR invokeId, BSTR parentVersion, BSTR response) override
    {
        return Forward([&](ICommunicationEvents& target) {
            target.OnConnectResponse(ToText(invokeId), ToText(parentVersion), ToText(response));
        });
    }
    HRESULT OnDisconnectResponse(BSTR invokeId, BSTR response) override
    {
        return Forward(
            [&](ICommunicationEvents& target) { target.OnDisconnectResponse(ToText(invokeId), ToText(response)); });
    }
    HRESULT OnTransactionResponse(BSTR, BSTR) override { return E_NOTIMPL; } // Never called, see ParentCallback.

    template <typename Work>
    HRESULT Forward(Work work)
    {
        m_sharedData->target.Call(work);
        return S_OK;
    }

    const std::shared_ptr<EventThreadData> m_sharedData;
};

// The callback object that the parent DTM calls. It may outlive the event thread.
class ParentCallback final : public ComObject<IFdtCommunicationEvents, IFdtCommunicationEvents2, IAgileObject>
{
public:
    explicit ParentCallback(std::shared_ptr<EventThreadData> state) : m_sharedData(std::move(state)) {}

private:
    HRESULT OnAbort(BSTR reference) override { return Forward(&IFdtCommunicationEvents::OnAbort, reference); }
    HRESULT OnConnectResponse(BSTR invokeId, BSTR response) override
    {
        return Forward(&IFdtCommunicationEvents::OnConnectResponse, invokeId, response);
    }
    HRESULT OnConnectResponse2(BSTR invokeId, BSTR parentVersion, BSTR response) override
    {
        return Forward(&IFdtCommunicationEvents2::OnConnectResponse2, invokeId, parentVersion, response);
    }
    HRESULT OnDisconnectResponse(BSTR invokeId, BSTR response) override
    {
        return Forward(&IFdtCommunicationEvents::OnDisconnectResponse, invokeId, response);
    }

    // Runs on the parent DTM's thread, not on the event thread. This does not block the parent DTM, because
    // target.OnTransactionResponse() only wakes the thread that is waiting for the response.
    HRESULT OnTransactionResponse(BSTR invokeId, BSTR response) override
    {
        m_sharedData->target.Call(
            [&](ICommunicationEvents& target) { target.OnTransactionResponse(ToText(invokeId), ToText(response)); });
        return S_OK;
    }

    template <typename Interface, typename... Parameters>
    HRESULT Forward(HRESULT (Interface::*method)(Parameters...), Parameters... arguments)
    {
        const ComPtr<Interface> events = m_sharedData->callback.Get().template As<Interface>();
        if (!events) return S_OK;
        const HRESULT result = (events.Get()->*method)(arguments...);
        // RPC_E_DISCONNECTED means that the event thread has already ended. The parent DTM should not see this as an
        // error.
        return result == RPC_E_DISCONNECTED ? S_OK : result;
    }

    const std::shared_ptr<EventThreadData> m_sharedData;
};

void RunEventThread(const std::shared_ptr<EventThreadData>& state)
{
    const ApartmentScope apartment;
    try {
        state->callback =
            CRegisteredInterface<IFdtCommunicationEvents>(MakeObject<CCommunicationEventsProxy>(state).Get());
    } catch (...) {
        LogException({});
    }
    state->apartment = Apartment::Current();
    state->started.Set();

    if (!state->isStopped) MessageLoop::Run();
    state->callback = {};
    state->apartment = std::shared_ptr<Apartment>();
}

} // namespace

void CCommunicationEventThread::Start(ICommunicationEvents& target)
{
    if (m_sharedData) return;
    const auto state = std::make_shared<EventThreadData>(target);
    try {
        Thread([state] { RunEventThread(state); }).Detach();
    } catch (const std::system_error&) {
        throw CBaseException(u"CCommunicationEventThread::Start", BaseErrorCode::ThreadNotCreated);
    }
    m_sharedData = state;
    if (!m_sharedData->started.Wait(seconds(10)))
        throw CBaseException(u"CCommunicationEventThread::Start", BaseErrorCode::ThreadNotCreated);
}

void CCommunicationEventThread::Stop()
{
    const std::shared_ptr<EventThreadData> state = std::move(m_sharedData);
    if (!state) return;
    // Set `isStopped` first. If the event thread is still starting, there is no message loop to stop yet, but the
    // thread will see the flag and exit.
    state->isStopped = true;
    if (const std::shared_ptr<Apartment> apartment = state->apartment) apartment->QuitMessageLoop();
    state->target.Disconnect();
}

ComPtr<IFdtCommunicationEvents> CCommunicationEventThread::GetCallback() const
{
    return m_sharedData && m_sharedData->callback.GetCookie() != 0 ? MakeObject<ParentCallback>(m_sharedData) : nullptr;
}

bool CCommunicationEventThread::IsWaitingForThisThread() const
{
    const std::shared_ptr<Apartment> apartment = m_sharedData ? m_sharedData->apartment.load() : nullptr;
    return apartment && apartment->IsWaitingForCurrentThread();
}
