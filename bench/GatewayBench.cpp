// Measures how much time the multiplexer DTM adds to the requests of child DTMs.
#include "bench/Gateway.h"
#include "bench/Turns.h"
#include "platform/Thread.h"
#include "platform/Xml.h"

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

double Quantile(Seconds times, double share)
{
    std::ranges::sort(times);
    return times.at(static_cast<std::size_t>(share * static_cast<double>(times.size() - 1)));
}

// Measures R, the duration of a round trip between two threads. Benchmark counters whose names end in "_R" are
// durations in units of R.
class RoundTrips
{
public:
    RoundTrips() { RunOn(0); }
    ~RoundTrips()
    {
        m_isOver = true;
        m_turns.PassTurnTo(1);
    }

    void Add()
    {
        m_times.push_back(Time([this] {
            m_turns.PassTurnTo(1);
            m_turns.WaitForTurn(0);
        }));
    }
    double Median() const { return Quantile(m_times, 0.5); }

private:
    // Keeps the two threads on different cores, like the threads that handle a real request. If the two threads shared
    // a core, the measured round trip could be about five times too short.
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
            m_turns.WaitForTurn(1);
            m_turns.PassTurnTo(0);
        }
    }};
};

// Returns how long the child waits for its instrument's response.
double TimeRequest(ChildDtm& child)
{
    Event hasResponded(Event::Reset::Manual);
    Text response;
    child.SetCallListener([&](const PeerCall& call) {
        response = call.arguments.back();
        hasResponded.Set();
    });
    const double time = Time([&] {
        child.SendCommand(u"t", c_readPrimaryVariable);
        WaitForObjectPumpingMessages(hasResponded);
    });
    child.SetCallListener(nullptr);
    const XmlDocument document = LoadXml(response).document;
    const XmlNode responseCode = document.SelectOne(u"//CommandResponse/@value");
    if (!responseCode || responseCode.InnerText() != u"0") throw std::runtime_error("The instrument did not respond");
    return time;
}

// Measures how much longer a request takes through the multiplexer DTM than directly through the parent.
void AddedLatency(benchmark::State& state)
{
    Gateway gateway(static_cast<int>(state.range(0)));
    const ComPtr<ChildDtm> direct = gateway.CreateDirectChild();
    RoundTrips roundTrips;
    Seconds without, with;
    for (auto _ : state) {
        roundTrips.Add();
        without.push_back(TimeRequest(*direct));
        with.push_back(TimeRequest(*gateway.Children()[with.size() % gateway.Children().size()]));
        gateway.ClearLogs();
    }
    const double roundTrip = roundTrips.Median();
    state.counters["R_us"] = roundTrip * 1e6;
    state.counters["median_R"] = (Quantile(with, 0.5) - Quantile(without, 0.5)) / roundTrip;
    state.counters["p99_R"] = (Quantile(with, 0.99) - Quantile(without, 0.5)) / roundTrip;
}
BENCHMARK(AddedLatency)->ArgName("loops")->Arg(32)->Arg(256)->Iterations(3000)->UseRealTime();

// Measures the time per request while each child always has one pending request.
void Throughput(benchmark::State& state)
{
    Gateway gateway(static_cast<int>(state.range(0)));
    const auto& children = gateway.Children();
    RoundTrips roundTrips;
    for (int i = 0; i < 1000; ++i) {
        TimeRequest(*children.front());
        roundTrips.Add();
        gateway.ClearLogs();
    }
    Event allResponded(Event::Reset::Manual);
    std::size_t requestCount = 0;
    std::size_t responseCount = 0;
    for (const ComPtr<ChildDtm>& child : children)
        child->SetCallListener([&, target = child.Get()](const PeerCall&) {
            if (++responseCount == requestCount) allResponded.Set();
            if (responseCount + children.size() <= requestCount) target->SendCommand(u"t", c_readPrimaryVariable);
            if (responseCount % 1000 == 0) gateway.ClearLogs();
        });
    double total = 0;
    constexpr std::size_t c_transactions = 2000;
    for (auto _ : state) {
        requestCount = c_transactions;
        responseCount = 0;
        allResponded.Clear();
        total += Time([&] {
            for (const ComPtr<ChildDtm>& child : children)
                child->SendCommand(u"t", c_readPrimaryVariable);
            WaitForObjectPumpingMessages(allResponded);
        });
    }
    for (const ComPtr<ChildDtm>& child : children)
        child->SetCallListener(nullptr);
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

// Measures how long a DTM takes to load and to reach the Configured stage, each time in a new process.
void StartUp(benchmark::State& state)
{
    for (auto _ : state) {
        double milliseconds = 0;
        FILE* const program = popen(START_PROGRAM, "r");
        if (!program || std::fscanf(program, "%lf", &milliseconds) != 1)
            throw std::runtime_error("The DTM did not start");
        pclose(program);
        state.SetIterationTime(milliseconds / 1000);
    }
}
BENCHMARK(StartUp)->UseManualTime()->Unit(benchmark::kMillisecond)->Iterations(20);

} // namespace
