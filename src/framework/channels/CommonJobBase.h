// The base classes of all jobs. IJob.h explains what a job is.
//
// A job is created and initialized on the thread on which the request arrives, so that an invalid request is rejected
// immediately. After that, the job is owned by the two threads that handle it: the command worker and the job worker.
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

    IJobEnvironment& GetEnvironment() const { return m_environment; }
    Text GetDTMTag() const;

    // Calls `work`. Returns nullopt on success. If `work` throws, returns an XML document that reports the error to the
    // child DTM. For a communication error, this document is the detail text of the exception. All other exceptions are
    // logged, and the document only says that an unknown error has occurred.
    std::optional<Text> RunAndGetErrorDocument(const SourceLocation& here, const std::function<void()>& work) const;

    // Runs `call`, which sends a response or a notification to the child DTM. If `call` throws, only logs the
    // exception.
    void CallChildDTM(const std::function<void()>& call) const;

    void QueueAnswer(); // Makes the job worker call SendResponse().

private:
    IJobEnvironment& m_environment;
};

// A job that uses the open connection between a child DTM and a channel. If the job is discarded, it sends no response,
// because the child DTM is notified that its connection has been closed.
class CConnectedJobBase : public CCommonJobBase
{
public:
    bool UsesConnection(std::u16string_view reference) const final;
    void Execute() final; // Does nothing if the connection has been closed in the meantime.

protected:
    using CCommonJobBase::CCommonJobBase;

    // `invokeId` identifies the request, and `reference` identifies the connection. Throws CBaseException if an
    // argument is empty or the connection is not open.
    void InitializeBase(std::u16string_view invokeId, std::u16string_view reference);

    // Makes the job worker send `response` to the child DTM. DoExecute must call this function when the response is
    // available.
    void Finish(std::u16string_view response);

    const Text& GetInvokeId() const { return m_invokeId; }
    const Text& GetCommunicationReference() const { return m_reference; }
    const Text& GetResponse() const { return m_response; }

private:
    virtual void DoExecute(IConnection& connection) = 0;

    Text m_invokeId;
    Text m_reference;
    Text m_response;
};
