/*
 * Shows one line of text directly above a progress bar, and places both by hand each time the view
 * is resized.
 */
#include "ui/online/ConsistencyView.h"

#include "ui/framework/QtText.h"

#include <QProgressBar>

CConsistencyView::CConsistencyView()
    : m_status(CreatePlainTextLabel(&GetContentWidget())),
      m_progressBar(new QProgressBar(&GetContentWidget()))
{
    m_progressBar->setTextVisible(false);
    m_progressBar->setValue(0);
}

void CConsistencyView::SetStatusText(std::u16string_view text) { m_status->setText(ToQt(text)); }
void CConsistencyView::SetProgress(int percent) { m_progressBar->setValue(percent); }

void CConsistencyView::resizeEvent(QResizeEvent* event)
{
    constexpr int c_margin = 20, c_height = 20;
    CApplicationViewBase::resizeEvent(event);
    const QSize room = viewport()->size();
    // In a viewport of 400 by 300, the bar gets x 20, y 140 and width 360, and the text line
    // starts at y 120.
    m_progressBar->setGeometry(c_margin, (room.height() - c_height) / 2, room.width() - 2 * c_margin, c_height);
    m_status->setGeometry(m_progressBar->geometry().translated(0, -c_height));
}
