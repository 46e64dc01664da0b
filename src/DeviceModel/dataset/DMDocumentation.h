// The contents of a printed document: its parameters, grouped into sections.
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
    // If `store` is set, the document lists the parameters that the user interface shows, with their values from
    // `store`. The sections of this object are then ignored.
    CDMDocumentation(Text title, Text rootName, std::optional<std::uint32_t> store);

    const Text& GetTitle() const { return m_title; } // Plain text or a language key.
    std::optional<std::uint32_t> GetStoreId() const { return m_storeId; }
    const std::vector<CDocumentSection>& GetSections() const { return m_sections; }

    CDocumentSection* FindSection(std::uint32_t id); // Returns null if there is no such section.
    bool AddSection(std::uint32_t id, const Text& name);
    bool RemoveSection(std::uint32_t id);

private:
    const Text m_title;
    const std::optional<std::uint32_t> m_storeId;
    std::vector<CDocumentSection> m_sections;
};
