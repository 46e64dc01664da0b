// Keeps an audit trail transaction open for the lifetime of this object:
//
//     if (const AuditTransaction transaction(audit); transaction.IsOpen()) audit.LogEvent(event);
#pragma once

#include "DeviceModel/dataset/IAuditService.h"

class AuditTransaction
{
public:
    explicit AuditTransaction(IAuditService& audit) : m_audit(audit), m_isOpen(audit.StartTransaction()) {}
    AuditTransaction(const AuditTransaction&) = delete;
    AuditTransaction& operator=(const AuditTransaction&) = delete;
    ~AuditTransaction()
    {
        if (m_isOpen) m_audit.StopTransaction();
    }

    bool IsOpen() const { return m_isOpen; } // Returns false if the transaction could not be started.

private:
    IAuditService& m_audit;
    const bool m_isOpen;
};
