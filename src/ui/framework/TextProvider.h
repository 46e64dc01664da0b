// Provides the translated strings of a user interface, such as labels and messages. The strings come from the DTM.
#pragma once

#include "fdt/IDTMBaseServices.h"
#include "fdt/IDTMInfoAccess.h"
#include "platform/ComPtr.h"

class CTextProvider
{
public:
    // The strings are read from the DTM through one of these interfaces. If both are set, IDTMInfoAccess is used.
    void SetInfoAccess(ComPtr<IDTMInfoAccess> dtm) { m_infoAccess = std::move(dtm); }
    void SetBaseServices(ComPtr<IDTMBaseServices> dtm) { m_baseServices = std::move(dtm); }

    // Returns the DTM's text for `key`, or "##" followed by the key if the DTM has no such text.
    Text GetText(std::u16string_view key) const;

    // Returns the DTM's text for `key`, or `english` if the DTM has no such text.
    Text GetText(std::u16string_view key, std::u16string_view english) const;

    // Returns the text with the key "UI_TEXT_<id>", or the English default text if the DTM has no such text.
    Text GetTextById(int id) const;

    Text TranslateName(std::u16string_view name) const; // Returns `name` itself if the DTM has no translation.

private:
    Text RequestTextFromDtm(std::u16string_view key) const;

    ComPtr<IDTMInfoAccess> m_infoAccess;
    ComPtr<IDTMBaseServices> m_baseServices;
};
