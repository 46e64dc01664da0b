// Scans a simulated multiplexer for instruments. The fuzzer's input determines which responses are wrong. The scan must
// end without a crash.
#include "common/Encryptography.h"
#include "core/DeviceTypeInterface.h"
#include "core/MuxKX20Communication.h"
#include "framework/communication/CommunicationProvider.h"
#include "framework/communication/HartAccessSynchron.h"
#include "framework/frame/IFdtInterfaceAccess.h"
#include "peers/communication/ParentChannel.h"
#include "platform/Apartment.h"
#include "platform/Clock.h"
#include "platform/InterfaceTable.h"
#include "platform/Thread.h"
#include "tests/framework/StandIns.h"

#include <algorithm>
#include <atomic>
#include <cstdlib>
#include <fstream>

namespace {
// A multiplexer that returns wrong responses. For each command, a byte of the fuzzer's input selects the response:
//
//     0, or the end of the input  the correct response
//     1                           no response
//     2                           no data, and the next byte as the response code
//     n > 2                       the next n - 3 bytes as the data
class FaultyMultiplexer
{
public:
    // The two instruments differ in their loop and in the last byte of their id, so a scan with
    // correct responses meets two distinct devices.
    FaultyMultiplexer()
    {
        for (const std::uint8_t loop : {std::uint8_t{4}, std::uint8_t{9}})
            m_multiplexer.AddInstrument(
                {.loop = loop, .identity = {.manufacturer = 0xDE, .type = 0x11, .id = {1, 2, loop}}});
    }

    // Keeps a view and not a copy, so the input must stay alive until the scan has ended.
    void SetInput(std::span<const std::uint8_t> input) { m_input = input; }
    bool HasReceivedCommands() const { return m_hasReceivedCommands; }

    // Answers one command and consumes the input bytes that select the response. For the input 2,
    // 5, 6, 1, 2, 3, the first command gets response code 5 without data, the second gets the 6 -
    // 3 = 3 bytes 1, 2, 3 as data, and later commands get the correct response.
    std::optional<Multiplexer::Response> Exchange(const Multiplexer::Address& address, std::uint8_t command,
                                                  std::span<const std::uint8_t> data)
    {
        m_hasReceivedCommands = true;
        // The simulated multiplexer handles the command before a response is selected, so it has
        // processed the command even if its answer is then replaced or dropped.
        std::optional<Multiplexer::Response> response = m_multiplexer.Exchange(address, command, data);
        m_multiplexer.TakeExchanges();
        const std::uint8_t kind = TakeByte();
        if (kind == 1) return {};
        if (kind == 2) return Multiplexer::Response{TakeByte(), 0, {}};
        // A kind of 3 takes 3 - 3 = 0 bytes: an empty response with code 0, where kind 2 would
        // choose the code from the input. The largest kind, 255, asks for 252 bytes.
        if (kind > 2) response = Multiplexer::Response{0, 0, TakeBytes(kind - 3u)};
        return response;
    }

private:
    // Gives 0 once the input is used up, which selects the correct response for the rest of the
    // scan.
    std::uint8_t TakeByte() { return m_input.empty() ? std::uint8_t{0} : TakeBytes(1).front(); }
    Bytes TakeBytes(std::size_t count)
    {
        // The input may end in the middle of a response. The count is limited first, because
        // subspan() must not go past the end.
        count = std::min(count, m_input.size());
        const Bytes taken(m_input.begin(), m_input.begin() + static_cast<std::ptrdiff_t>(count));
        m_input = m_input.subspan(count);
        return taken;
    }

    Multiplexer m_multiplexer;
    std::span<const std::uint8_t> m_input;
    bool m_hasReceivedCommands = false;
};

// Stores the state of the DTM, which the communication provider reads and changes.
class Status final : public StatusStandIn
{
    void SetState(DTMState state, bool, const Text&) override { m_state = state; }
    void ChangeState(DTMState state) override { m_state = state; }
    DTMState GetState() const override { return m_state; }

    // Atomic because the provider gets this object on the constructing thread and is then used by
    // the worker thread of Scan().
    std::atomic<DTMState> m_state = DTMState::CommunicationSet;
};

// Gives the DTM's code access to the parent channel and to no other frame interface. The channel
// is registered in the interface table and fetched by cookie for each request, so the worker
// thread can obtain a pointer for its own apartment.
class ParentAccess final : public IFdtInterfaceAccess
{
public:
    explicit ParentAccess(IFdtCommunication* channel) : m_cookie(InterfaceTable::Register(channel)) {}
    ~ParentAccess() { InterfaceTable::Revoke(m_cookie); }

private:
    ComPtr<IFdtCommunication> GetCommunication() const override
    {
        return InterfaceTable::Get<IFdtCommunication>(m_cookie);
    }
    ComPtr<IFdtContainer> GetContainer() const override { return {}; }
    ComPtr<IDtmEvents> GetDtmEvents() const override { return {}; }
    ComPtr<IDtmEvents2> GetDtmEvents2() const override { return {}; }
    ComPtr<IScanIdentificationEvents> GetScanIdentEvents() const override { return {}; }
    ComPtr<IDtmAuditTrailEvents> GetAuditTrailEvents() const override { return {}; }

    // Identifies the table entry from construction until the destructor revokes it.
    const std::uint32_t m_cookie;
};

// Runs the multiplexer DTM's scan for instruments, without the rest of the DTM. Call Scan() on the thread that created
// this object.
class Scanner
{
public:
    Scanner()
    {
        std::string list =
            "<AllowedDevices><Device manufacturerId='64' deviceTypeId='239' deviceType='KX20'/></AllowedDevices>";
        Encryptography scrambler;
        scrambler.SetKey(c_defaultScrambleKey);
        // Scrambles the list in place with the same key that m_mux.Initialize() receives below.
        // The two keys must match for the list to be readable.
        scrambler.Crypt({reinterpret_cast<std::uint8_t*>(list.data()), list.size()});
        // The temporary stream is destroyed at the end of this statement, so the file is written
        // and closed before its name is passed on.
        std::ofstream("allowed") << list;

        // The order matters: the provider is initialized before the access object gets it, and the
        // access object is connected before the multiplexer code gets it.
        m_provider.Initialize(m_status, m_parent);
        m_access.SetCommProvider(m_provider);
        m_mux.Initialize({.status = m_status,
                          .notification = m_notification,
                          .interfaceAccess = m_parent,
                          .multiplexer = m_access,
                          .getPollingAddress = [] { return std::uint8_t{0}; },
                          .muxType = *m_muxType},
                         {}, "allowed", c_defaultScrambleKey);
    }

    void Scan(std::span<const std::uint8_t> responses)
    {
        m_faultyMultiplexer.SetInput(responses);
        // The scan runs on a worker thread while this thread pumps messages, so calls to the
        // channel, which was created here, can be delivered. A plain wait would leave such calls
        // unanswered.
        const Thread worker([this] {
            const ApartmentScope apartment;
            m_mux.UpdateInstrumentList([] { return false; }, -1, nullptr, true);
            m_mux.ReportNonExsitedChannels();
            m_mux.ClearDeviceMap();
            m_provider.Shutdown();
        });
        WaitForObjectPumpingMessages(worker.GetEndedEvent());
        // The worker has ended by now, so none of its calls can still be using the channel.
        m_channel->ReleaseDtmReferences();
        // Without this check, a broken setup would let every input pass without testing anything.
        if (!m_faultyMultiplexer.HasReceivedCommands()) std::abort(); // The scan did not run.
    }

private:
    // Declared first, so the apartment is entered before the members below are created and left
    // after they are destroyed.
    const ApartmentScope m_apartment;
    const TestClock m_clock;
    FaultyMultiplexer m_faultyMultiplexer;
    Status m_status;
    NotificationStandIn m_notification;
    const ComPtr<ParentChannel> m_channel = MakeObject<ParentChannel>(
        std::make_shared<CallLog>(), [this](auto&&... request) { return m_faultyMultiplexer.Exchange(request...); });
    ParentAccess m_parent{m_channel.Get()};
    const std::unique_ptr<CDeviceTypeInterface> m_muxType = CreateDeviceTypeInterface(u"Zorvik KX20 Multiplexer");
    CCommunicationProvider m_provider;
    CHartAccessSynchron m_access;
    CMuxKX20Communication m_mux;
};
} // namespace

extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* bytes, std::size_t size)
{
    // A new Scanner for each input keeps one run's state from affecting the next, so a failing
    // input can be repeated alone.
    Scanner().Scan({bytes, size});
    return 0;
}
