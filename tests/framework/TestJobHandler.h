// Handles the requests of child DTMs. All requests succeed, unless a test replaces a function such as onConnect.
#pragma once

#include "framework/IDTMStatus.h"
#include "framework/base/WorkerQueue.h"
#include "framework/channels/IConnectionList.h"
#include "framework/channels/IJobHandlerBase.h"
#include "framework/channels/JobConnectBase.h"
#include "framework/channels/JobDisconnectBase.h"
#include "framework/channels/JobScanBase.h"
#include "framework/channels/JobTransactionBase.h"
#include "framework/communication/HartXMLExtractor.h"

#include <gtest/gtest.h>

#include <map>
#include <mutex>

// Runs each request as a job on two workers. A request method wraps its arguments in a job and
// puts it in m_commands; that worker executes the job, which asks the matching on... function for
// the response. Answers enter m_responses through QueueAnswer(), and the second worker sends them
// to the child. The object is also the environment and the connection list that the jobs use, with
// m_mutex guarding the connections. Replace the on... functions before the first request, because
// the worker reads them without a lock.
class TestJobHandler final : public IJobHandlerBase, public IJobEnvironment, public IConnectionList
{
public:
    // Keeps references to both arguments, so they must outlive this object. The workers start in
    // the body, when all members that a job may use have been constructed.
    TestJobHandler(IDTMStatus& status, IDTMNotification& notification) : m_status(status), m_notification(notification)
    {
        m_commands.Start([](std::shared_ptr<IJob>& job) { job->Execute(); });
        m_responses.Start([](std::shared_ptr<IJob>& job) { job->SendResponse(); });
    }
    // Ends both workers while the members are still intact, because the jobs hold a reference to
    // this object. After an explicit Stop() by a test, this is a second call.
    ~TestJobHandler() { Stop(); }
    void Stop()
    {
        // The command worker must stop first: a job that is still executing can queue an answer,
        // which needs a running response worker.
        m_commands.Stop(true);
        m_responses.Stop(true);
    }

    // These functions run on the command worker. Each handles one kind of request, and returns the response.
    std::function<Text(SchemaVersion& version, IConnection&)> onConnect = [](auto&, auto&) { return u"R"; };
    // `request` is the complete request document, as copied by TransactionJob.
    std::function<Text(IConnection&, const Text& request)> onTransaction = [](auto&, auto&) { return u"T"; };
    std::function<Text(IConnection&)> onDisconnect = [](auto&) { return u"D"; };
    // Returns the scan response. May return nullopt if the scan was cancelled.
    std::function<std::optional<Text>(const std::function<bool()>& isCanceled)> onScan = [](auto&) {
        // A scan result without any devices.
        return u"<TopologyScan xmlns='x-schema:DTMTopologyScanSchema.xml'/>";
    };

    // The channel number of the last request, or 999 if there was none.
    std::atomic<std::uint32_t> lastChannel = 999;

    std::size_t GetCount() const override
    {
        const std::scoped_lock lock(m_mutex);
        return m_connections.size();
    }
    // Returns a copy made under the lock, so the list may be out of date by the time the caller
    // uses it.
    std::vector<Text> GetReferences() const override
    {
        const std::scoped_lock lock(m_mutex);
        std::vector<Text> references;
        for (const auto& [key, connection] : m_connections)
            references.push_back(connection->GetCommunicationReference());
        return references;
    }

    // Called when the connection to the parent is lost.
    void CloseAllConnections(bool sendAbort) override
    {
        // An empty reference takes whichever connection is first, and null ends the loop when none
        // is left. TakeConnection() releases the lock before OnAbort() runs, so a child may call
        // back into this object; the mutex is not recursive, and holding it here could cause a
        // deadlock.
        while (const std::shared_ptr<IConnection> connection = TakeConnection({})) {
            const ComPtr<IFdtCommunicationEvents> child = connection->GetCommunicationEvents();
            // A connection without an event callback, or any connection if sendAbort is false, is
            // dropped without notice to the child.
            if (child && sendAbort) child->OnAbort(Bstr(connection->GetCommunicationReference()).Get());
        }
    }

private:
    struct ConnectJob final : CJobConnectBase
    {
        ConnectJob(TestJobHandler& owner, BSTR invokeId, IFdtCommunicationEvents* callback)
            : CJobConnectBase(owner),
              handler(owner)
        {
            InitializeBase(View(invokeId), callback);
        }
        void DoExecute(SchemaVersion& version) override
        {
            // `version` is passed by reference, so a test's onConnect can change it for the caller
            // of DoExecute().
            const Text response = handler.onConnect(version, GetConnection());
            Finish(true, response);
        }
        TestJobHandler& handler;
    };

    struct TransactionJob final : CJobTransactionBase
    {
        TransactionJob(TestJobHandler& owner, BSTR invokeId, BSTR document)
            : CJobTransactionBase(owner),
              handler(owner),
              request(ToText(document))
        {
            InitializeBase(View(invokeId), ReadCommunicationReference(document));
        }
        void DoExecute(IConnection& connection) override { Finish(handler.onTransaction(connection, request)); }
        TestJobHandler& handler;
        // A copy, because the job runs on the worker after the COM call may have returned, and the
        // caller may free its string then.
        Text request;
    };

    struct DisconnectJob final : CJobDisconnectBase
    {
        DisconnectJob(TestJobHandler& owner, BSTR invokeId, BSTR document) : CJobDisconnectBase(owner), handler(owner)
        {
            // Parses the document in the constructor, thus on the caller's thread. If this throws,
            // QueueJob() logs the error and no job is queued.
            InitializeBase(View(invokeId), ReadCommunicationReference(document));
        }
        void DoExecute(IConnection& connection) override { Finish(handler.onDisconnect(connection)); }
        TestJobHandler& handler;
    };

    struct ScanJob final : CJobScanBase
    {
        ScanJob(TestJobHandler& owner, BSTR reference, BSTR document)
            : CJobScanBase(owner, &owner.m_notification),
              handler(owner)
        {
            InitializeBase(View(reference), View(document), true);
        }
        void DoExecute() override
        {
            // With nullopt, Finish() is not called and this job supplies no response text. The
            // function passed to onScan lets a test wait until the scan is cancelled.
            if (const auto response = handler.onScan([this] { return IsCanceled(); })) Finish(*response);
            // Also runs after a cancelled scan, so a second attempt to cancel must be refused as
            // well.
            EXPECT_FALSE(CancelScan(handler, GetCommunicationReference())); // It is too late to cancel the scan.
        }
        TestJobHandler& handler;
    };

    static Text ReadCommunicationReference(BSTR document)
    {
        CHartXMLExtractor reader;
        reader.LoadXML(View(document));
        return reader.GetCommunicationReference();
    }

    // Creates a job and adds it to the queue. Sets `result` to VARIANT_TRUE on success.
    template <typename Job>
    HRESULT QueueJob(VARIANT_BOOL* result, const std::uint32_t* channel, auto... arguments)
    {
        // Set before the job is created, so it changes even if the request then fails. A request
        // without a channel leaves the previous number in place.
        if (channel) lastChannel = *channel;
        try {
            std::shared_ptr<IJob> job = std::make_shared<Job>(*this, arguments...);
            *result = ToVariantBool(m_commands.PushBack(std::move(job)));
        } catch (...) {
            // An exception must not leave a COM method. `*result` is not written on this path and
            // keeps the value that the caller gave it, while the method still returns S_OK.
            LogException(GetLogName());
        }
        return S_OK;
    }

    HRESULT ConnectRequest(IFdtCommunicationEvents* callback, BSTR invokeId, BSTR, BSTR, VARIANT_BOOL* result,
                           const std::uint32_t* channel) override
    {
        // The two unnamed strings of the request are ignored: a connect job needs only the invoke
        // id and the callback.
        return QueueJob<ConnectJob>(result, channel, invokeId, callback);
    }
    HRESULT DisconnectRequest(BSTR invokeId, BSTR request, VARIANT_BOOL* result, const std::uint32_t* channel) override
    {
        return QueueJob<DisconnectJob>(result, channel, invokeId, request);
    }
    HRESULT TransactionRequest(BSTR invokeId, BSTR request, VARIANT_BOOL* result, const std::uint32_t* channel) override
    {
        return QueueJob<TransactionJob>(result, channel, invokeId, request);
    }
    HRESULT ScanRequest(BSTR reference, VARIANT_BOOL* result, const std::uint32_t* channel) override
    {
        // Shares ScanJob with ScanRequestWithDocument(). The null BSTR stands for the absent
        // document.
        return QueueJob<ScanJob>(result, channel, reference, BSTR());
    }
    HRESULT ScanRequestWithDocument(BSTR reference, BSTR request, VARIANT_BOOL* result,
                                    const std::uint32_t* channel) override
    {
        return QueueJob<ScanJob>(result, channel, reference, request);
    }
    // Works directly on the caller's thread. As a queued job, it would have to wait behind the
    // very scan that it is meant to cancel.
    HRESULT CancelAction(BSTR reference, VARIANT_BOOL* result, const std::uint32_t*) override
    {
        *result = ToVariantBool(CJobScanBase::CancelScan(*this, View(reference)));
        return S_OK;
    }
    // Accepts the call but leaves the connections in the list.
    HRESULT Abort(BSTR, const std::uint32_t*) override { return S_OK; }

    IConnectionList& GetConnectionList() override { return *this; }
    const IDTMStatus& GetDTMStatus() const override { return m_status; }
    // Sending from a second worker keeps a slow child callback from delaying the next command.
    void QueueAnswer(std::shared_ptr<IJob> job) override { m_responses.PushBack(std::move(job)); }
    Text GetLogName() const override { return m_status.GetTag(); }
    void ConnectionClosed(std::u16string_view) override {}

    bool Contains(std::u16string_view reference) const override { return GetConnection(reference) != nullptr; }
    void AddConnection(std::shared_ptr<IConnection> connection) override
    {
        const std::scoped_lock lock(m_mutex);
        // Keys are in lower case, so "R" and "r" name the same connection, and a later one
        // replaces the earlier. std::move is only a cast: the pointer is moved by the assignment
        // itself, after the key has been read from it.
        m_connections[ToLower(connection->GetCommunicationReference())] = std::move(connection);
    }
    std::shared_ptr<IConnection> TakeConnection(std::u16string_view reference) override
    {
        const std::scoped_lock lock(m_mutex);
        // "First" means first in key order, not the oldest: of "b" and "A", the connection "A" is
        // taken.
        const auto found = reference.empty() ? m_connections.begin() : m_connections.find(ToLower(reference));
        if (found == m_connections.end()) return nullptr;
        // Finding and removing happen under one lock, so two threads cannot take the same
        // connection.
        return m_connections.extract(found).mapped();
    }
    // The shared pointer keeps the connection alive even if another thread removes it from the
    // list meanwhile. An empty reference has no special meaning here, unlike in TakeConnection().
    std::shared_ptr<IConnection> GetConnection(std::u16string_view reference) const override
    {
        const std::scoped_lock lock(m_mutex);
        const auto found = m_connections.find(ToLower(reference));
        return found == m_connections.end() ? nullptr : found->second;
    }

    IDTMStatus& m_status;
    IDTMNotification& m_notification;
    mutable std::mutex m_mutex; // Guards m_connections.
    std::map<Text, std::shared_ptr<IConnection>> m_connections;
    Threading::CWorkerQueue<std::shared_ptr<IJob>> m_commands;
    Threading::CWorkerQueue<std::shared_ptr<IJob>> m_responses;
};
