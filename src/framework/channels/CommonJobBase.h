// The base classes of all jobs. A job is created and initialized on the thread on which the request arrives, so that an
// invalid request is rejected immediately. The command worker and the job worker share ownership of the job.
#pragma once

#include "framework/base/BaseException.h"
#include "framework/channels/IJob.h"
#include "framework/channels/IJobEnvironment.h"

#include <functional>
#include <memory>
#include <optional>

class IConnection;

class CCommonJobBase : public IJob, public std::enable_shared_from_this<CCommonJobBase>
{
public:
    bool UsesConnection(std::u16string_view) const override { return false; }

protected:
    explicit CCommonJobBase(IJobEnvironment& environment) : m_environment(environment) {}

    IJobEnvironment& Environment() const { return m_environment; }
    Text GetTag() const; // Returns the tag of the DTM.

    // Calls `work`. Returns nullopt on success. If `work` throws an exception, returns the error document for the child
    // DTM. For a communication error, this document is the detail text of the exception. All other exceptions are
    // logged.
    std::optional<Text> RunAndGetErrorDocument(const SourceLocation& here, const std::function<void()>& work) const;

    // Runs `call`, which sends a response or a notification to a child DTM. If `call` throws an exception, logs the
    // exception, and the child DTM receives nothing.
    void CallChild(const std::function<void()>& call) const;

    void QueueAnswer();

private:
    IJobEnvironment& m_environment;
};

// A job that uses an open connection. If the job is dropped, the child DTM receives no response. Instead, the child DTM
// is notified that the connection has been closed.
class CConnectedJobBase : public CCommonJobBase
{
public:
    bool UsesConnection(std::u16string_view reference) const final;
    void Execute() final; // Does nothing if the connection has been closed in the meantime.

protected:
    using CCommonJobBase::CCommonJobBase;

    // Throws CBaseException if an argument is empty or the connection is not open.
    void InitializeBase(std::u16string_view invokeId, std::u16string_view reference);

    // Queues the response for the child DTM. DoExecute must call this function when the response is available.
    void Finish(std::u16string_view response);

    const Text& GetInvokeId() const { return m_invokeId; }
    const Text& GetReference() const { return m_reference; }
    const Text& GetResponse() const { return m_response; }

private:
    virtual void DoExecute(IConnection& connection) = 0;

    Text m_invokeId;
    Text m_reference;
    Text m_response;
};
