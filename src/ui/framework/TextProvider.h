// The texts of a user interface. The DTM knows them by their keys, in the user's language; the framework's own have a
// number and an English default, too.
#pragma once

#include "fdt/IDTMBaseServices.h"
#include "fdt/IDTMInfoAccess.h"
#include "platform/ComPtr.h"

class CTextProvider
{
public:
    // Whom to ask. The first one is asked if both are there.
    void SetInfoAccess(ComPtr<IDTMInfoAccess> dtm) { m_infoAccess = std::move(dtm); }
    void SetBaseServices(ComPtr<IDTMBaseServices> dtm) { m_baseServices = std::move(dtm); }

    Text GetText(std::u16string_view key) const; // "##" and the key if the DTM does not know it.
    Text GetText(std::u16string_view key, std::u16string_view english) const; // That if the DTM has no text.
    Text GetTextById(int id) const;                                           // Key "UI_TEXT_" and the number.
    Text TranslateName(std::u16string_view key) const; // The key itself if the DTM does not know it.

private:
    Text AskDtm(std::u16string_view key) const;

    ComPtr<IDTMInfoAccess> m_infoAccess;
    ComPtr<IDTMBaseServices> m_baseServices;
};
