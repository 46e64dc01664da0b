// Lists the instruments behind the multiplexer, with their channels, tags and manufacturers.
#pragma once

#include "ui/framework/views/ApplicationViewBase.h"

class CSortedList;

class CInstrumentListView final : public CApplicationViewBase
{
public:
    explicit CInstrumentListView(const CTextProvider& texts);

    // Replaces the displayed list. `document` can be empty. Returns false if the XML is invalid.
    bool LoadInstrumentList(std::u16string_view document);

private:
    CSortedList* const m_list;
};
