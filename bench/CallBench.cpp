// Measures a call to an object on another thread. For comparison, also measures the shortest possible round trip
// between two threads.
#include "bench/Turns.h"
#include "tests/platform/Task.h"

#include <benchmark/benchmark.h>

namespace {

void BareRoundTrip(benchmark::State& state)
{
    Turns turns;
    std::atomic<bool> isOver = false;
    const Thread other([&] {
        while (!isOver) {
            turns.WaitForTurn(1);
            turns.PassTurnTo(0);
        }
    });
    for (auto _ : state) {
        turns.PassTurnTo(1);
        turns.WaitForTurn(0);
    }
    isOver = true;
    turns.PassTurnTo(1);
}
BENCHMARK(BareRoundTrip)->UseRealTime();

// If the argument "descriptor" is 1, the called thread also signals a file descriptor for each call, as a thread with
// Qt's event loop does.
void CallThroughAProxy(benchmark::State& state)
{
    TaskThread other;
    const ApartmentScope scope;
    if (state.range(0)) other.Run([] { MessageLoop::GetPendingWorkDescriptor(); });
    const auto task = InterfaceTable::Get<ITask>(other.Register([](ITask*) { return S_OK; }));
    for (auto _ : state)
        task->Do(nullptr);
}
BENCHMARK(CallThroughAProxy)->ArgName("descriptor")->Arg(0)->Arg(1)->UseRealTime();

// Measures how long it takes to start many threads and to call an object on each of them. A process may have hundreds
// of such threads, because each connection of a DTM has its own.
void ApartmentsThatAnswerOneCall(benchmark::State& state)
{
    for (auto _ : state) {
        std::vector<std::unique_ptr<TaskThread>> threads(static_cast<std::size_t>(state.range(0)));
        for (auto& thread : threads)
            thread = std::make_unique<TaskThread>();
        for (auto& thread : threads)
            InterfaceTable::Get<ITask>(thread->Register([](ITask*) { return S_OK; }))->Do(nullptr);
    }
}
BENCHMARK(ApartmentsThatAnswerOneCall)->Arg(600)->UseRealTime()->Unit(benchmark::kMillisecond);

} // namespace
