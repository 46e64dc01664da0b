/*
 * Stores a display format and formats numbers with it. Even the const methods lock the store's
 * values, because formatting can rewrite the format.
 */
#include "DeviceModel/parameters/NumericOptions.h"

#include "DeviceModel/parameters/IVirtualMemory.h"
#include "DeviceModel/parameters/NumberFormat.h"

void CNumericOptions::SetFormat(Text format)
{
    const LockedValues values = m_store.LockValues();
    m_displayFormat = std::move(format);
}

Text CNumericOptions::GetFormat() const
{
    const LockedValues values = m_store.LockValues();
    // The copy is made under the lock, so later format changes do not affect the caller.
    return m_displayFormat;
}

Text CNumericOptions::FormatAsInteger(double value, bool isSigned) const
{
    const LockedValues values = m_store.LockValues();
    return FormatInteger(m_displayFormat, value, isSigned);
}

Text CNumericOptions::FormatAsReal(double value) const
{
    const LockedValues values = m_store.LockValues();
    return FormatReal(m_displayFormat, value);
}
