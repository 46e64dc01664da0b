#include "platform/ApartmentQueue.h"

#include <algorithm>
#include <utility>

namespace {

struct ThisThread
{
    std::shared_ptr<ApartmentQueue> apartment;
    int scopes = 0;
};
thread_local ThisThread t_thisThread;

} // namespace

std::shared_ptr<Apartment> Apartment::Current() { return ApartmentQueue::Current(); }

void AfterServedCalls(std::function<void()> work)
{
    if (const std::shared_ptr<ApartmentQueue> apartment = ApartmentQueue::Current())
        apartment->AfterServedCalls(std::move(work));
    else
        work();
}

ApartmentScope::ApartmentScope()
{
    if (t_thisThread.scopes == 0) t_thisThread.apartment = std::make_shared<ApartmentQueue>();
    ++t_thisThread.scopes;
}

ApartmentScope::~ApartmentScope()
{
    if (t_thisThread.scopes == 1) {
        t_thisThread.apartment->End(); // The thread still counts as entered: destructors may call peers.
        t_thisThread.apartment = nullptr;
    }
    --t_thisThread.scopes;
}

std::shared_ptr<ApartmentQueue> ApartmentQueue::Current() { return t_thisThread.apartment; }

std::shared_ptr<ApartmentQueue> ApartmentQueue::Required()
{
    if (!t_thisThread.apartment) throw ComError(CO_E_NOTINITIALIZED, {});
    return t_thisThread.apartment;
}

bool ApartmentQueue::Post(std::function<void()> message) { return Push(m_messages, std::move(message)); }

bool ApartmentQueue::Push(Queue& queue, std::function<void()> run)
{
    {
        const std::lock_guard lock(m_mutex);
        if (m_hasEnded) return false;
        queue.push_back({m_nextNumber++, std::move(run)});
        ShowWork();
    }
    m_signal.notify_one();
    return true;
}

std::function<void()> ApartmentQueue::Pop(Queue& queue)
{
    std::function<void()> run = std::move(queue.front().run);
    queue.pop_front();
    return run;
}

bool ApartmentQueue::Quit()
{
    {
        const std::lock_guard lock(m_mutex);
        if (m_hasEnded) return false;
        m_quits.push_back(m_nextNumber++);
    }
    Wake();
    return true;
}

bool ApartmentQueue::IsWaitingForThisThread() const
{
    const std::shared_ptr<ApartmentQueue> here = Current();
    return here && std::ranges::find(here->m_servedCallers, this) != here->m_servedCallers.end();
}

bool ApartmentQueue::TakeQuit()
{
    const std::lock_guard lock(m_mutex);
    if (m_quits.empty()) return false;
    for (const Queue* queue : {&m_calls, &m_messages}) {
        if (!queue->empty() && queue->front().number < m_quits.front()) return false;
    }
    m_quits.pop_front();
    return true;
}

void ApartmentQueue::Wake()
{
    {
        const std::lock_guard lock(m_mutex);
        m_isAwake = true;
        ShowWork();
    }
    m_signal.notify_one();
}

void ApartmentQueue::Run()
{
    while (!TakeQuit())
        ServeOrSleep(Deadline(std::nullopt));
}

void ApartmentQueue::Sleep(const Deadline& deadline)
{
    if (!m_foreignLoop) return ServeOrSleep(deadline);
    const MessageLoop::ForeignLoop loop = m_foreignLoop;
    loop(deadline.Left());
}

void ApartmentQueue::Pump()
{
    if (!m_foreignLoop) return DispatchPending();
    const MessageLoop::ForeignLoop loop = m_foreignLoop;
    loop(std::chrono::milliseconds(0));
}

void ApartmentQueue::DispatchPending()
{
    QueueReadable(std::chrono::milliseconds(0));
    std::uint64_t end = 0;
    {
        const std::lock_guard lock(m_mutex);
        end = m_nextNumber;
        m_isAwake = false;
    }
    while (ServeNext(end)) {
    }
    const std::lock_guard lock(m_mutex);
    ShowWork();
}

void ApartmentQueue::ServeOrSleep(const Deadline& deadline)
{
    QueueReadable(deadline.Left());
    {
        std::unique_lock lock(m_mutex);
        if (!m_descriptors) deadline.Wait(m_signal, lock, [this] { return HasWork(); });
        if (std::exchange(m_isAwake, false)) return; // Whoever was woken looks first.
    }
    ServeNext();
}

// One at a time: whatever waits behind it must be served by a loop that it runs itself.
bool ApartmentQueue::ServeNext(std::uint64_t end)
{
    std::function<void()> run;
    {
        const std::lock_guard lock(m_mutex);
        Queue* next = nullptr;
        for (Queue* queue : {&m_calls, &m_messages}) {
            if (queue->empty() || queue->front().number >= end) continue;
            end = queue->front().number;
            next = queue;
        }
        if (!next) return false;
        run = Pop(*next);
    }
    run();
    return true;
}

void ApartmentQueue::WaitForAnswer(PendingCall& call)
{
    std::unique_lock lock(m_mutex);
    // The answer first: served the other way round, busy callers keep each other from ever returning.
    while (!call.isAnswered) {
        if (m_calls.empty()) {
            m_signal.wait(lock);
            continue;
        }
        const std::function<void()> run = Pop(m_calls);
        lock.unlock();
        run();
        lock.lock();
    }
}

void ApartmentQueue::Submit(PendingCall& call)
{
    if (!Push(m_calls, [this, &call] { Serve(call); })) Answer(call, RPC_E_DISCONNECTED, {});
}

void ApartmentQueue::Serve(PendingCall& call) noexcept
{
    std::optional<ErrorInfo> own = TakeErrorInfo();
    HRESULT result = RPC_E_DISCONNECTED;
    m_servedCallers.push_back(call.caller.get());
    try {
        if (IUnknown* const object = Find(call.object)) result = call.work(call.context, object);
    } catch (...) {
        result = ResultOfCurrentException();
    }
    Answer(call, result, TakeErrorInfo());
    m_servedCallers.pop_back();
    if (m_servedCallers.empty())
        for (const std::function<void()>& work : std::exchange(m_afterServedCalls, {}))
            work();
    SetErrorInfo(std::move(own));
}

void ApartmentQueue::AfterServedCalls(std::function<void()> work)
{
    if (m_servedCallers.empty()) return work();
    m_afterServedCalls.push_back(std::move(work));
}

void ApartmentQueue::Answer(PendingCall& call, HRESULT result, std::optional<ErrorInfo> errorInfo)
{
    const std::shared_ptr<ApartmentQueue> caller = call.caller; // The call is gone once its caller sees the answer.
    {
        const std::lock_guard lock(caller->m_mutex);
        call.result = result;
        call.errorInfo = std::move(errorInfo);
        call.isAnswered = true;
    }
    caller->m_signal.notify_one();
}

std::uint64_t ApartmentQueue::Keep(IUnknown* object)
{
    object->AddRef();
    const std::lock_guard lock(m_mutex);
    m_kept.emplace(m_nextKept, object);
    return m_nextKept++;
}

IUnknown* ApartmentQueue::Find(std::uint64_t object)
{
    const std::lock_guard lock(m_mutex);
    const auto found = m_kept.find(object);
    return m_hasEnded || found == m_kept.end() ? nullptr : found->second;
}

void ApartmentQueue::Forget(IUnknown* object)
{
    const std::lock_guard lock(m_mutex);
    std::erase_if(m_kept, [=](const auto& kept) { return kept.second == object; });
}

void ApartmentQueue::LetGo(std::uint64_t object)
{
    Push(m_calls, [this, object] { ReleaseKept(object); });
}

void ApartmentQueue::ReleaseKept(std::uint64_t object) noexcept
{
    IUnknown* kept = nullptr;
    {
        const std::lock_guard lock(m_mutex);
        const auto found = m_kept.find(object);
        if (found == m_kept.end()) return; // Forgotten.
        kept = found->second;
        m_kept.erase(found);
    }
    kept->Release();
}

void ApartmentQueue::End()
{
    Queue messages;
    {
        const std::lock_guard lock(m_mutex);
        m_hasEnded = true;
        messages.swap(m_messages);
    }
    messages.clear();     // Outside the lock, as they may own objects.
    while (ServeNext()) { // Calls fail now.
    }

    while (true) {
        std::uint64_t next = 0;
        {
            const std::lock_guard lock(m_mutex);
            if (m_kept.empty()) break;
            next = m_kept.begin()->first;
        }
        ReleaseKept(next);
    }

    m_foreignLoop = nullptr;
    const std::lock_guard lock(m_mutex);
    m_descriptors = nullptr; // Proxies may keep this queue for long.
}

// Readable descriptors take their turn like messages. Sleeps only if nothing waits.
void ApartmentQueue::QueueReadable(std::chrono::milliseconds longest)
{
    if (!m_descriptors) return;
    {
        const std::lock_guard lock(m_mutex);
        ShowWork();
    }
    for (const std::shared_ptr<WatchedDescriptor>& watched : m_descriptors->Wait(longest)) {
        Post([this, watched] {
            if (watched->isWatched) watched->readable();
            if (watched->isWatched) m_descriptors->WatchAgain(*watched);
        });
    }
}

DescriptorSet& ApartmentQueue::Descriptors()
{
    const std::lock_guard lock(m_mutex);
    if (!m_descriptors) {
        m_descriptors = std::make_unique<DescriptorSet>();
        ShowWork();
    }
    return *m_descriptors;
}

void ApartmentQueue::ShowWork()
{
    if (m_descriptors) m_descriptors->SetReadable(HasWork());
}

void ApartmentQueue::Lend(MessageLoop::ForeignLoop loop)
{
    Descriptors();
    m_foreignLoop = std::move(loop);
}
