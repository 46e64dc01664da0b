/*
 * Shows a bold heading and fills the rest of the row with a line. SetLabel() places both again for
 * each new text.
 */
#include "ui/framework/controls/FdtCaptionControl.h"

#include "ui/framework/QtText.h"
#include "ui/framework/UIController.h"

CFdtCaptionControl::CFdtCaptionControl(int controlId, IApplicationView& view, CUIController* controller)
    : CFdtControlBase(controlId, view, controller, false)
{
    m_controlWidth = controller ? controller->GetLayoutOptions().captionWidth : 450;
    m_controlHeight = 20;
}

void CFdtCaptionControl::CreateControl()
{
    QFont bold;
    bold.setBold(true);
    // Must come before SetLabel(), which measures the text with this font.
    setFont(bold);
    resize(m_controlWidth, m_controlHeight);
    m_text = CreatePlainTextLabel(this);
    m_text->resize(size());
    m_separator = new QFrame(this);
    m_separator->setFrameStyle(QFrame::HLine | QFrame::Sunken);
    SetLabel({});
}

void CFdtCaptionControl::SetLabel(std::u16string_view text)
{
    const int left = text.empty() ? 0 : GetTextWidth(Text(text) + u" ");
    m_text->setText(fontMetrics().elidedText(ToQt(text), Qt::ElideRight, width()));
    // If the text with its space is 100 pixels wide and the control 450, the line runs from 102 to
    // 448.
    m_separator->setGeometry(left + 2, 0, width() - left - 4, height());
    m_separator->setVisible(left + 4 < width());
}
