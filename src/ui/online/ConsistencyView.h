// The page that is shown during the checks: a line of text, and below it how far they are.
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
    QProgressBar* m_bar;
};
