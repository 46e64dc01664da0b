// Sends HART commands through the parent DTM and waits for the responses. Not thread-safe.
#pragma once

#include "framework/base/SourceLocation.h"
#include "framework/communication/HartXMLBuilder.h"
#include "framework/communication/HartXMLExtractor.h"
#include "framework/communication/IHartAccess.h"

#include <chrono>
#include <optional>

class CParentConnection;

// Never use this class on the parent DTM's thread: it blocks the calling thread until the parent DTM responds.
class CHartAccess : public IHartAccess
{
public:
    // DataExchange() and Disconnect() throw CBaseException with these codes, or with those of CParentConnection:
    //
    //     NoResponse           no response, or the connection was aborted
    //     CommunicationError   the parent DTM reported an error (see the detail text)
    Text DataExchange(std::uint8_t command, HARTStatus& status, std::u16string_view request) override;
    void Disconnect(std::optional<std::chrono::milliseconds> timeout = std::nullopt);
    void Abort() noexcept;

protected:
    CHartAccess() = default;
    ~CHartAccess() = default;
    void SetConnection(CParentConnection* connection) { m_connection = connection; }

    // Connects to the device. The negotiated FDT version is at most `callerVersion`.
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
