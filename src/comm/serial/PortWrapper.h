// A serial port that several clients share. A worker thread sends their requests one at a time.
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

    // Returns the port with this number. Also registers a new client, and stores the client's id in `clientId`.
    static std::shared_ptr<CPortWrapper> GetOrCreate(std::uint16_t number, std::uint32_t& clientId);

    // Sets the callback that receives the client's responses. `callbackCookie` is the value that
    // InterfaceTable::Register() returned for the callback.
    bool SetClientCookie(std::uint32_t clientId, std::uint32_t callbackCookie);

    // Removes a client. After removing the last client, also closes the port and waits until it is closed. Incoming COM
    // calls are handled during this wait. If the current thread is already handling an incoming COM call, this function
    // returns immediately, and the thread waits for the port to close once that COM call has finished.
    void RemoveClient(std::uint32_t clientId);

    // Returns false if the port cannot be opened or is already open with different settings.
    bool Open(const LineSettings& settings);

    // Reopens the port if the serial adapter was unplugged. Returns false if the port is not open, or if it has a
    // different number or different settings.
    bool EnsureOpen(std::uint16_t number, const LineSettings& settings);

    // Queues a HART frame to be sent. Returns false if `frame` is not a byte array.
    bool Enqueue(std::uint32_t clientId, const VARIANT& frame, bool needsPreSequence);

private:
    struct QueuedRequest
    {
        std::uint32_t clientId;
        Variant frame;
        bool needsPreSequence; // If true, SendPreSequence() is called before the frame is sent.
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

    // Copy this pointer before you unlock m_mutex, because reopening the device replaces the object.
    std::shared_ptr<CSerial> m_port = std::make_shared<CSerial>();

    LineSettings m_lineSettings;
    Thread m_workerThread;
};
