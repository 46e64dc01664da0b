/*
 * Turns an XML document into the rows of a sortable list. LoadInstrumentList replaces all rows at
 * once, and MakeRow fills one row from the attributes of an instrument. An attribute that is
 * missing becomes an empty cell.
 */
#include "ui/instrumentlist/InstrumentListView.h"

#include "platform/Numbers.h"
#include "platform/Xml.h"
#include "ui/framework/Metrics.h"
#include "ui/framework/QtText.h"
#include "ui/framework/TextProvider.h"
#include "ui/framework/views/SortedList.h"

#include <QVBoxLayout>

// Returns 0 if the text is not a number.
static int ToChannel(std::u16string_view text)
try {
    return ParseNumber<std::int32_t>(text);
} catch (...) {
    return 0;
}

static SortedRow* MakeRow(const XmlNode& instrument)
{
    auto* row = new SortedRow;
    // The number makes channel 10 follow channel 9, although the text "10" would sort before "9".
    // Channels without a valid number get 0 and so come before the positive ones.
    row->sortKey = ToChannel(instrument.AttributeValue(u"Channel").value_or(Text()));
    // The order must match the headers that the constructor passes to the list.
    constexpr const char16_t* c_attributes[] = {u"Channel", u"TAG", u"Manufacturer"};
    for (int column = 0; column < 3; ++column)
        row->setText(column, ToQt(instrument.AttributeValue(c_attributes[column]).value_or(Text())));
    return row;
}

CInstrumentListView::CInstrumentListView(const CTextProvider& texts)
    : m_list(new CSortedList(&GetContentWidget(), {texts.GetText(u"INSTRUMENT_LIST_CHANNEL", u"Channel"),
                                                   texts.GetText(u"INSTRUMENT_LIST_TAG", u"TAG"),
                                                   texts.GetText(u"INSTRUMENT_LIST_MANUFACTURER_ID", u"Manufacturer")}))
{
    m_list->setAccessibleName(ToQt(texts.GetText(u"INSTRUMENT_LIST", u"Instrument List")));
    auto* layout = new QVBoxLayout(&GetContentWidget());
    constexpr int side = HorizontalDialogUnitsToPixels(7), top = VerticalDialogUnitsToPixels(7);
    layout->setContentsMargins(side, top, side, top);
    layout->addWidget(m_list);
    // Focusing the view, as the edit model does before a refresh, thus focuses the list.
    setFocusProxy(m_list);
}

bool CInstrumentListView::LoadInstrumentList(std::u16string_view document)
{
    const XmlLoadResult list = LoadXml(document);
    // Deletes the old rows. The new ones appear in document order, because inserting them resets
    // the sorting.
    m_list->clear();
    if (list)
        for (const XmlNode& instrument : list.document.Select(u"/InstrumentList/Instrument"))
            m_list->addTopLevelItem(MakeRow(instrument));
    m_list->FitColumnWidths();
    return list || document.empty();
}
