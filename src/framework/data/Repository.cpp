#include "framework/data/Repository.h"

#include "framework/data/StreamWrapper.h"

#include <stdexcept>

void CRepository::SetItem(std::u16string_view name, const VARIANT& value)
{
    m_items.insert_or_assign(Text(name), Variant(value));
    m_isModified = true;
}

Variant CRepository::GetItem(std::u16string_view name) const
{
    const auto item = m_items.find(name);
    if (item == m_items.end()) throw std::runtime_error("CRepository: Item not found");
    return item->second;
}

void CRepository::WriteToStream(CStreamWrapper& stream) const
{
    // Copy the items, because they may change during each write if the stream belongs to another thread.
    const auto items = m_items;
    stream.WriteDWORD(static_cast<std::uint32_t>(items.size()));
    for (const auto& [name, value] : items) {
        stream.WriteString(name);
        stream.WriteVariant(value);
    }
}

void CRepository::ReadFromStream(CStreamWrapper& stream)
{
    for (std::uint32_t left = stream.ReadDWORD(); left > 0; --left) {
        const Text name = stream.ReadString();
        SetItem(name, stream.ReadVariant());
    }
    m_isModified = false;
}
