// Shows the progress while the DTM searches for instruments. The user can cancel the search. The dialog closes when the
// DTM reports the end of the search.
#pragma once

#include "platform/Text.h"

#include <QDialog>

#include <functional>

class CTextProvider;
class QLabel;
class QProgressBar;
class QPushButton;

class CInstruListProgressDlg final : public QDialog
{
public:
    enum Phase : int // The dialog has a text for each of these values.
    {
        Started,
        InProgress,
        Failed, // The search could not be started. The user must close the dialog.
        Cancelling,
        Finished,
        Cancelled
    };

    CInstruListProgressDlg(const CTextProvider& texts, std::function<void()> cancel);

    bool IsCancelling() const { return m_phase == Cancelling; }
    void SetProgress(int percent, Phase phase); // Closes the dialog at 100 percent.
    void ShowPhaseAndClose(Phase phase);

private:
    void ShowPhase(Phase phase);
    void reject() override; // Called by the Cancel button, the Esc key and the close button of the window.

    const CTextProvider& m_texts;
    const std::function<void()> m_onCancel;
    Phase m_phase = Started;
    QLabel* const m_text;
    QProgressBar* const m_bar;
    QPushButton* const m_cancelButton;
};
