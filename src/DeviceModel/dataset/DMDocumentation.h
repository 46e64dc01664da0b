// What one documentation lists: parameters, in sections.
#pragma once

#include "platform/Text.h"

#include <cstdint>
#include <optional>
#include <vector>

struct CDocumentSection
{
    std::uint32_t id = 0;
    Text name{};
    std::vector<std::uint32_t> parameters{};
};

class CDMDocumentation
{
public:
    // With a store it has the values of that store, and the order of a user interface.
    CDMDocumentation(Text title, Text rootName, std::optional<std::uint32_t> store);

    const Text& GetTitle() const { return m_title; }
    std::optional<std::uint32_t> GetStore() const { return m_store; }
    const std::vector<CDocumentSection>& GetSections() const { return m_sections; } // In the order of their creation.

    CDocumentSection* FindSection(std::uint32_t id); // Null if there is none.
    bool AddSection(std::uint32_t id, const Text& name);
    bool RemoveSection(std::uint32_t id);

private:
    const Text m_title;
    const std::optional<std::uint32_t> m_store;
    std::vector<CDocumentSection> m_sections;
};
