// Shows how far the search for instruments is, and lets the user cancel it. The dialog ends when the DTM says that the
// search has.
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
    enum Moment : int // Each has a text.
    {
        Started,
        InProgress,
        Failed, // There is no search that could end: the user closes the dialog.
        Cancelling,
        Finished,
        Cancelled
    };

    CInstruListProgressDlg(const CTextProvider& texts, std::function<void()> cancel);

    bool IsCancelling() const { return m_moment == Cancelling; }
    void SetProgress(int percent, Moment moment); // 100 ends the dialog.
    void End(Moment moment);

private:
    void Show(Moment moment);
    void reject() override; // Cancel, Esc and the close box.

    const CTextProvider& m_texts;
    const std::function<void()> m_cancel;
    Moment m_moment = Started;
    QLabel* const m_text;
    QProgressBar* const m_bar;
    QPushButton* const m_cancelButton;
};
