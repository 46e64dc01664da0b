/*
 * Wraps a push button whose tooltip, enabled state and label come from XML, and fires a
 * CCommandEvent through the controller on each click. CreateControl() must run first, because the
 * other methods use m_button without checking it.
 */
#include "ui/framework/controls/FdtButtonControl.h"

#include "ui/framework/PushButton.h"
#include "ui/framework/QtText.h"
#include "ui/framework/UIController.h"

#include <algorithm>

// The padding on each side of the label, in pixels. Used only if the label does not fit the default button width.
static constexpr int c_margin = 6;

CFdtButtonControl::CFdtButtonControl(int controlId, IApplicationView& view, CUIController* controller)
    : CFdtControlBase(controlId, view, controller, false)
{
    m_controlWidth = controller ? controller->GetLayoutOptions().buttonWidth : 180;
    m_controlHeight = 28;
}

void CFdtButtonControl::CreateControl()
{
    m_button = new PushButton(this);
    connect(m_button, &QPushButton::clicked, this, [this] { OnClicked(); });
    // Gives the button its default size even if no label ever arrives.
    SetLabel({});
}

void CFdtButtonControl::SetLabel(std::u16string_view text)
{
    m_button->setText(EscapeButtonText(text));
    // With a control width of 180, a size hint of 170 gives max(180, 182) = 182 pixels, and a hint
    // of 100 gives 180.
    m_button->resize(std::max(m_controlWidth, m_button->sizeHint().width() + 2 * c_margin), m_controlHeight);
    resize(m_button->size());
}

void CFdtButtonControl::UpdateFromXml(const XmlNode& element)
{
    UpdateTooltipFromXml(element, m_button);
    UpdateEnabledFromXml(element);
    UpdateLabelFromXml(element);
}

void CFdtButtonControl::SetInputEnabled(bool enabled) { m_button->setEnabled(enabled); }

void CFdtButtonControl::OnClicked()
{
    CCommandEvent event(GetViewId(), GetControlId(), GetTag());
    // Without a controller, a click has no effect.
    if (CUIController* controller = GetUIController()) controller->FireEvent(event);
}
