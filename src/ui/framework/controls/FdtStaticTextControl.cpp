/*
 * Shows text in a word-wrapped label of fixed width. CreateControl() must run before SetLabel(),
 * which needs the label and resizes the control to fit each new text.
 */
#include "ui/framework/controls/FdtStaticTextControl.h"

#include "ui/framework/QtText.h"

#include <algorithm>

CFdtStaticTextControl::CFdtStaticTextControl(int controlId, IApplicationView& view, CUIController* controller)
    : CFdtControlBase(controlId, view, controller, false)
{
    m_controlWidth = 400;
    m_controlHeight = 20;
}

void CFdtStaticTextControl::CreateControl()
{
    m_text = CreatePlainTextLabel(this);
    m_text->setWordWrap(true);
    m_text->setAlignment(Qt::AlignTop | Qt::AlignLeft);
    SetLabel({});
}

void CFdtStaticTextControl::SetLabel(std::u16string_view text)
{
    m_text->setText(ToQt(text));
    // With the default sizes, text that needs 55 pixels gets 400 x 55, and an empty text still
    // keeps the minimum height.
    m_text->resize(m_controlWidth, std::max(m_controlHeight, m_text->heightForWidth(m_controlWidth)));
    resize(m_text->size());
}

Text CFdtStaticTextControl::GetText() const { return m_text ? FromQt(m_text->text()) : Text(); }
