// Defines which parameters a printed document contains, and how they are grouped into sections.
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
    // If `store` is empty, the document contains the parameters in its sections. The first section has the id 0 and the
    // name `rootName`.
    //
    // If `store` is set, the document ignores its sections. It contains the parameters that the user interface of the
    // DTM function shows, in the same order, with their values in `store`.
    CDMDocumentation(Text title, Text rootName, std::optional<std::uint32_t> store);

    const Text& GetTitle() const { return m_title; }
    std::optional<std::uint32_t> GetStoreId() const { return m_storeId; }

    // Returns the sections in the order they were added.
    const std::vector<CDocumentSection>& GetSections() const { return m_sections; }

    CDocumentSection* FindSection(std::uint32_t id); // Returns null if there is no such section.
    bool AddSection(std::uint32_t id, const Text& name);
    bool RemoveSection(std::uint32_t id);

private:
    const Text m_title;
    const std::optional<std::uint32_t> m_storeId;
    std::vector<CDocumentSection> m_sections;
};
