#include "ui/framework/views/ApplicationViewBase.h"

#include "platform/Numbers.h"
#include "ui/framework/QtText.h"
#include "ui/framework/UIController.h"
#include "ui/framework/controls/FdtControlBase.h"
#include "ui/framework/views/GlobalUtilities.h"
#include "ui/framework/views/ILayoutManager.h"

#include <QKeyEvent>
#include <QScrollBar>

#include <algorithm>

CApplicationViewBase::CApplicationViewBase()
{
    SetDefaultFontSize(*this);
    setFrameShape(QFrame::NoFrame);
    setFocusPolicy(Qt::NoFocus); // The controls receive the focus, not the view.
    setWidget(new QWidget);
    setWidgetResizable(true); // The content fills the view until SetContentSize() gives it a fixed size.
}
CApplicationViewBase::~CApplicationViewBase() = default;

void CApplicationViewBase::AddControl(std::unique_ptr<CFdtControlBase> control)
{
    if (!control || !m_controls.emplace(control->GetControlId(), control.get()).second) return;
    CFdtControlBase* added = control.release();
    // setParent() hides the control, so show it again unless the caller has hidden it. Do not rely on isHidden()
    // alone: it also returns true for a new widget that was never hidden.
    const bool isHidden = added->testAttribute(Qt::WA_WState_ExplicitShowHide) && added->isHidden();
    added->setParent(&GetContentWidget());
    added->setHidden(isHidden);
    if (m_layoutManager) m_layoutManager->AddItem(added);
    added->SetViewId(m_viewId);
}

void CApplicationViewBase::UpdateControlData(std::u16string_view xml)
{
    const XmlDocument document = CGlobalUtilities::LoadXml(xml);
    if (!document) return;
    bool haveNewSizes = false;
    for (const auto& [id, control] : m_controls)
        if (const XmlNode element = document.SelectOne(u"//ControlData[@tag={}]", {control->GetTag()})) {
            const QSize size = control->size();
            control->UpdateFromXml(element);
            haveNewSizes = haveNewSizes || control->size() != size;
        }
    if (haveNewSizes && m_layoutManager) UpdateLayoutKeepingScrollPosition();
}

// DoLayout() scrolls to the top, so return to the old scroll position afterwards.
void CApplicationViewBase::UpdateLayoutKeepingScrollPosition()
{
    const QPoint scrollPosition(horizontalScrollBar()->value(), verticalScrollBar()->value());
    m_layoutManager->DoLayout();
    horizontalScrollBar()->setValue(scrollPosition.x());
    verticalScrollBar()->setValue(scrollPosition.y());
}

void CApplicationViewBase::UpdateUI(std::int32_t, std::u16string_view) {}

void CApplicationViewBase::UpdateControlStates()
{
    for (const auto& [id, control] : m_controls)
        control->UpdateEditState();
}

void CApplicationViewBase::AddToolTip(QWidget& child, std::u16string_view text) { SetToolTip(child, text); }
void CApplicationViewBase::RemoveToolTip(QWidget& child) { SetToolTip(child, {}); }

void CApplicationViewBase::UpdateViewState()
{
    if (!m_controller) return;
    int worst = 0;
    for (const auto& [id, control] : m_controls)
        worst = std::max(worst, control->GetState());
    if (std::exchange(m_worstControlState, worst) != worst) m_controller->SetViewState(m_viewId, worst);
}

Text CApplicationViewBase::GetControlsXml() const
{
    Text xml = u"<ListOfControls id=\"" + NumberToText(static_cast<std::uint32_t>(m_viewId)) + u"\">";
    for (const auto& [id, control] : m_controls)
        xml += u"<Control tag=\"" + EscapeXml(control->GetTag()) + u"\"/>";
    return xml + u"</ListOfControls>";
}

void CApplicationViewBase::SetLayoutManager(std::unique_ptr<ILayoutManager> manager)
{
    m_layoutManager = std::move(manager);
}

void CApplicationViewBase::SetContentSize(QSize size)
{
    setWidgetResizable(false);
    GetContentWidget().resize(size);
    horizontalScrollBar()->setValue(0);
    verticalScrollBar()->setValue(0);
}

void CApplicationViewBase::keyPressEvent(QKeyEvent* event)
{
    if (event->key() != Qt::Key_F1 || !m_controller) return QScrollArea::keyPressEvent(event);
    m_controller->OnHelp(m_viewId, m_helpContextId);
}
