#include "comm/serial/PortWrapper.h"

#include "common/HartProtocol.h"
#include "platform/Apartment.h"
#include "platform/InterfaceTable.h"
#include "platform/Settings.h"

#include <algorithm>
#include <map>
#include <utility>

namespace {

constexpr std::int32_t c_exchangeFailed = 2; // The only error that clients know.
constexpr int c_mostBursts = 10;             // Skipped in one exchange.
constexpr std::uint32_t c_silence = 2000;    // ms on the line that nobody waits through once the clients have gone.

// What a device says of itself in its answer to command 0.
constexpr unsigned c_maker = 1;
constexpr unsigned c_deviceType = 2;
constexpr unsigned c_deviceId = 9;
constexpr unsigned c_identityLength = 12;

struct PortTable
{
    std::mutex mutex; // Guards the members below and each port's list of clients.
    std::map<std::uint16_t, std::shared_ptr<CPortWrapper>> ports;
    std::uint32_t nextClientId = 1;
};

PortTable& Table()
{
    static PortTable& table = *new PortTable; // Never destroyed: workers may outlive main.
    return table;
}

bool OpenDevice(CSerial& port, std::uint16_t number, const CPortWrapper::LineSettings& settings)
{
    return port.Open(Settings::SerialDevice(number), 0, 0, true) == 0 &&
           port.ConfigureFromString(settings.baudRate, settings.parity, settings.dataBits, settings.stopBits) == 0 &&
           port.ConfigureHandshaking(0) == 0 && port.SetTimeouts(0, 1000, 1000, 0, 1000) == 0;
}

} // namespace

std::shared_ptr<CPortWrapper> CPortWrapper::GetOrCreate(std::uint16_t number, std::uint32_t& clientId)
{
    const std::lock_guard lock(Table().mutex);
    std::shared_ptr<CPortWrapper>& port = Table().ports[number];
    if (!port) port = std::make_shared<CPortWrapper>(number);
    clientId = port->AddClient();
    return port;
}

std::uint32_t CPortWrapper::AddClient()
{
    m_clients.push_back({Table().nextClientId, 0});
    return Table().nextClientId++;
}

bool CPortWrapper::SetClientCookie(std::uint32_t clientId, std::uint32_t cookie)
{
    {
        const std::lock_guard lock(Table().mutex);
        const auto client = std::ranges::find(m_clients, clientId, &RegisteredClient::id);
        if (client == m_clients.end()) return false;
        std::swap(client->cookie, cookie);
    }
    InterfaceTable::Revoke(cookie); // The callback may own a client of its own.
    return true;
}

void CPortWrapper::RemoveClient(std::uint32_t clientId)
{
    std::uint32_t cookie = 0;
    bool isLast = false;
    {
        const std::lock_guard lock(Table().mutex);
        const auto client = std::ranges::find(m_clients, clientId, &RegisteredClient::id);
        if (client == m_clients.end()) return;
        cookie = client->cookie;
        m_clients.erase(client);
        isLast = m_clients.empty();
        if (isLast) Table().ports.erase(m_number); // Who wants the port now finds it taken until it is closed.
    }
    InterfaceTable::Revoke(cookie);
    if (isLast) Stop();
}

void CPortWrapper::Stop()
{
    {
        const std::lock_guard lock(m_mutex);
        m_isStopping = true;
        m_port->LimitSilence(c_silence);
    }
    m_changed.notify_one();
    AfterServedCalls([self = shared_from_this()] { WaitForObjectPumpingMessages(self->m_worker.Ended()); });
}

bool CPortWrapper::Open(const LineSettings& settings)
{
    const std::lock_guard lock(m_mutex);
    if (m_worker.IsRunning()) return settings == m_settings && EnsureDevice();
    if (!OpenDevice(*m_port, m_number, settings)) return false;

    m_settings = settings;
    m_worker = Thread([self = shared_from_this()] { self->ThreadProc(); });
    return true;
}

bool CPortWrapper::IsOpen()
{
    const std::lock_guard lock(m_mutex);
    return m_worker.IsRunning() && EnsureDevice();
}

// Under the lock. If the device has gone, opens the one that came back. A request that the old one still has fails.
bool CPortWrapper::EnsureDevice()
{
    if (m_port->IsConnected()) return true;
    m_port = std::make_shared<CSerial>();
    if (OpenDevice(*m_port, m_number, m_settings)) return true;
    m_port->Close();
    return false;
}

bool CPortWrapper::Enqueue(std::uint32_t clientId, const VARIANT& frame, bool preSequence)
{
    if (frame.vt != (VT_ARRAY | VT_UI1)) return false;
    {
        const std::lock_guard lock(m_mutex);
        m_requests.push_back({clientId, Variant(frame), preSequence});
    }
    m_changed.notify_one();
    return true;
}

void CPortWrapper::ThreadProc()
{
    const ApartmentScope apartment; // The clients are called from here.
    WorkerLoop();
    const std::lock_guard lock(m_mutex);
    m_port->Close();
}

void CPortWrapper::WorkerLoop()
{
    while (const std::optional<DeferredMsg> request = PopRequest())
        Serve(*request);
}

// Waits for a request. None if the last client has gone and all requests are through.
std::optional<CPortWrapper::DeferredMsg> CPortWrapper::PopRequest()
{
    std::unique_lock lock(m_mutex);
    m_changed.wait(lock, [&] { return !m_requests.empty() || m_isStopping; });
    if (m_requests.empty()) return std::nullopt;
    DeferredMsg request = std::move(m_requests.front());
    m_requests.pop_front();
    return request;
}

// For one request; null if its device has gone.
std::shared_ptr<CSerial> CPortWrapper::GetPort()
{
    const std::lock_guard lock(m_mutex);
    if (!EnsureDevice()) return nullptr;
    if (m_isStopping) m_port->LimitSilence(c_silence);
    return m_port;
}

void CPortWrapper::Serve(const DeferredMsg& request)
{
    CHartMessage message;
    message.LoadFromSafeArray(request.frame); // Its checksum is the client's business.
    const std::shared_ptr<CSerial> port = message.IsEmpty() ? nullptr : GetPort();
    if (port) port->Purge();
    if (port && (!request.preSequence || SendPreSequence(*port, message)) && Exchange(*port, message))
        DeliverResponse(request.clientId, message);
    else
        NotifyError(request.clientId, c_exchangeFailed);
}

// Before a client's own command 0: the same question from here, and a command 247 to the long address in its answer.
bool CPortWrapper::SendPreSequence(CSerial& port, const CHartMessage& request)
{
    if (request.GetCommand() != HartCommand::ReadIdentity) return true;

    CHartMessage identity = request;
    identity.ClearData();
    identity.Build();
    if (!Exchange(port, identity) || identity.GetStatus().responseCode != HartResponse::Success) return false;
    if (identity.GetDataLength() < c_identityLength) return false;

    CHartMessage message;
    message.SetLongAddress(identity.GetDataByte(c_maker), identity.GetDataByte(c_deviceType),
                           identity.GetDataByte(c_deviceId), identity.GetDataByte(c_deviceId + 1),
                           identity.GetDataByte(c_deviceId + 2));
    message.SetCommand(HartCommand::WriteMuxMode);
    message.AppendDataByte(1);
    message.Build();
    return Exchange(port, message) &&
           (message.GetStatus().responseCode == HartResponse::Success || message.GetDataByte(0) == 1);
}

// Sends the message and turns it into its answer.
bool CPortWrapper::Exchange(CSerial& port, CHartMessage& message)
{
    if (WriteRequest(port, message) && ReadResponse(port, message)) return true;
    const std::lock_guard lock(m_mutex);
    if (m_isStopping) m_requests.clear(); // Nobody is there who would wait for a broken line.
    return false;
}

bool CPortWrapper::WriteRequest(CSerial& port, const CHartMessage& request) { return request.WriteTo(port) == 0; }

// Bursts come between a request and its answer, too.
bool CPortWrapper::ReadResponse(CSerial& port, CHartMessage& response)
{
    for (int bursts = 0; bursts < c_mostBursts; ++bursts) {
        if (response.ReadFrom(port) != 0) return false;
        if (response.GetFrameType() != CHartMessage::Burst) return true;
    }
    return false;
}

ComPtr<ISerialCommsCallback> CPortWrapper::GetClientCallback(std::uint32_t clientId)
{
    std::uint32_t cookie = 0;
    {
        const std::lock_guard lock(Table().mutex);
        const auto client = std::ranges::find(m_clients, clientId, &RegisteredClient::id);
        if (client != m_clients.end()) cookie = client->cookie;
    }
    return InterfaceTable::Get<ISerialCommsCallback>(cookie);
}

void CPortWrapper::DeliverResponse(std::uint32_t clientId, const CHartMessage& response)
{
    if (const auto callback = GetClientCallback(clientId)) callback->OnResponse(response.ToVariant());
}

void CPortWrapper::NotifyError(std::uint32_t clientId, std::int32_t code)
{
    if (const auto callback = GetClientCallback(clientId)) callback->OnError(code);
}
