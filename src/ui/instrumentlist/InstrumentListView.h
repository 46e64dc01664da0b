// Lists the instruments behind the multiplexer, with their channels, tags and manufacturers.
#pragma once

#include "ui/framework/views/ApplicationViewBase.h"

class CSortedList;

class CInstrumentListView final : public CApplicationViewBase
{
public:
    explicit CInstrumentListView(const CTextProvider& texts);

    // Shows the instruments listed in `document`. An empty `document` clears the list. If the XML is invalid, clears
    // the list and returns false.
    bool LoadInstrumentList(std::u16string_view document);

private:
    CSortedList* const m_list;
};
