/*
 * Implements apartments as one queue object per thread. Other threads push COM calls and messages,
 * and the owning thread runs them in the order of a shared sequence number. A thread that waits
 * for its own COM call handles incoming calls meanwhile, but leaves messages queued. m_mutex
 * guards the queues, the quit requests and the exported objects, and is released before any queued
 * function runs, because that function may use the queue again. EndApartment() rejects new work,
 * fails the remaining calls and releases the exported objects.
 */
#include "platform/ApartmentQueue.h"

#include <algorithm>
#include <utility>

namespace {

struct ThisThread
{
    // Shared, because callers and proxies on other threads may still use the queue after this
    // thread has dropped it.
    std::shared_ptr<ApartmentQueue> apartment;
    int scopes = 0;
};
thread_local ThisThread t_thisThread;

} // namespace

std::shared_ptr<Apartment> Apartment::Current() { return ApartmentQueue::Current(); }

void RunAfterIncomingCalls(std::function<void()> work)
{
    // A thread without an apartment cannot be handling COM calls, so it runs the work immediately.
    if (const std::shared_ptr<ApartmentQueue> apartment = ApartmentQueue::Current())
        apartment->RunAfterIncomingCalls(std::move(work));
    else
        work();
}

ApartmentScope::ApartmentScope()
{
    // Only the outermost scope creates an apartment. The count is raised afterwards, so it stays 0
    // if the allocation throws.
    if (t_thisThread.scopes == 0) t_thisThread.apartment = std::make_shared<ApartmentQueue>();
    ++t_thisThread.scopes;
}

ApartmentScope::~ApartmentScope()
{
    // The count is still 1 while the apartment ends. A scope opened by a destructor during that
    // time therefore counts as nested and does not create a new apartment.
    if (t_thisThread.scopes == 1) {
        // Reset the pointer only after EndApartment(), which runs destructors that may still need the apartment.
        t_thisThread.apartment->EndApartment();
        t_thisThread.apartment = nullptr;
    }
    --t_thisThread.scopes;
}

std::shared_ptr<ApartmentQueue> ApartmentQueue::Current() { return t_thisThread.apartment; }

std::shared_ptr<ApartmentQueue> ApartmentQueue::CurrentOrThrow()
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
        // Numbers are assigned under the lock, so each queue is sorted and its front is its oldest
        // item.
        queue.push_back({m_nextSequenceNumber++, std::move(run)});
        UpdateWorkDescriptor();
    }
    m_wakeSignal.notify_one();
    return true;
}

// The caller must hold m_mutex and make sure that the queue is not empty. The function is returned
// instead of called, so that the caller can unlock first.
std::function<void()> ApartmentQueue::Pop(Queue& queue)
{
    std::function<void()> run = std::move(queue.front().run);
    queue.pop_front();
    return run;
}

bool ApartmentQueue::QuitMessageLoop()
{
    {
        const std::lock_guard lock(m_mutex);
        if (m_hasEnded) return false;
        // The request takes a place in the common order. If messages 0 and 1 are queued before
        // request 2 and message 3 after it, the loop runs 0 and 1 and returns, leaving 3 in the
        // queue.
        m_quitSequenceNumbers.push_back(m_nextSequenceNumber++);
    }
    Wake();
    return true;
}

bool ApartmentQueue::IsWaitingForCurrentThread() const
{
    // Reads only the current thread's own list of callers, which is why no lock is needed.
    const std::shared_ptr<ApartmentQueue> currentApartment = Current();
    return currentApartment &&
           std::ranges::find(currentApartment->m_activeCallers, this) != currentApartment->m_activeCallers.end();
}

bool ApartmentQueue::TryTakeQuitRequest()
{
    const std::lock_guard lock(m_mutex);
    if (m_quitSequenceNumbers.empty()) return false;
    // An older item in either queue postpones the quit. Each request is used up by one message
    // loop, so two requests end two loops.
    for (const Queue* queue : {&m_incomingCalls, &m_messages}) {
        if (!queue->empty() && queue->front().sequenceNumber < m_quitSequenceNumbers.front()) return false;
    }
    m_quitSequenceNumbers.pop_front();
    return true;
}

void ApartmentQueue::Wake()
{
    {
        const std::lock_guard lock(m_mutex);
        // The flag makes WaitAndHandleItem() return even if no item was queued, so that its caller
        // can check its condition again.
        m_wasWoken = true;
        UpdateWorkDescriptor();
    }
    m_wakeSignal.notify_one();
}

void ApartmentQueue::RunMessageLoop()
{
    while (!TryTakeQuitRequest())
        WaitAndHandleItem(Deadline(std::nullopt));
}

void ApartmentQueue::Sleep(const Deadline& deadline)
{
    if (!m_otherEventLoop) return WaitAndHandleItem(deadline);
    // Calls a copy, because code that runs inside the loop may replace or clear m_otherEventLoop.
    const MessageLoop::OtherEventLoop loop = m_otherEventLoop;
    loop(deadline.RemainingTime());
}

void ApartmentQueue::PumpEventLoopsOnce()
{
    if (!m_otherEventLoop) return DispatchPendingMessages();
    const MessageLoop::OtherEventLoop loop = m_otherEventLoop;
    loop(std::chrono::milliseconds(0));
}

void ApartmentQueue::DispatchPendingMessages()
{
    // Queue the descriptor callbacks before reading the end number, so that they belong to this
    // batch.
    PostDescriptorCallbacks(std::chrono::milliseconds(0));
    std::uint64_t end = 0;
    {
        const std::lock_guard lock(m_mutex);
        // Items queued from now on get this number or a higher one and are left for later. A
        // message that posts itself again therefore cannot keep this function busy forever.
        end = m_nextSequenceNumber;
        m_wasWoken = false;
    }
    while (HandleNextItem(end)) {
    }
    const std::lock_guard lock(m_mutex);
    UpdateWorkDescriptor();
}

void ApartmentQueue::WaitAndHandleItem(const Deadline& deadline)
{
    PostDescriptorCallbacks(deadline.RemainingTime());
    {
        std::unique_lock lock(m_mutex);
        // With descriptors, the waiting has already happened in PostDescriptorCallbacks(), so do
        // not wait a second time.
        if (!m_descriptors) deadline.Wait(m_wakeSignal, lock, [this] { return HasWork(); });
        // Wake() was called, so let the caller check whether to continue waiting.
        if (std::exchange(m_wasWoken, false)) return;
    }
    HandleNextItem();
}

// Removes one item at a time, so that a nested message loop can handle the other items.
bool ApartmentQueue::HandleNextItem(std::uint64_t endNumber)
{
    std::function<void()> run;
    {
        const std::lock_guard lock(m_mutex);
        Queue* next = nullptr;
        // Lowering `endNumber` to the best candidate selects the older front. With a limit of 10,
        // a call numbered 5 and a message numbered 3, the limit drops to 5 and then to 3, and the
        // message runs.
        for (Queue* queue : {&m_incomingCalls, &m_messages}) {
            if (queue->empty() || queue->front().sequenceNumber >= endNumber) continue;
            endNumber = queue->front().sequenceNumber;
            next = queue;
        }
        if (!next) return false;
        run = Pop(*next);
    }
    run();
    return true;
}

// Must be called on the queue of the calling thread, because SetResult() sets `hasResult` under
// that queue's mutex and signals it. Posted messages may also wake this thread, but they are not
// run here.
void ApartmentQueue::WaitForResult(PendingCall& call)
{
    std::unique_lock lock(m_mutex);
    // Check `hasResult` after every incoming call, otherwise a steady stream of calls could block this thread forever.
    while (!call.hasResult) {
        if (m_incomingCalls.empty()) {
            m_wakeSignal.wait(lock);
            continue;
        }
        const std::function<void()> run = Pop(m_incomingCalls);
        lock.unlock();
        run();
        lock.lock();
    }
}

void ApartmentQueue::Submit(PendingCall& call)
{
    // The queued function refers to `call`, which belongs to the waiting thread, so every path
    // must set a result. If the apartment has ended, the result is set immediately.
    if (!Push(m_incomingCalls, [this, &call] { HandleIncomingCall(call); })) SetResult(call, RPC_E_DISCONNECTED, {});
}

void ApartmentQueue::HandleIncomingCall(PendingCall& call) noexcept
{
    // The call interrupts whatever this thread was doing, so its error information is put aside
    // and restored at the end.
    std::optional<ErrorInfo> callerErrorInfo = TakeErrorInfo();
    HRESULT result = RPC_E_DISCONNECTED;
    m_activeCallers.push_back(call.caller.get());
    try {
        if (IUnknown* const object = FindExportedObject(call.objectId)) result = call.work(call.workContext, object);
    } catch (...) {
        result = ResultOfCurrentException();
    }
    // `call` may no longer exist after this line, so nothing below uses it.
    SetResult(call, result, TakeErrorInfo());
    m_activeCallers.pop_back();
    // Nested calls have to finish first. The caller already has its result, so joining a worker
    // that waited for this call cannot deadlock on it. The list is emptied first, because the work
    // may handle further calls that reach this point again.
    if (m_activeCallers.empty())
        for (const std::function<void()>& work : std::exchange(m_workAfterIncomingCalls, {}))
            work();
    SetErrorInfo(std::move(callerErrorInfo));
}

void ApartmentQueue::RunAfterIncomingCalls(std::function<void()> work)
{
    if (m_activeCallers.empty()) return work();
    m_workAfterIncomingCalls.push_back(std::move(work));
}

void ApartmentQueue::SetResult(PendingCall& call, HRESULT result, std::optional<ErrorInfo> errorInfo)
{
    // The calling thread may destroy `call` as soon as `hasResult` is set, so copy `call.caller` first. The copy
    // keeps the caller's queue alive.
    const std::shared_ptr<ApartmentQueue> caller = call.caller;
    {
        const std::lock_guard lock(caller->m_mutex);
        call.result = result;
        call.errorInfo = std::move(errorInfo);
        call.hasResult = true;
    }
    caller->m_wakeSignal.notify_one();
}

std::uint64_t ApartmentQueue::ExportObject(IUnknown* object)
{
    // The table owns this reference until ReleaseExportedObject(). Exporting an object twice
    // creates two ids, each with its own reference.
    object->AddRef();
    const std::lock_guard lock(m_mutex);
    m_exportedObjects.emplace(m_nextObjectId, object);
    return m_nextObjectId++;
}

// Returns a borrowed pointer without AddRef(), or null once the apartment has ended, which makes
// the call fail with RPC_E_DISCONNECTED.
IUnknown* ApartmentQueue::FindExportedObject(std::uint64_t objectId)
{
    const std::lock_guard lock(m_mutex);
    const auto found = m_exportedObjects.find(objectId);
    return m_hasEnded || found == m_exportedObjects.end() ? nullptr : found->second;
}

void ApartmentQueue::RemoveExportedObject(IUnknown* object)
{
    const std::lock_guard lock(m_mutex);
    // Removes all ids of the object without calling Release(). A release request that is still
    // queued then finds no entry and does nothing.
    std::erase_if(m_exportedObjects, [=](const auto& exported) { return exported.second == object; });
}

void ApartmentQueue::PostRelease(std::uint64_t objectId)
{
    // The result can be ignored: if the apartment has ended, EndApartment() releases the object
    // itself.
    Push(m_incomingCalls, [this, objectId] { ReleaseExportedObject(objectId); });
}

void ApartmentQueue::ReleaseExportedObject(std::uint64_t objectId) noexcept
{
    IUnknown* exported = nullptr;
    {
        const std::lock_guard lock(m_mutex);
        const auto found = m_exportedObjects.find(objectId);
        if (found == m_exportedObjects.end()) return; // The object was destroyed before this request was handled.
        exported = found->second;
        m_exportedObjects.erase(found);
    }
    // Called without the lock, because the object's destructor may call functions that lock
    // m_mutex, such as RemoveExportedObject().
    exported->Release();
}

void ApartmentQueue::EndApartment()
{
    Queue messages;
    {
        const std::lock_guard lock(m_mutex);
        // Set this first. Push() then refuses new items, so the loop that empties the queue is
        // certain to finish.
        m_hasEnded = true;
        messages.swap(m_messages);
    }
    messages.clear(); // Do not hold m_mutex here, because destructors of captured objects may lock it.

    // Because m_hasEnded is true, the queued calls fail. This unblocks the threads that are waiting for them.
    while (HandleNextItem()) {
    }

    // Looks up the table again for every object, because a release may remove other entries and
    // invalidate an iterator.
    while (true) {
        std::uint64_t next = 0;
        {
            const std::lock_guard lock(m_mutex);
            if (m_exportedObjects.empty()) break;
            next = m_exportedObjects.begin()->first;
        }
        ReleaseExportedObject(next);
    }

    m_otherEventLoop = nullptr;
    const std::lock_guard lock(m_mutex);
    // Close the file descriptors now, because proxies on other threads may keep this object alive.
    m_descriptors = nullptr;
}

// Queues the callbacks of readable file descriptors, so that they run after the messages that arrived earlier.
void ApartmentQueue::PostDescriptorCallbacks(std::chrono::milliseconds timeout)
{
    if (!m_descriptors) return;
    {
        const std::lock_guard lock(m_mutex);
        UpdateWorkDescriptor();
    }
    // Waits without holding m_mutex, so that other threads can queue work and end the wait.
    for (const std::shared_ptr<WatchedDescriptor>& watched : m_descriptors->WaitForReadable(timeout)) {
        Post([this, watched] {
            if (watched->isWatched) watched->onReadable();
            // Checks again, because the callback may have stopped the watching.
            if (watched->isWatched) m_descriptors->ResumeWatching(*watched);
        });
    }
}

DescriptorSet& ApartmentQueue::GetDescriptorSet()
{
    const std::lock_guard lock(m_mutex);
    if (!m_descriptors) {
        m_descriptors = std::make_unique<DescriptorSet>();
        // Reports work that was queued before the descriptors existed, which would otherwise go
        // unnoticed.
        UpdateWorkDescriptor();
    }
    return *m_descriptors;
}

// The caller must hold m_mutex.
void ApartmentQueue::UpdateWorkDescriptor()
{
    if (m_descriptors) m_descriptors->SetHasWork(HasWork());
}

void ApartmentQueue::SetOtherEventLoop(MessageLoop::OtherEventLoop loop)
{
    // Called only to create the descriptors, through which another event loop can notice queued
    // work, since it does not wait for m_wakeSignal.
    GetDescriptorSet();
    m_otherEventLoop = std::move(loop);
}
