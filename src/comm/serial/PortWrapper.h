// A serial port with its clients. They share the port and its settings, and one worker sends their requests one after
// another. It ends with its last client.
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

    explicit CPortWrapper(std::uint16_t number) : m_number(number) {}

    // The port of that number, and the id of a new client in it.
    static std::shared_ptr<CPortWrapper> GetOrCreate(std::uint16_t number, std::uint32_t& clientId);

    // The callback of that client, as a cookie of the InterfaceTable. False for an unknown client.
    bool SetClientCookie(std::uint32_t clientId, std::uint32_t cookie);

    // If it was the last client, waits until the port is closed and serves the calls of this thread meanwhile. Inside
    // a served call that comes after the call: it may be a callback, for which the worker waits.
    void RemoveClient(std::uint32_t clientId);

    // True if the port is open with these settings. It keeps its first ones, also when its device went and came back.
    bool Open(const LineSettings& settings);
    bool IsOpen();

    // The request waits until its turn comes and the port is open. False for what is no byte array.
    bool Enqueue(std::uint32_t clientId, const VARIANT& frame, bool preSequence);

private:
    struct DeferredMsg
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
    void Stop();
    bool EnsureDevice();

    void ThreadProc();
    void WorkerLoop();
    std::optional<DeferredMsg> PopRequest();
    std::shared_ptr<CSerial> GetPort();
    void Serve(const DeferredMsg& request);
    bool SendPreSequence(CSerial& port, const CHartMessage& request);
    bool Exchange(CSerial& port, CHartMessage& message);
    static bool WriteRequest(CSerial& port, const CHartMessage& request);
    static bool ReadResponse(CSerial& port, CHartMessage& response);

    ComPtr<ISerialCommsCallback> GetClientCallback(std::uint32_t clientId);
    void DeliverResponse(std::uint32_t clientId, const CHartMessage& response);
    void NotifyError(std::uint32_t clientId, std::int32_t code);

    const std::uint16_t m_number;
    std::vector<RegisteredClient> m_clients; // The lock of the port table guards it.

    std::mutex m_mutex; // Guards the members below.
    std::condition_variable m_changed;
    std::deque<DeferredMsg> m_requests;
    bool m_isStopping = false;
    std::shared_ptr<CSerial> m_port = std::make_shared<CSerial>(); // The worker uses it without the lock.
    LineSettings m_settings;
    Thread m_worker;
};
