// Provides the translated strings of a user interface, such as labels and messages. The strings come from the DTM.
#pragma once

#include "fdt/IDTMBaseServices.h"
#include "fdt/IDTMInfoAccess.h"
#include "platform/ComPtr.h"

class CTextProvider
{
public:
    void SetInfoAccess(ComPtr<IDTMInfoAccess> dtm) { m_infoAccess = std::move(dtm); }
    void SetBaseServices(ComPtr<IDTMBaseServices> dtm) { m_baseServices = std::move(dtm); }

    // Returns the DTM's text for `key`. If the DTM has no such text, the first function returns "##" followed by the
    // key, and the second function returns `english`.
    Text GetText(std::u16string_view key) const;
    Text GetText(std::u16string_view key, std::u16string_view english) const;

    Text GetTextById(int id) const; // Uses the key "UI_TEXT_<id>".

    Text TranslateName(std::u16string_view name) const; // Returns `name` itself if the DTM has no translation.

private:
    Text RequestTextFromDtm(std::u16string_view key) const;

    ComPtr<IDTMInfoAccess> m_infoAccess;
    ComPtr<IDTMBaseServices> m_baseServices;
};
