/*
 * Shows the phase and percentage of a search, and turns an attempt to close the dialog into a
 * request to cancel. ShowPhase stores each phase and displays its text. The cancel callback does
 * not close the dialog: it stays open until its owner reports 100 percent or calls
 * ShowPhaseAndClose. Only after a failed start does the user close it directly.
 */
#include "ui/instrumentlist/InstruListProgressDlg.h"

#include "ui/framework/Metrics.h"
#include "ui/framework/PushButton.h"
#include "ui/framework/QtText.h"
#include "ui/framework/TextProvider.h"

#include <QProgressBar>
#include <QVBoxLayout>

namespace {

struct PhaseText
{
    std::u16string_view key;
    std::u16string_view english;
};
constexpr PhaseText c_texts[] = {
    // Indexed by CInstruListProgressDlg::SearchPhase.
    {u"INSTRUMENT_LIST_PROGRESS_DESC_START", u"Started refreshing"},
    {u"INSTRUMENT_LIST_PROGRESS_DESC_IN_PROGRESS", u"Refreshing..."},
    {u"INSTRUMENT_LIST_PROGRESS_DESC_FAILED", u"Failed to refresh the Instrument List!"},
    {u"INSTRUMENT_LIST_PROGRESS_DESC_CANCEL", u"Canceling..."},
    {u"INSTRUMENT_LIST_PROGRESS_DESC_FINISHED", u"Finished"},
    {u"INSTRUMENT_LIST_PROGRESS_DESC_CANCELLED", u"Cancelled"},
};

} // namespace

// Keeps a reference to `texts`, which must therefore outlive the dialog.
CInstruListProgressDlg::CInstruListProgressDlg(const CTextProvider& texts, std::function<void()> cancel)
    : m_texts(texts),
      m_onCancel(std::move(cancel)),
      m_text(CreatePlainTextLabel(this)),
      m_bar(new QProgressBar(this)),
      m_cancelButton(new PushButton(this))
{
    SetDefaultFontSize(*this);
    setWindowTitle(ToQt(texts.GetText(u"INSTRUMENT_LIST_PROGRESS_DLG_CAPTION", u"Refresh the Instrument List")));
    // The rectangles are in dialog units, and only the distances between them go into the layout.
    // The label is 20 - 8 = 12 units high, its indent is 9 - 7 = 2 units, and the space above the
    // button is 37 - 20 - 13 = 4 units, each converted to pixels.
    constexpr QRect text = DialogUnitsToPixels(9, 8, 269, 8), bar = DialogUnitsToPixels(7, 20, 272, 13),
                    button = DialogUnitsToPixels(109, 37, 68, 18);
    m_text->setFixedHeight(bar.y() - text.y());
    m_text->setAlignment(Qt::AlignTop);
    m_text->setIndent(text.x() - bar.x());
    m_bar->setRange(0, 100);
    m_bar->setValue(0);
    m_bar->setAlignment(Qt::AlignCenter);
    m_bar->setFixedHeight(bar.height());
    m_bar->setMinimumWidth(bar.width());
    m_cancelButton->setText(EscapeButtonText(texts.GetText(u"BUTTON_CANCEL", u"Cancel")));
    m_cancelButton->setMinimumSize(button.size());
    connect(m_cancelButton, &QPushButton::clicked, this, [this] { reject(); });

    auto* layout = new QVBoxLayout(this);
    layout->setSizeConstraint(QLayout::SetFixedSize); // Makes the dialog just large enough for its text.
    layout->setContentsMargins(bar.x(), text.y(), bar.x(), bar.x());
    layout->setSpacing(0);
    layout->addWidget(m_text);
    layout->addWidget(m_bar);
    layout->addSpacing(button.y() - bar.y() - bar.height());
    layout->addWidget(m_cancelButton, 0, Qt::AlignHCenter);
    ShowPhase(Started);
}

void CInstruListProgressDlg::ShowPhase(SearchPhase phase)
{
    m_phase = phase;
    // The phase is the index, so Failed, with the value 2, selects the third text. A new phase
    // needs an entry at the same position in the table.
    m_text->setText(ToQt(m_texts.GetText(c_texts[phase].key, c_texts[phase].english)));
}

void CInstruListProgressDlg::SetProgress(int percent, SearchPhase phase)
{
    ShowPhase(phase);
    m_bar->setValue(percent);
    // Only exactly 100 closes the dialog, so a lower value can accompany a message that should
    // stay visible.
    if (percent == 100) done(0);
}

void CInstruListProgressDlg::ShowPhaseAndClose(SearchPhase phase)
{
    ShowPhase(phase);
    done(0);
}

// After a failed start there is nothing to cancel, so the dialog just closes. While a cancellation
// is pending, further attempts are ignored, so the callback is not called twice.
void CInstruListProgressDlg::reject()
{
    if (m_phase == Failed) return done(0);
    if (IsCancelling()) return;
    // Set the phase before the callback. If the callback leads to a final phase at once, this text
    // does not overwrite it.
    ShowPhase(Cancelling);
    m_cancelButton->setEnabled(false);
    m_onCancel();
}
