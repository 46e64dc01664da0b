// Provides the texts of a user interface. The DTM translates a key into a text in the user's language. The texts of the
// framework itself also have an id and an English default text.
#pragma once

#include "fdt/IDTMBaseServices.h"
#include "fdt/IDTMInfoAccess.h"
#include "platform/ComPtr.h"

class CTextProvider
{
public:
    // Set the interface through which the DTM is called. If both are set, IDTMInfoAccess is used.
    void SetInfoAccess(ComPtr<IDTMInfoAccess> dtm) { m_infoAccess = std::move(dtm); }
    void SetBaseServices(ComPtr<IDTMBaseServices> dtm) { m_baseServices = std::move(dtm); }

    // If the DTM has no text with this key, returns `english`, or "##" followed by the key if `english` is not passed.
    Text GetText(std::u16string_view key) const;
    Text GetText(std::u16string_view key, std::u16string_view english) const;

    // Returns the text whose key is "UI_TEXT_" followed by the id. If the DTM has no such text, returns the English
    // default text.
    Text GetTextById(int id) const;

    Text TranslateName(std::u16string_view key) const; // Returns the key itself if the DTM has no text for it.

private:
    Text RequestText(std::u16string_view key) const;

    ComPtr<IDTMInfoAccess> m_infoAccess;
    ComPtr<IDTMBaseServices> m_baseServices;
};
