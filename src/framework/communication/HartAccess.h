// Blocking HART communication over one connection through the parent. The functions serve neither calls nor messages
// while they wait, so never call them on the parent's thread. Not thread-safe.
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
    // DataExchange and Disconnect throw CBaseException: NoResponse if the parent has not responded or the connection
    // has been aborted, CommunicationError if the parent reports an error (the detail text is the parent's error
    // document), or NotInitialized if SetConnection has not been called. Abort only logs errors.
    Text DataExchange(std::uint8_t command, HARTStatus& status, std::u16string_view request) override;
    void Disconnect(std::optional<std::chrono::milliseconds> timeout = std::nullopt);
    void Abort() noexcept;

protected:
    CHartAccess() = default;
    ~CHartAccess() = default;
    void SetConnection(CParentConnection* connection) { m_connection = connection; }

    // Opens the connection. Afterwards, GetSchemaVersion returns the highest FDT version that the caller (`wanted`),
    // the installed schemas and the parent all support.
    void Connect(const SchemaVersion& wanted);
    const SchemaVersion& GetSchemaVersion() const { return m_version; }

private:
    virtual Text BuildConnectRequest(const SchemaVersion& version) const = 0;

    CParentConnection& GetConnection(const SourceLocation& here) const;
    template <typename Request>
    CHartXMLExtractor SendAndWait(Request request, std::optional<std::chrono::milliseconds> timeout = std::nullopt);

    CParentConnection* m_connection = nullptr;
    SchemaVersion m_version;
};
