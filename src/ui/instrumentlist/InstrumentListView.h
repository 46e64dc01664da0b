// Lists the instruments behind the multiplexer, with their channels, tags and manufacturers.
#pragma once

#include "ui/framework/views/ApplicationViewBase.h"

class CSortedList;

class CInstrumentListView final : public CApplicationViewBase
{
public:
    explicit CInstrumentListView(const CTextProvider& texts);

    // Shows the instruments in an InstrumentList document, in document order. If the document is not valid XML, clears
    // the list and returns false.
    bool LoadInstrumentList(std::u16string_view document);

private:
    CSortedList* const m_list;
};
