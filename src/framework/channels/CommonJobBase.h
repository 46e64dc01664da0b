// Base classes for jobs, which carry out the requests of child DTMs and the frame. A job is usually created,
// executed and answered on three different threads.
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

    // Runs `work`. If it throws an exception, returns an XML document that tells the child DTM about the error,
    // otherwise nullopt.
    std::optional<Text> RunAndGetErrorDocument(const SourceLocation& here, const std::function<void()>& work) const;

    // Runs `call` to send a response or notification to the child DTM. Logs any exception.
    void CallChildDTM(const std::function<void()>& call) const;

    // Sends the response from another thread, so that the job does not have to wait for the child DTM or the frame.
    void QueueAnswer();

private:
    IJobEnvironment& m_environment;
};

// A job that uses an open connection between a child DTM and a channel. If the job is discarded, it sends no response,
// because its connection is closed as well.
class CConnectedJobBase : public CCommonJobBase
{
public:
    bool UsesConnection(std::u16string_view reference) const final;
    void Execute() final; // Does nothing if the connection is already closed.

protected:
    using CCommonJobBase::CCommonJobBase;

    // `invokeId` identifies the request, and `reference` the connection. Throws CBaseException if one of them is empty
    // or the connection is not open.
    void InitializeBase(std::u16string_view invokeId, std::u16string_view reference);

    // DoExecute() must call this with the response, which is then sent to the child DTM on another thread.
    void Finish(std::u16string_view response);

    const Text& GetInvokeId() const { return m_invokeId; }
    const Text& GetCommunicationReference() const { return m_communicationReference; }
    const Text& GetResponse() const { return m_response; }

private:
    virtual void DoExecute(IConnection& connection) = 0;

    Text m_invokeId;
    Text m_communicationReference;
    Text m_response;
};
