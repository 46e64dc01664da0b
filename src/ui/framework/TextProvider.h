// Provides the texts of a user interface in the language of the user. Each text has a key, which the DTM translates.
// Texts of the framework itself also have an id and an English default text.
#pragma once

#include "fdt/IDTMBaseServices.h"
#include "fdt/IDTMInfoAccess.h"
#include "platform/ComPtr.h"

class CTextProvider
{
public:
    // Set the interface that is used to request texts from the DTM. If both are set, IDTMInfoAccess is used.
    void SetInfoAccess(ComPtr<IDTMInfoAccess> dtm) { m_infoAccess = std::move(dtm); }
    void SetBaseServices(ComPtr<IDTMBaseServices> dtm) { m_baseServices = std::move(dtm); }

    // Returns the text with this key. If the DTM has no such text, returns `english`, or "##" followed by the key if
    // the caller has not passed `english`.
    Text GetText(std::u16string_view key) const;
    Text GetText(std::u16string_view key, std::u16string_view english) const;

    // Returns the text with the key "UI_TEXT_<id>", or the English default text if the DTM has no such text.
    Text GetTextById(int id) const;

    Text TranslateName(std::u16string_view key) const; // Returns the key itself if the DTM has no text for it.

private:
    Text RequestTextFromDtm(std::u16string_view key) const;

    ComPtr<IDTMInfoAccess> m_infoAccess;
    ComPtr<IDTMBaseServices> m_baseServices;
};
