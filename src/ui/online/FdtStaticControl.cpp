/*
 * Shows the heading by passing the label and the enabled state on to a CGradientStaticT child.
 * CreateControl() makes that child, so it must run before the other two methods.
 */
#include "ui/online/FdtStaticControl.h"

#include "ui/framework/QtText.h"
#include "ui/online/GradientStatic.h"

CFdtStaticControl::CFdtStaticControl(int controlId, IApplicationView& view, CUIController* controller)
    : CFdtControlBase(controlId, view, controller, false)
{
}

void CFdtStaticControl::CreateControl()
{
    resize(400, 20);
    m_bar = new CGradientStaticT(this);
    // Uses the size that was set above, so the control must be resized first.
    m_bar->resize(size());
    m_bar->SetColors(QColor(32, 151, 64), QColor(140, 200, 90));
}

void CFdtStaticControl::SetLabel(std::u16string_view text) { m_bar->SetText(ToQt(text)); }
void CFdtStaticControl::SetInputEnabled(bool enabled) { m_bar->setEnabled(enabled); }
