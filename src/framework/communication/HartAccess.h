// Blocking HART communication over one connection through the parent. Waits serve neither calls nor messages, so never
// on the thread on which the parent lives. One caller at a time.
#pragma once

#include "framework/base/SourceLocation.h"
#include "framework/communication/HartXMLBuilder.h"
#include "framework/communication/HartXMLExtractor.h"
#include "framework/communication/IHartAccess.h"

#include <chrono>
#include <optional>

class CParentConnection;

class CHartAccess : public IHartAccess
{
public:
    // Throw CBaseException: NoResponse if the parent did not answer or the connection was aborted, CommunicationError
    // with the parent's error document as detail, NotInitialized without a connection to use.
    Text DataExchange(std::uint8_t command, HARTStatus& status, std::u16string_view request) override;
    void Disconnect(std::optional<std::chrono::milliseconds> longest = std::nullopt);
    void Abort() noexcept;

protected:
    CHartAccess() = default;
    ~CHartAccess() = default;
    void SetConnection(CParentConnection* connection) { m_connection = connection; }

    // Speaks the newest version that the caller wants, the installed schemas know and the parent understands.
    void Connect(const SchemaVersion& wanted);
    const SchemaVersion& GetSchemaVersion() const { return m_version; }

private:
    virtual Text BuildConnectRequest(const SchemaVersion& version) const = 0;

    CParentConnection& Connection(const SourceLocation& here) const;
    template <typename Request>
    CHartXMLExtractor Ask(Request request, std::optional<std::chrono::milliseconds> longest = std::nullopt);

    CParentConnection* m_connection = nullptr;
    SchemaVersion m_version;
};
