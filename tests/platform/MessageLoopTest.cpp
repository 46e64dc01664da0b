/*
 * Checks the message loop of an apartment thread: queued messages, calls from other threads,
 * watched descriptors and quit requests. Work arrives through Apartment::Post(), an interface
 * registered in InterfaceTable or a socket, and is served when the thread runs the loop,
 * dispatches pending work or waits while pumping. Many tests replace MessageLoop::Run() by a small
 * poll loop, as a foreign event loop would do. Counters and logs that only callbacks on the test's
 * own thread change need no lock.
 */
#include "Task.h"

#include "platform/DescriptorWatch.h"
#include "platform/MessageReceiver.h"

#include <gtest/gtest.h>

#include <array>

#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

using namespace std::chrono_literals;

namespace {

// Returns whether `descriptor` becomes ready within `timeout`; 0 ms only looks at the present
// state. Nothing is read, so the descriptor stays ready until someone handles the work.
bool IsReadable(int descriptor, std::chrono::milliseconds timeout)
{
    pollfd work{descriptor, POLLIN, 0};
    return poll(&work, 1, static_cast<int>(timeout.count())) == 1;
}

// Simulates a program that runs Qt's event loop instead of MessageLoop::Run(). Waits up to `timeout` for work, and
// dispatches it.
void RunOtherEventLoopOnce(std::chrono::milliseconds timeout)
{
    if (IsReadable(MessageLoop::GetPendingWorkDescriptor(), timeout)) MessageLoop::DispatchPendingMessages();
}

class SocketPair
{
public:
    SocketPair() { EXPECT_EQ(socketpair(AF_UNIX, SOCK_STREAM, 0, m_ends.data()), 0); }
    SocketPair(const SocketPair&) = delete;
    SocketPair& operator=(const SocketPair&) = delete;
    ~SocketPair()
    {
        close(m_ends[0]);
        close(m_ends[1]);
    }

    int Descriptor() const { return m_ends[0]; }
    void Send() { EXPECT_EQ(write(m_ends[1], "x", 1), 1); }
    void Receive()
    {
        char byte = 0;
        EXPECT_EQ(read(m_ends[0], &byte, 1), 1);
    }

private:
    std::array<int, 2> m_ends{};
};

TEST(MessageLoop, EachQuitRequestMakesRunReturnOnce)
{
    const ApartmentScope scope;
    const std::shared_ptr<Apartment> apartment = Apartment::Current();
    int served = 0;

    apartment->Post([&] { ++served; });
    apartment->QuitMessageLoop();
    apartment->Post([&] { ++served; });
    MessageLoop::Run(); // Returns even though QuitMessageLoop() was called before Run().
    EXPECT_EQ(served, 1) << "what came before the request is served, what came after it stays";

    // The message left over from the first Run() is served before this one, so `served` goes from
    // 1 to 2 and then to 3.
    apartment->Post([&] {
        apartment->QuitMessageLoop();
        PumpMessagesExceptInput(); // Must leave the quit request in the queue, so that Run() returns below.
        ++served;
    });
    MessageLoop::Run();
    EXPECT_EQ(served, 3);

    // The queue is empty now, so Run() can return only if a request from another thread reaches
    // it, even while it is already waiting.
    Thread other([&] { apartment->QuitMessageLoop(); });
    MessageLoop::Run();
}

TEST(MessageLoop, DispatchesOnlyMessagesThatAreAlreadyQueued)
{
    const ApartmentScope scope;
    const std::shared_ptr<Apartment> apartment = Apartment::Current();
    int served = 0;
    std::function<void()> postAgain = [&] {
        ++served;
        apartment->Post(postAgain);
    };
    // Each dispatch serves the one message that it finds and leaves the newly posted one for the
    // next dispatch. Otherwise the first dispatch would never return.
    apartment->Post(postAgain);
    MessageLoop::DispatchPendingMessages();
    MessageLoop::DispatchPendingMessages();
    EXPECT_EQ(served, 2);
}

TEST(MessageLoop, MessagesStayQueuedWhileTheThreadWaitsForACallToReturn)
{
    TaskThread other;
    const ApartmentScope scope;
    const std::shared_ptr<Apartment> apartment = Apartment::Current();
    std::vector<std::string> log;
    const ComPtr<Task> callback = MakeObject<Task>([&](ITask*) {
        log.push_back("call");
        return S_OK;
    });
    // Runs on the other thread while the test's thread waits in Do(). It first posts a message to
    // the waiting thread and then calls it back. The call must get through at once, or both
    // threads would wait for each other, but the message must stay queued although it was sent
    // first.
    const std::uint32_t cookie = other.RegisterTask([&](ITask* caller) {
        apartment->Post([&] { log.push_back("message"); });
        return caller->Do(nullptr);
    });
    EXPECT_EQ(InterfaceTable::Get<ITask>(cookie)->Do(callback.Get()), S_OK);
    log.push_back("answer");
    MessageLoop::DispatchPendingMessages();
    EXPECT_EQ(log, (std::vector<std::string>{"call", "answer", "message"}));
}

TEST(MessageLoop, ItsDescriptorSignalsAllKindsOfWork)
{
    TaskThread other;
    const ApartmentScope scope;
    const std::shared_ptr<Apartment> apartment = Apartment::Current();
    const int descriptor = MessageLoop::GetPendingWorkDescriptor();
    EXPECT_FALSE(IsReadable(descriptor, 0ms));

    SocketPair sockets;
    int received = 0;
    // Reads one byte per call. Two bytes are sent below, so the descriptor stays ready after the
    // first call and the callback has to run again.
    const DescriptorWatch watch(sockets.Descriptor(), [&] {
        sockets.Receive();
        ++received;
    });
    bool wasCalled = false;
    const std::uint32_t task = InterfaceTable::Register<ITask>(MakeObject<Task>([&](ITask*) {
                                                                   wasCalled = true;
                                                                   return S_OK;
                                                               }).Get());
    bool wasServed = false;

    sockets.Send();
    sockets.Send();
    while (received < 2)
        RunOtherEventLoopOnce(60s);
    // The descriptor must become quiet once all work is done, or a foreign event loop would wake
    // up again and again for nothing.
    EXPECT_FALSE(IsReadable(descriptor, 0ms));

    const Thread caller([&] { InterfaceTable::Get<ITask>(task)->Do(nullptr); });
    while (!wasCalled)
        RunOtherEventLoopOnce(60s);

    const Thread poster([&] { apartment->Post([&] { wasServed = true; }); });
    while (!wasServed)
        RunOtherEventLoopOnce(60s);
    EXPECT_FALSE(IsReadable(descriptor, 0ms));
}

TEST(MessageLoop, ANestedLoopServesLaterCallsAndMessages)
{
    const ApartmentScope scope;
    const std::shared_ptr<Apartment> apartment = Apartment::Current();
    bool hasMessageArrived = false;
    bool hasCallArrived = false;
    const std::uint32_t task = InterfaceTable::Register<ITask>(MakeObject<Task>([&](ITask*) {
                                                                   hasCallArrived = true;
                                                                   return S_OK;
                                                               }).Get());
    // This message does not return until a later message and a call have been served by the loop
    // inside it. The later message is already queued when the outer dispatch starts, so the outer
    // dispatch must not keep it to itself, or the test would hang.
    apartment->Post([&] {
        while (!hasMessageArrived || !hasCallArrived)
            RunOtherEventLoopOnce(60s);
    });
    apartment->Post([&] { hasMessageArrived = true; });
    const Thread caller([&] { EXPECT_EQ(InterfaceTable::Get<ITask>(task)->Do(nullptr), S_OK); });
    RunOtherEventLoopOnce(60s);
    EXPECT_TRUE(hasCallArrived);
}

TEST(DescriptorWatch, ItsCallbackMayRunAMessageLoopAndMayDestroyTheWatch)
{
    const ApartmentScope scope;
    SocketPair first;
    SocketPair second;
    int calls = 0;
    std::unique_ptr<DescriptorWatch> secondWatch;
    // The byte is read only after the inner loop, so the first socket stays ready all the time.
    // The inner loop must nevertheless not start this callback a second time, which `calls` proves
    // at the end.
    const DescriptorWatch firstWatch(first.Descriptor(), [&] {
        ++calls;
        while (secondWatch)
            RunOtherEventLoopOnce(60s);
        first.Receive();
    });
    // Destroys the watch, and with it this function object, while the callback is still running.
    secondWatch = std::make_unique<DescriptorWatch>(second.Descriptor(), [&] { secondWatch = nullptr; });
    first.Send();
    second.Send();
    RunOtherEventLoopOnce(60s);
    RunOtherEventLoopOnce(0ms);
    EXPECT_EQ(calls, 1);
}

TEST(MessageLoop, RunsAnotherEventLoopWhileTheThreadWaits)
{
    const ApartmentScope scope;
    int rounds = 0;
    // From here on, waiting functions call this function to wait for work and serve it, and
    // `rounds` counts the calls.
    MessageLoop::SetOtherEventLoop([&](std::chrono::milliseconds timeout) {
        ++rounds;
        RunOtherEventLoopOnce(timeout);
    });
    Event event(Event::Reset::Automatic);
    const Thread setter([&] { event.Set(); });
    EXPECT_TRUE(WaitForObjectPumpingMessages(event));

    bool wasServed = false;
    Apartment::Current()->Post([&] { wasServed = true; });
    // The rounds of the wait above depend on when the other thread sets the event, so counting
    // starts anew. Pumping once must call the other loop exactly once.
    rounds = 0;
    PumpMessagesExceptInput();
    EXPECT_TRUE(wasServed);
    EXPECT_EQ(rounds, 1);
}

TEST(MessageReceiver, FinishesClosingOnlyWhenNoMessageIsRunning)
{
    const ApartmentScope scope;
    auto receiver = std::make_unique<MessageReceiver>();
    std::vector<std::string> log;
    // The outermost message queues two more and serves them from inside itself. The first closes
    // the receiver, after which Post() returns false and the second, already queued, is dropped.
    // The closing callback has to wait until the outermost message has returned, because it
    // destroys the receiver whose messages are still running; hence "gone" comes last.
    receiver->Post([&] {
        receiver->Post([&] {
            receiver->Close([&] {
                log.push_back("gone");
                receiver = nullptr;
            });
            EXPECT_FALSE(receiver->Post([] {}));
            log.push_back("closed");
        });
        receiver->Post([&] { log.push_back("too late"); });
        MessageLoop::DispatchPendingMessages();
        log.push_back("outermost returns");
    });
    MessageLoop::DispatchPendingMessages();
    MessageLoop::DispatchPendingMessages();
    EXPECT_EQ(log, (std::vector<std::string>{"closed", "outermost returns", "gone"}));
}

} // namespace
