/*
 * Tests a queue whose worker thread passes items to a handler one by one. The fixture records
 * which items were handled and which were destroyed, and two events hold the worker inside item
 * 'A' so that a test can arrange the queue behind it. The tests cover refusal, order, failing
 * handlers, stopping, restarting and pausing.
 */
#include "framework/base/WorkerQueue.h"

#include <gtest/gtest.h>

#include <chrono>
#include <memory>
#include <string>

using namespace std::chrono_literals;

namespace {

// Writes its letter to the log when it is destroyed, which makes visible when the queue lets go of
// an item.
struct Item
{
    Item(char letter, std::string& log) : name(letter), deleted(log) {}
    ~Item() { deleted += name; }
    char name;
    std::string& deleted;
};

using Queue = Threading::CWorkerQueue<std::unique_ptr<Item>>;

struct WorkerQueue : testing::Test
{
    bool Push(char name) { return queue.PushBack(std::make_unique<Item>(name, deleted)); }

    // Starts the worker. Item '!' fails, and item 'A' blocks the worker until canFinishA is set.
    void Start()
    {
        queue.Start([this](std::unique_ptr<Item>& item) {
            if (item->name == '!') throw std::runtime_error("handler");
            if (item->name == 'A') {
                isHandlingA.Set();
                canFinishA.Wait();
            }
            handled += item->name;
        });
    }

    // The queue is declared last and so destroyed first, while the strings and events that its
    // handler uses still exist.
    std::string handled, deleted;
    Event isHandlingA{Event::Reset::Automatic}, canFinishA{Event::Reset::Manual};
    Queue queue;
};

} // namespace

TEST_F(WorkerQueue, HandlesAllItemsBeforeItStops)
{
    auto early = std::make_unique<Item>('x', deleted);
    // A queue that has not been started refuses items. The item lives until the end of the test,
    // so its 'x' does not appear in the comparison of deleted items.
    EXPECT_FALSE(queue.PushBack(std::move(early)));
    EXPECT_TRUE(early) << "a refused item stays with the caller";

    Start();
    Push('A');
    isHandlingA.Wait();
    Push('!');
    Push('B');
    Push('C');
    // The worker is still busy with A, so D overtakes the three waiting items. The order is A, D,
    // !, B, C, and '!' is destroyed but not handled because the handler throws.
    EXPECT_TRUE(queue.PushFront(std::make_unique<Item>('D', deleted)));

    // Three threads stop the queue at once, one of them while pumping messages. Every call has to
    // return after the remaining items are done.
    Thread other([&] { queue.Stop(false); });
    Thread pumping([&] {
        ApartmentScope apartment;
        queue.Stop(true);
    });
    canFinishA.Set();
    queue.Stop(false);
    EXPECT_EQ(handled, "ADBC");
    EXPECT_EQ(deleted, "AD!BC");
    EXPECT_FALSE(Push('E'));
    other.Join();
    pumping.Join();

    Start();
    EXPECT_TRUE(Push('F'));
    queue.Stop(false);
    EXPECT_EQ(handled, "ADBCF");
}

TEST_F(WorkerQueue, PausesBetweenItems)
{
    const auto waitUntilPaused = [&] {
        while (!queue.IsPaused())
            std::this_thread::yield();
    };
    Start();
    Push('A');
    isHandlingA.Wait();
    Push('B');
    Push('C');
    // Requested while A is being handled, so the worker finishes A first and pauses before B.
    queue.Pause();
    canFinishA.Set();
    waitUntilPaused();
    Push('D'); // The queue still contains B and C, so adding an item must not resume the worker.
    EXPECT_EQ(queue.RemoveIf([](const auto& item) { return item->name == 'C'; }), 1u);
    // B and D are left after C has been removed.
    EXPECT_EQ(queue.GetCount(), 2u);
    EXPECT_TRUE(queue.IsPaused());
    EXPECT_EQ(queue.RemoveIf([](const auto&) { return true; }), 2u);

    Push('E'); // RemoveIf() has emptied the queue, so adding an item must resume the worker.
    while (queue.GetCount())
        std::this_thread::yield();
    // The count may drop to zero while E is still being handled. Stop() must wait for E and must
    // also return although a pause was requested.
    queue.Pause();
    queue.Stop(false);
    EXPECT_EQ(handled, "AE");
}
