#include "comm/serial/PortWrapper.h"

#include "platform/Apartment.h"
#include "platform/InterfaceTable.h"
#include "platform/Settings.h"

#include <algorithm>
#include <map>
#include <utility>

namespace {

constexpr std::int32_t c_exchangeFailed = 2; // The only error that clients know.
constexpr int c_mostBursts = 10;             // Skipped in one exchange.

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
    const std::lock_guard lock(Table().mutex);
    const auto client = std::ranges::find(m_clients, clientId, &RegisteredClient::id);
    if (client == m_clients.end()) return false;
    InterfaceTable::Revoke(std::exchange(client->cookie, cookie));
    return true;
}

void CPortWrapper::RemoveClient(std::uint32_t clientId)
{
    {
        const std::lock_guard lock(Table().mutex);
        const auto client = std::ranges::find(m_clients, clientId, &RegisteredClient::id);
        if (client == m_clients.end()) return;
        InterfaceTable::Revoke(client->cookie);
        m_clients.erase(client);
        if (!m_clients.empty()) return;
        Table().ports.erase(m_number); // Who wants the port from now on finds it taken until it is closed.
    }
    Stop();
}

void CPortWrapper::Stop()
{
    {
        const std::lock_guard lock(m_mutex);
        m_isStopping = true;
    }
    m_changed.notify_one();
    AfterServedCalls([self = shared_from_this()] { WaitForObjectPumpingMessages(self->m_worker.Ended()); });
}

bool CPortWrapper::Open(const LineSettings& settings)
{
    const std::lock_guard lock(m_mutex);
    if (m_worker.IsRunning()) return settings == m_settings;

    const bool isReady =
        m_port.Open(Settings::SerialDevice(m_number), 0, 0, true) == 0 &&
        m_port.ConfigureFromString(settings.baudRate, settings.parity, settings.dataBits, settings.stopBits) == 0 &&
        m_port.ConfigureHandshaking(0) == 0 && m_port.SetTimeouts(0, 1000, 1000, 0, 1000) == 0;
    if (!isReady) return false;

    m_settings = settings;
    m_worker = Thread([self = shared_from_this()] { self->ThreadProc(); });
    return true;
}

bool CPortWrapper::IsOpen()
{
    const std::lock_guard lock(m_mutex);
    return m_worker.IsRunning();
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
    m_port.Close();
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

void CPortWrapper::Serve(const DeferredMsg& request)
{
    CHartMessage message;
    message.LoadFromSafeArray(request.frame); // Its checksum is the client's business.
    m_port.Purge();
    const bool isAnswered =
        !message.IsEmpty() && (!request.preSequence || SendPreSequence(message)) && Exchange(message);
    if (isAnswered)
        DeliverResponse(request.clientId, message);
    else
        NotifyError(request.clientId, c_exchangeFailed);
}

// Before a client's own command 0: the same question from here, and a command 247 to the long address in its answer.
bool CPortWrapper::SendPreSequence(const CHartMessage& request)
{
    if (request.GetCommand() != 0) return true;

    CHartMessage identity = request;
    identity.ClearData();
    identity.Build();
    if (!Exchange(identity) || identity.GetStatus().responseCode != 0) return false;
    if (identity.GetDataLength() < c_identityLength) return false;

    CHartMessage message;
    message.SetLongAddress(identity.GetDataByte(c_maker), identity.GetDataByte(c_deviceType),
                           identity.GetDataByte(c_deviceId), identity.GetDataByte(c_deviceId + 1),
                           identity.GetDataByte(c_deviceId + 2));
    message.SetCommand(247);
    message.AppendDataByte(1);
    message.Build();
    return Exchange(message) && (message.GetStatus().responseCode == 0 || message.GetDataByte(0) == 1);
}

// Sends the message and turns it into its answer.
bool CPortWrapper::Exchange(CHartMessage& message) { return WriteRequest(message) && ReadResponse(message); }

bool CPortWrapper::WriteRequest(const CHartMessage& request) { return request.WriteTo(m_port) == 0; }

// Bursts come between a request and its answer, too.
bool CPortWrapper::ReadResponse(CHartMessage& response)
{
    for (int bursts = 0; bursts < c_mostBursts; ++bursts) {
        if (response.ReadFrom(m_port) != 0) return false;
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
