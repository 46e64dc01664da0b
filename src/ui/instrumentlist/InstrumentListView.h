// The instruments behind the multiplexer, a row for each.
#pragma once

#include "ui/framework/views/ApplicationViewBase.h"

class CSortedList;

class CInstrumentListView final : public CApplicationViewBase
{
public:
    explicit CInstrumentListView(const CTextProvider& texts);

    // Shows the instruments of an InstrumentList document, in its order. False if it cannot be read: then there are
    // none.
    bool LoadInstrumentList(std::u16string_view document);

private:
    CSortedList* const m_list;
};
