#include "comm/serial/PortWrapper.h"

#include "common/HartProtocol.h"
#include "platform/Apartment.h"
#include "platform/InterfaceTable.h"
#include "platform/Settings.h"

#include <algorithm>
#include <map>
#include <utility>

namespace {

constexpr std::int32_t c_exchangeFailed = 2; // Clients receive this code for every error.
constexpr int c_maximumBursts = 10;          // ReadResponse() gives up after this many unsolicited messages.

// In ms. While the port is closing, a request fails if the device sends nothing for this long.
constexpr std::uint32_t c_silenceTimeout = 2000;

// Offsets into the response data of command 0.
constexpr unsigned c_manufacturer = 1;
constexpr unsigned c_deviceType = 2;
constexpr unsigned c_deviceId = 9;
constexpr unsigned c_identityLength = 12; // The minimum number of data bytes in a response to command 0.

struct PortTable
{
    std::mutex mutex; // Guards the members below and each port's list of clients.
    std::map<std::uint16_t, std::shared_ptr<CPortWrapper>> ports;
    std::uint32_t nextClientId = 1;
};

PortTable& GetPortTable()
{
    static PortTable& table = *new PortTable; // Never destroyed, because worker threads may outlive main().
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
    const std::lock_guard lock(GetPortTable().mutex);
    std::shared_ptr<CPortWrapper>& port = GetPortTable().ports[number];
    if (!port) port = std::make_shared<CPortWrapper>(number);
    clientId = port->AddClient();
    return port;
}

std::uint32_t CPortWrapper::AddClient()
{
    m_clients.push_back({GetPortTable().nextClientId, 0});
    return GetPortTable().nextClientId++;
}

bool CPortWrapper::SetClientCookie(std::uint32_t clientId, std::uint32_t callbackCookie)
{
    {
        const std::lock_guard lock(GetPortTable().mutex);
        const auto client = std::ranges::find(m_clients, clientId, &RegisteredClient::id);
        if (client == m_clients.end()) return false;
        std::swap(client->cookie, callbackCookie);
    }
    // Do not hold the lock here: Revoke() may destroy another client, which then calls RemoveClient() and needs the
    // same lock.
    InterfaceTable::Revoke(callbackCookie);
    return true;
}

void CPortWrapper::RemoveClient(std::uint32_t clientId)
{
    std::uint32_t cookie = 0;
    bool isLast = false;
    {
        const std::lock_guard lock(GetPortTable().mutex);
        const auto client = std::ranges::find(m_clients, clientId, &RegisteredClient::id);
        if (client == m_clients.end()) return;
        cookie = client->cookie;
        m_clients.erase(client);
        isLast = m_clients.empty();
        // Remove this port from the table before its worker stops, so that the next client gets a new CPortWrapper.
        if (isLast) GetPortTable().ports.erase(m_portNumber);
    }
    InterfaceTable::Revoke(cookie);
    if (isLast) StopWorker();
}

void CPortWrapper::StopWorker()
{
    {
        const std::lock_guard lock(m_mutex);
        m_isStopping = true;
        m_port->SetSilenceTimeout(c_silenceTimeout);
    }
    m_wakeWorker.notify_one();
    // The worker may be waiting for a COM call that this thread is handling. To avoid a deadlock, finish that call
    // before waiting for the worker.
    RunAfterIncomingCalls(
        [self = shared_from_this()] { WaitForObjectPumpingMessages(self->m_workerThread.GetEndedEvent()); });
}

bool CPortWrapper::Open(const LineSettings& settings)
{
    const std::lock_guard lock(m_mutex);
    if (m_workerThread.IsRunning()) return settings == m_lineSettings && EnsureDeviceIsOpen();
    if (!OpenDevice(*m_port, m_portNumber, settings)) return false;

    m_lineSettings = settings;
    m_workerThread = Thread([self = shared_from_this()] { self->ThreadProc(); });
    return true;
}

bool CPortWrapper::EnsureOpen(std::uint16_t number, const LineSettings& settings)
{
    const std::lock_guard lock(m_mutex);
    return m_workerThread.IsRunning() && number == m_portNumber && settings == m_lineSettings && EnsureDeviceIsOpen();
}

// Reopens the port if the serial adapter was unplugged. The caller must hold m_mutex.
bool CPortWrapper::EnsureDeviceIsOpen()
{
    if (m_port->IsConnected()) return true;
    m_port = std::make_shared<CSerial>();
    if (OpenDevice(*m_port, m_portNumber, m_lineSettings)) return true;
    m_port->Close();
    return false;
}

bool CPortWrapper::Enqueue(std::uint32_t clientId, const VARIANT& frame, bool needsPreSequence)
{
    if (frame.vt != (VT_ARRAY | VT_UI1)) return false;
    {
        const std::lock_guard lock(m_mutex);
        m_requests.push_back({clientId, Variant(frame), needsPreSequence});
    }
    m_wakeWorker.notify_one();
    return true;
}

void CPortWrapper::ThreadProc()
{
    // This thread calls the clients' callbacks through COM, so it must initialize COM first.
    const ApartmentScope apartment;
    WorkerLoop();
    const std::lock_guard lock(m_mutex);
    m_port->Close();
}

void CPortWrapper::WorkerLoop()
{
    while (const std::optional<QueuedRequest> request = PopRequest())
        HandleRequest(*request);
}

// Waits for the next request. Returns nullopt once all clients are gone and no requests are left.
std::optional<CPortWrapper::QueuedRequest> CPortWrapper::PopRequest()
{
    std::unique_lock lock(m_mutex);
    m_wakeWorker.wait(lock, [&] { return !m_requests.empty() || m_isStopping; });
    if (m_requests.empty()) return std::nullopt;
    QueuedRequest request = std::move(m_requests.front());
    m_requests.pop_front();
    return request;
}

// Reopens the port if the serial adapter was unplugged. Returns null if the port cannot be reopened.
std::shared_ptr<CSerial> CPortWrapper::GetConnectedPort()
{
    const std::lock_guard lock(m_mutex);
    if (!EnsureDeviceIsOpen()) return nullptr;
    if (m_isStopping) m_port->SetSilenceTimeout(c_silenceTimeout);
    return m_port;
}

void CPortWrapper::HandleRequest(const QueuedRequest& request)
{
    CHartMessage message;
    // LoadFromSafeArray() returns false if the checksum is wrong. Send the frame anyway: the device will reject it.
    message.LoadFromSafeArray(request.frame);
    const std::shared_ptr<CSerial> port = message.IsEmpty() ? nullptr : GetConnectedPort();
    if (port) port->Purge();
    if (port && (!request.needsPreSequence || SendPreSequence(*port, message)) && SendAndReceive(*port, message))
        DeliverResponse(request.clientId, message);
    else
        NotifyError(request.clientId, c_exchangeFailed);
}

// Call this before sending `request` to a multiplexer. If `request` is command 0, switches the multiplexer to the mode
// in which it forwards commands to its instruments. Otherwise, does nothing.
bool CPortWrapper::SendPreSequence(CSerial& port, const CHartMessage& request)
{
    if (request.GetCommand() != HartCommand::ReadIdentity) return true;

    // WriteMuxMode needs the multiplexer's long address, which is in the response to command 0.
    CHartMessage identity = request;
    identity.ClearData();
    identity.Build();
    if (!SendAndReceive(port, identity) || identity.GetStatus().responseCode != HartResponse::Success) return false;
    if (identity.GetDataLength() < c_identityLength) return false;

    CHartMessage message;
    message.SetLongAddress(identity.GetDataByte(c_manufacturer), identity.GetDataByte(c_deviceType),
                           identity.GetDataByte(c_deviceId), identity.GetDataByte(c_deviceId + 1),
                           identity.GetDataByte(c_deviceId + 2));
    message.SetCommand(HartCommand::WriteMuxMode);
    message.AppendDataByte(1);
    message.Build();
    return SendAndReceive(port, message) &&
           (message.GetStatus().responseCode == HartResponse::Success || message.GetDataByte(0) == 1);
}

// Sends `message`, and overwrites it with the response.
bool CPortWrapper::SendAndReceive(CSerial& port, CHartMessage& message)
{
    if (WriteRequest(port, message) && ReadResponse(port, message)) return true;
    const std::lock_guard lock(m_mutex);
    // If the port is closing, do not wait for each of the remaining requests to time out.
    if (m_isStopping) m_requests.clear();
    return false;
}

bool CPortWrapper::WriteRequest(CSerial& port, const CHartMessage& request) { return request.WriteTo(port) == 0; }

// Reads the next response, and skips burst messages, which a device can send at any time.
bool CPortWrapper::ReadResponse(CSerial& port, CHartMessage& response)
{
    for (int bursts = 0; bursts < c_maximumBursts; ++bursts) {
        if (response.ReadFrom(port) != 0) return false;
        if (response.GetFrameType() != CHartMessage::Burst) return true;
    }
    return false;
}

ComPtr<ISerialCommsCallback> CPortWrapper::GetClientCallback(std::uint32_t clientId)
{
    std::uint32_t cookie = 0;
    {
        const std::lock_guard lock(GetPortTable().mutex);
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
