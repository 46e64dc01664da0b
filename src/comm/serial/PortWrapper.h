// A serial port that several clients share. All clients use the same line settings. A worker thread sends their
// requests one at a time, and passes each response to the client that sent the request. The port is closed when
// the last client is removed.
#pragma once

#include "comm/serial/HartMessage.h"
#include "comm/serial/Serial.h"
#include "fdt/ISerialCommsCallback.h"
#include "platform/ComPtr.h"
#include "platform/Thread.h"

#include <condition_variable>
#include <deque>
#include <memory>
#include <mutex>
#include <optional>
#include <vector>

class CPortWrapper : public std::enable_shared_from_this<CPortWrapper>
{
public:
    struct LineSettings
    {
        Text baudRate, parity, dataBits, stopBits;
        friend bool operator==(const LineSettings&, const LineSettings&) = default;
    };

    explicit CPortWrapper(std::uint16_t number) : m_portNumber(number) {}

    // Adds a client to the port with this number, and returns the port. Stores the id of the new client in `clientId`.
    static std::shared_ptr<CPortWrapper> GetOrCreate(std::uint16_t number, std::uint32_t& clientId);

    // Sets the callback that receives the responses for this client. `cookie` is the callback's key in the
    // InterfaceTable. Returns false if there is no client with this id.
    bool SetClientCookie(std::uint32_t clientId, std::uint32_t cookie);

    // Removes a client. If no client is left, also closes the port and waits until the worker thread has ended. The
    // calling thread serves incoming calls while it waits.
    //
    // If the calling thread is already serving a call, this function returns immediately, and the thread waits only
    // after that call has returned. Otherwise there could be a deadlock: if the worker thread made the call, it cannot
    // end before the call returns.
    void RemoveClient(std::uint32_t clientId);

    // Opens the port, unless it is already open. Returns true if the port is open with exactly these settings. The
    // settings of the first successful call stay in use until the port is closed, even if the device is unplugged and
    // plugged in again.
    bool Open(const LineSettings& settings);
    bool IsOpen();

    // Queues a request and returns immediately. Requests that are queued before the first successful Open() are sent
    // after it. If `preSequence` is true, the multiplexer is first prepared for the request, see SendPreSequence().
    // Returns false if `frame` is not a byte array.
    bool Enqueue(std::uint32_t clientId, const VARIANT& frame, bool preSequence);

private:
    struct QueuedRequest
    {
        std::uint32_t clientId;
        Variant frame;
        bool preSequence;
    };
    struct RegisteredClient
    {
        std::uint32_t id;
        std::uint32_t cookie;
    };

    std::uint32_t AddClient();
    void StopWorker();
    bool EnsureDeviceIsOpen();

    void ThreadProc();
    void WorkerLoop();
    std::optional<QueuedRequest> PopRequest();
    std::shared_ptr<CSerial> GetConnectedPort();
    void HandleRequest(const QueuedRequest& request);
    bool SendPreSequence(CSerial& port, const CHartMessage& request);
    bool SendAndReceive(CSerial& port, CHartMessage& message);
    static bool WriteRequest(CSerial& port, const CHartMessage& request);
    static bool ReadResponse(CSerial& port, CHartMessage& response);

    ComPtr<ISerialCommsCallback> GetClientCallback(std::uint32_t clientId);
    void DeliverResponse(std::uint32_t clientId, const CHartMessage& response);
    void NotifyError(std::uint32_t clientId, std::int32_t code);

    const std::uint16_t m_portNumber;
    std::vector<RegisteredClient> m_clients; // Guarded by PortTable::mutex.

    std::mutex m_mutex; // Guards the members below.
    std::condition_variable m_wakeWorker;
    std::deque<QueuedRequest> m_requests;
    bool m_isStopping = false;

    // The worker thread uses the port without holding m_mutex. Another thread may replace m_port in the meantime, so
    // the worker thread works with its own copy of this pointer.
    std::shared_ptr<CSerial> m_port = std::make_shared<CSerial>();

    LineSettings m_lineSettings;
    Thread m_worker;
};
