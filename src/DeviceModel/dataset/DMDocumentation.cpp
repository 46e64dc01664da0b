/*
 * Keeps the sections of a document in a vector that starts out with a root section of id 0, and
 * finds them by a linear search for the id.
 */
#include "DeviceModel/dataset/DMDocumentation.h"

#include <algorithm>

CDMDocumentation::CDMDocumentation(Text title, Text rootName, std::optional<std::uint32_t> store)
    : m_title(std::move(title)),
      m_storeId(store),
      m_sections{{.id = 0, .name = std::move(rootName)}}
{
}

CDocumentSection* CDMDocumentation::FindSection(std::uint32_t id)
{
    const auto found = std::ranges::find(m_sections, id, &CDocumentSection::id);
    // The pointer leads into the vector, so adding or removing sections can invalidate it.
    return found == m_sections.end() ? nullptr : &*found;
}

bool CDMDocumentation::AddSection(std::uint32_t id, const Text& name)
{
    if (FindSection(id)) return false;
    m_sections.push_back({.id = id, .name = name});
    return true;
}

bool CDMDocumentation::RemoveSection(std::uint32_t id)
{
    return std::erase_if(m_sections, [=](const CDocumentSection& section) { return section.id == id; }) > 0;
}
