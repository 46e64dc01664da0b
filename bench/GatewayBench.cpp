// What the multiplexer DTM costs a child that talks through it. Times are given in R, a bare round trip between two
// threads of the same run.
#include "bench/Gateway.h"
#include "bench/Turns.h"
#include "platform/Thread.h"

#include <benchmark/benchmark.h>

#include <algorithm>
#include <cstdio>
#include <fstream>
#include <stdexcept>
#include <thread>

#include <pthread.h>
#include <unistd.h>

namespace {

using Seconds = std::vector<double>;

template <typename Work>
double Time(Work work)
{
    const auto start = std::chrono::steady_clock::now();
    work();
    return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
}

double Share(Seconds times, double share)
{
    std::ranges::sort(times);
    return times.at(static_cast<std::size_t>(share * static_cast<double>(times.size() - 1)));
}

// R, between two cores like those of a request: left alone, the two threads may or may not share one, and R is then a
// fifth of that.
class RoundTrips
{
public:
    RoundTrips() { RunOn(0); }
    ~RoundTrips()
    {
        m_isOver = true;
        m_turns.PassTo(1);
    }

    void Add()
    {
        m_times.push_back(Time([this] {
            m_turns.PassTo(1);
            m_turns.Await(0);
        }));
    }
    double Median() const { return Share(m_times, 0.5); }

private:
    // One core has the other thread alone.
    static void RunOn(int thread)
    {
        const int last = static_cast<int>(std::thread::hardware_concurrency()) - 1;
        cpu_set_t cores;
        CPU_ZERO(&cores);
        if (thread == 1) CPU_SET(static_cast<unsigned>(last), &cores);
        for (int core = 0; thread == 0 && core < last; ++core)
            CPU_SET(static_cast<unsigned>(core), &cores);
        pthread_setaffinity_np(pthread_self(), sizeof cores, &cores);
    }

    Turns m_turns;
    std::atomic<bool> m_isOver = false;
    Seconds m_times;
    const Thread m_other{[this] {
        RunOn(1);
        while (!m_isOver) {
            m_turns.Await(1);
            m_turns.PassTo(0);
        }
    }};
};

constexpr std::uint8_t c_readPrimaryVariable = 3;

double TimeRequest(ChildDtm& child)
{
    Event answered(Event::Reset::Manual);
    child.Listen([&](const PeerCall&) { answered.Set(); });
    const double time = Time([&] {
        child.Exchange(u"t", c_readPrimaryVariable);
        WaitForObjectPumpingMessages(answered);
    });
    child.Listen(nullptr);
    return time;
}

// One request at a time, less what the same child takes directly below the parent.
void AddedLatency(benchmark::State& state)
{
    Gateway gateway(static_cast<int>(state.range(0)));
    const ComPtr<ChildDtm> direct = gateway.ChildOfTheParent();
    RoundTrips roundTrips;
    Seconds without, with;
    for (auto _ : state) {
        roundTrips.Add();
        without.push_back(TimeRequest(*direct));
        with.push_back(TimeRequest(*gateway.Children()[with.size() % gateway.Children().size()]));
        gateway.ForgetCalls();
    }
    const double roundTrip = roundTrips.Median();
    state.counters["R_us"] = roundTrip * 1e6;
    state.counters["median_R"] = (Share(with, 0.5) - Share(without, 0.5)) / roundTrip;
    state.counters["p99_R"] = (Share(with, 0.99) - Share(without, 0.5)) / roundTrip;
}
BENCHMARK(AddedLatency)->ArgName("loops")->Arg(32)->Arg(256)->Iterations(3000)->UseRealTime();

// Every child has one request under way.
void Throughput(benchmark::State& state)
{
    Gateway gateway(static_cast<int>(state.range(0)));
    const auto& children = gateway.Children();
    RoundTrips roundTrips;
    for (int i = 0; i < 1000; ++i) {
        TimeRequest(*children.front());
        roundTrips.Add();
        gateway.ForgetCalls();
    }
    Event allAnswered(Event::Reset::Manual);
    std::size_t wanted = 0;
    std::size_t answered = 0;
    for (const ComPtr<ChildDtm>& child : children)
        child->Listen([&, target = child.Get()](const PeerCall&) {
            if (++answered == wanted) allAnswered.Set();
            if (answered + children.size() <= wanted) target->Exchange(u"t", c_readPrimaryVariable);
            if (answered % 1000 == 0) gateway.ForgetCalls();
        });
    double total = 0;
    constexpr std::size_t c_transactions = 2000;
    for (auto _ : state) {
        wanted = c_transactions;
        answered = 0;
        allAnswered.Clear();
        total += Time([&] {
            for (const ComPtr<ChildDtm>& child : children)
                child->Exchange(u"t", c_readPrimaryVariable);
            WaitForObjectPumpingMessages(allAnswered);
        });
    }
    for (const ComPtr<ChildDtm>& child : children)
        child->Listen(nullptr);
    const double roundTrip = roundTrips.Median();
    state.counters["R_us"] = roundTrip * 1e6;
    const double transaction = total / static_cast<double>(state.iterations() * c_transactions);
    state.counters["transaction_us"] = transaction * 1e6;
    state.counters["transaction_R"] = transaction / roundTrip;

    std::size_t size = 0, resident = 0;
    std::ifstream("/proc/self/statm") >> size >> resident;
    state.counters["resident_MB"] = static_cast<double>(resident) * static_cast<double>(sysconf(_SC_PAGESIZE)) / 1e6;
}
BENCHMARK(Throughput)->ArgName("loops")->Arg(32)->Arg(256)->Iterations(20)->UseRealTime();

// A fresh process each time, from the loading of the library to the state Configured. It tells the time itself.
void StartUp(benchmark::State& state)
{
    for (auto _ : state) {
        double milliseconds = 0;
        FILE* const program = popen(START_PROGRAM, "r");
        if (!program || std::fscanf(program, "%lf", &milliseconds) != 1) throw std::runtime_error("No start");
        pclose(program);
        state.SetIterationTime(milliseconds / 1000);
    }
}
BENCHMARK(StartUp)->UseManualTime()->Unit(benchmark::kMillisecond)->Iterations(20);

} // namespace
