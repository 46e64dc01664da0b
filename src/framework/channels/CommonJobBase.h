// Base classes for jobs, which execute the requests of child DTMs and the frame application.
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

    // Runs `work`. If `work` throws an exception, returns an error document for the child DTM.
    std::optional<Text> RunAndGetErrorDocument(const SourceLocation& here, const std::function<void()>& work) const;

    void CallChildDTM(const std::function<void()>& call) const; // Logs any exception.

    void QueueAnswer(); // Lets another thread send the response.

private:
    IJobEnvironment& m_environment;
};

// A job that uses an open connection between a child DTM and a channel. If the connection is closed before the job
// runs, the job is discarded without a response, because the child DTM knows that the connection is closed.
class CConnectedJobBase : public CCommonJobBase
{
public:
    bool UsesConnection(std::u16string_view reference) const final;
    void Execute() final;

protected:
    using CCommonJobBase::CCommonJobBase;

    // `reference` identifies the connection. Throws CBaseException if the connection is not open, or if `invokeId` is
    // empty.
    void InitializeBase(std::u16string_view invokeId, std::u16string_view reference);

    // Sends `response` to the child DTM. DoExecute() must call this function.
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
