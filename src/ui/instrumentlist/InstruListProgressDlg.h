// Shows the progress of a search for instruments, and lets the user cancel the search.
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
    enum SearchPhase : int
    {
        Started,
        InProgress,
        Failed, // The search could not be started. The dialog stays open until the user closes it.
        Cancelling,
        Finished,
        Cancelled
    };

    CInstruListProgressDlg(const CTextProvider& texts, std::function<void()> cancel);

    bool IsCancelling() const { return m_phase == Cancelling; }
    void SetProgress(int percent, SearchPhase phase); // Closes the dialog at 100 percent.
    void ShowPhaseAndClose(SearchPhase phase);

private:
    void ShowPhase(SearchPhase phase);
    void reject() override; // Called by the Cancel button, the Esc key and the window's close button.

    const CTextProvider& m_texts;
    const std::function<void()> m_onCancel;
    SearchPhase m_phase = Started;
    QLabel* const m_text;
    QProgressBar* const m_bar;
    QPushButton* const m_cancelButton;
};
