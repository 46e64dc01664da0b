// What all jobs have in common. Each is made and initialized on the thread of the child's call, so that a bad request
// is refused at once, and lives until the last of its workers has let go of it.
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
    Text GetTag() const; // Of the DTM.

    // Does the work. If that fails: the document that tells the child. A communication error brings its own, any other
    // failure is logged.
    std::optional<Text> FailureOf(const SourceLocation& here, const std::function<void()>& work) const;

    // Calls a child. A failure is logged; the child then gets no answer.
    void Send(const std::function<void()>& call) const;

    void QueueAnswer();

private:
    IJobEnvironment& m_environment;
};

// A job within an open connection. If it is dropped its child hears that the connection has ended.
class CConnectedJobBase : public CCommonJobBase
{
public:
    bool UsesConnection(std::u16string_view reference) const final;
    void Execute() final; // Does nothing if the connection has been closed meanwhile.

protected:
    using CCommonJobBase::CCommonJobBase;

    // Throws CBaseException for an empty text and for a connection that is not open.
    void InitializeBase(std::u16string_view invokeId, std::u16string_view reference);

    void Finish(std::u16string_view response); // By DoExecute, once it has the answer.

    const Text& GetInvokeId() const { return m_invokeId; }
    const Text& GetReference() const { return m_reference; }
    const Text& GetResponse() const { return m_response; }

private:
    virtual void DoExecute(IConnection& connection) = 0;

    Text m_invokeId;
    Text m_reference;
    Text m_response;
};
