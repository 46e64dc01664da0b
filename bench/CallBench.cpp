// Measures calls to objects on other threads.
#include "bench/Turns.h"
#include "tests/platform/Task.h"

#include <benchmark/benchmark.h>

namespace {

// For comparison, measures the shortest possible round trip between two threads.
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

// If the benchmark argument "descriptor" is 1, each call also signals a file descriptor, as it does on threads that run
// Qt's event loop.
void CallThroughAProxy(benchmark::State& state)
{
    TaskThread other;
    const ApartmentScope scope;
    if (state.range(0)) other.Run([] { MessageLoop::GetPendingWorkDescriptor(); });
    const auto task = InterfaceTable::Get<ITask>(other.RegisterTask([](ITask*) { return S_OK; }));
    for (auto _ : state)
        task->Do(nullptr);
}
BENCHMARK(CallThroughAProxy)->ArgName("descriptor")->Arg(0)->Arg(1)->UseRealTime();

// Starts many threads and calls an object on each thread. Processes may have hundreds of threads, one for each DTM
// connection.
void ApartmentsThatAnswerOneCall(benchmark::State& state)
{
    for (auto _ : state) {
        std::vector<std::unique_ptr<TaskThread>> threads(static_cast<std::size_t>(state.range(0)));
        for (auto& thread : threads)
            thread = std::make_unique<TaskThread>();
        for (auto& thread : threads)
            InterfaceTable::Get<ITask>(thread->RegisterTask([](ITask*) { return S_OK; }))->Do(nullptr);
    }
}
BENCHMARK(ApartmentsThatAnswerOneCall)->Arg(600)->UseRealTime()->Unit(benchmark::kMillisecond);

} // namespace
