/*
 * Stacks buttons in one container widget, which serves as the input part of the control's row and
 * is enabled or disabled as a whole.
 */
#include "ui/framework/controls/ButtonColumnControl.h"

#include <QAbstractButton>

#include <algorithm>

static constexpr int c_gap = 10;

ButtonColumnControl::ButtonColumnControl(int controlId, IApplicationView& view, CUIController* controller,
                                         bool hasStateToolTips)
    : CFdtControlBase(controlId, view, controller, hasStateToolTips)
{
    m_controlWidth = 160;
    m_controlHeight = 16;
    m_unitWidth = 0;
}

void ButtonColumnControl::CreateButtonColumn(const std::vector<QAbstractButton*>& buttons)
{
    m_buttonColumn = new QWidget;
    CreateRow(m_buttonColumn);
    QSize size(0, 0);
    for (QAbstractButton* button : buttons) {
        // The gap goes only between buttons: with a height of 16, three buttons start at 0, 26 and
        // 52, and the column is 68 high.
        const int top = size.isEmpty() ? 0 : size.height() + c_gap;
        button->setParent(m_buttonColumn);
        button->setGeometry(0, top, std::max(m_controlWidth, button->sizeHint().width()), m_controlHeight);
        size = {std::max(size.width(), button->width()), top + m_controlHeight};
    }
    ResizeInput(size);
}

// Qt passes the state on to the child buttons. CreateButtonColumn() must have run, because the
// pointer is null before.
void ButtonColumnControl::SetInputEnabled(bool enabled) { m_buttonColumn->setEnabled(enabled); }
