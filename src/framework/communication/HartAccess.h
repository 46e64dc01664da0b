// Sends HART commands through the parent DTM and waits for the responses. Not thread-safe.
#pragma once

#include "framework/base/SourceLocation.h"
#include "framework/communication/HartXMLBuilder.h"
#include "framework/communication/HartXMLExtractor.h"
#include "framework/communication/IHartAccess.h"

#include <chrono>
#include <optional>

class CParentConnection;

// Never use this class on the parent DTM's thread. It blocks the thread until the parent DTM responds, which would then
// never happen.
class CHartAccess : public IHartAccess
{
public:
    // DataExchange() and Disconnect() throw CBaseException with one of these codes, or with a code from
    // CParentConnection:
    //
    //     NoResponse           the parent DTM did not respond, or the connection was aborted
    //     CommunicationError   the parent DTM reported an error; the exception's detail text contains it
    //     NotInitialized       SetConnection() was not called
    Text DataExchange(std::uint8_t command, HARTStatus& status, std::u16string_view request) override;
    void Disconnect(std::optional<std::chrono::milliseconds> timeout = std::nullopt);
    void Abort() noexcept;

protected:
    CHartAccess() = default;
    ~CHartAccess() = default;
    void SetConnection(CParentConnection* connection) { m_connection = connection; }

    // Connects and negotiates the FDT version. The result is the lowest of `callerVersion`, the version of the
    // installed schemas and the parent DTM's version.
    void Connect(const SchemaVersion& callerVersion);
    const SchemaVersion& GetSchemaVersion() const { return m_schemaVersion; } // Negotiated by Connect().

private:
    virtual Text BuildConnectRequest(const SchemaVersion& version) const = 0;

    CParentConnection& GetConnection(const SourceLocation& here) const;
    template <typename Request>
    CHartXMLExtractor SendAndWait(Request sendRequest, std::optional<std::chrono::milliseconds> timeout = std::nullopt);

    CParentConnection* m_connection = nullptr;
    SchemaVersion m_schemaVersion;
};
