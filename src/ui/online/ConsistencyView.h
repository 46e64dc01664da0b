// The progress page of the device checks: a line of text with a progress bar below it.
#pragma once

#include "ui/framework/views/ApplicationViewBase.h"

class QLabel;
class QProgressBar;

class CConsistencyView final : public CApplicationViewBase
{
public:
    CConsistencyView();

    void SetStatusText(std::u16string_view text);
    void SetProgress(int percent);

private:
    void resizeEvent(QResizeEvent* event) override;

    QLabel* m_status;
    QProgressBar* m_progressBar;
};
