#include "DeviceModel/parameters/ValueWrapper.h"

#include <algorithm>
#include <stdexcept>

CValueWrapper::CValueWrapper(ValueType type, std::uint32_t size, IVirtualMemory& store, std::uint32_t parameterId)
    : m_type(type),
      m_size(size),
      m_store(store),
      m_parameterId(parameterId),
      m_offset(store.LockValues().appliedValues.AppendBytes(std::vector<std::uint8_t>(size)))
{
}

std::vector<std::uint8_t> CValueWrapper::GetData() const { return ReadFrom(LockValues().appliedValues); }

void CValueWrapper::SetData(std::span<const std::uint8_t> bytes) { WriteToBothBuffers(LockValues(), bytes); }

void CValueWrapper::SetDataIfChanged(std::span<const std::uint8_t> bytes)
{
    const LockedValues values = LockValues();
    const auto known = TryReadFrom(values.appliedValues);
    if (!known || !std::ranges::equal(*known, bytes.first(std::min<std::size_t>(bytes.size(), m_size))))
        WriteToBothBuffers(values, bytes);
}

bool CValueWrapper::IsNumeric() const
{
    const ValueFamily family = GetValueFamily(m_type);
    return family == ValueFamily::Unsigned || family == ValueFamily::Signed || family == ValueFamily::Real;
}

bool CValueWrapper::ApplyWorkingCopy(const LockedValues& values) const
{
    const std::vector<std::uint8_t> bytes = ReadFrom(values.workingCopy);
    if (TryReadFrom(values.appliedValues) == bytes) return false;
    values.appliedValues.Write(bytes, m_offset);
    return true;
}

bool CValueWrapper::IsEqual(const CValueWrapper& other) const
{
    // Never hold the locks of both stores at the same time, because this could cause a deadlock.
    const auto own = TryReadFrom(LockValues().appliedValues);
    return own && own == other.TryReadFrom(other.LockValues().appliedValues);
}

bool CValueWrapper::IsEqualToBeforeImage() const
{
    const LockedValues values = LockValues();
    const auto applied = TryReadFrom(values.appliedValues);
    return applied && applied == TryReadFrom(values.workingCopy);
}

bool CValueWrapper::IsEqualToBuffer(const CBinaryBuffer& buffer) const
{
    const auto applied = TryReadFrom(LockValues().appliedValues);
    return applied && applied == TryReadFrom(buffer);
}

std::vector<std::uint8_t> CValueWrapper::ReadFrom(const CBinaryBuffer& buffer) const
{
    std::vector<std::uint8_t> bytes(m_size); // If the buffer ends within the value, the missing bytes stay 0.
    if (m_size != 0) buffer.Read(bytes, m_offset);
    return bytes;
}

void CValueWrapper::ThrowUnsupported() { throw std::logic_error("The value has another type"); }

std::optional<std::vector<std::uint8_t>> CValueWrapper::TryReadFrom(const CBinaryBuffer& buffer) const
{
    return IsStoredIn(buffer) ? std::optional(ReadFrom(buffer)) : std::nullopt;
}

void CValueWrapper::WriteToBothBuffers(const LockedValues& values, std::span<const std::uint8_t> bytes) const
{
    if (bytes.size() < m_size) throw std::invalid_argument("Too few bytes for the value");
    values.workingCopy.Write(bytes.first(m_size), m_offset);
    values.appliedValues.Write(bytes.first(m_size), m_offset);
}
