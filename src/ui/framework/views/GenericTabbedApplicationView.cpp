/*
 * Combines several pages into a single view. Tab changes and the activation or deactivation of the
 * whole view all go through OnTabChanged, which stops the old page, starts the new one and reports
 * it to the controller. The controller pointer and control state updates go to every page, while
 * data, notifications and XML requests concern only the current page.
 */
#include "ui/framework/views/GenericTabbedApplicationView.h"

#include "ui/framework/QtText.h"
#include "ui/framework/UIController.h"
#include "ui/framework/UIEvents.h"

CGenericTabbedApplicationView::CGenericTabbedApplicationView()
    : m_tabbedControl(new CTabbedControl(
          [this](IApplicationView* newPage, IApplicationView* oldPage) { OnTabChanged(newPage, oldPage); }))
{
    SetDefaultFontSize(*this);
    m_tabbedControl->setParent(this);
}

void CGenericTabbedApplicationView::OnActivate()
{
    m_isActive = true;
    // Null as the old page means that no page is deactivated here.
    OnTabChanged(m_tabbedControl->GetCurrentPage(), nullptr);
}

void CGenericTabbedApplicationView::OnDeactivate()
{
    m_isActive = false;
    // Without a new page, OnTabChanged returns after the deactivation and sends no event.
    OnTabChanged(nullptr, m_tabbedControl->GetCurrentPage());
}

void CGenericTabbedApplicationView::OnTabChanged(IApplicationView* newPage, IApplicationView* oldPage)
{
    if (oldPage) oldPage->OnDeactivate();
    if (!newPage) return;
    newPage->OnActivate();
    // The event carries the id of the page, not of the container, and follows the activation of
    // the page.
    CViewActivatedEvent activated(newPage->GetViewId());
    if (m_controller) m_controller->FireEvent(activated);
}

void CGenericTabbedApplicationView::SetUIController(CUIController* controller)
{
    m_controller = controller;
    for (IApplicationView* page : m_tabbedControl->GetPages())
        page->SetUIController(controller);
}

void CGenericTabbedApplicationView::UpdateControlStates()
{
    for (IApplicationView* page : m_tabbedControl->GetPages())
        page->UpdateControlStates();
}

void CGenericTabbedApplicationView::UpdateControlData(std::u16string_view xml)
{
    if (IApplicationView* page = m_tabbedControl->GetCurrentPage()) page->UpdateControlData(xml);
}

void CGenericTabbedApplicationView::UpdateUI(std::int32_t notificationCode, std::u16string_view notificationText)
{
    if (IApplicationView* page = m_tabbedControl->GetCurrentPage()) page->UpdateUI(notificationCode, notificationText);
}

Text CGenericTabbedApplicationView::GetControlsXml() const
{
    const IApplicationView* page = m_tabbedControl->GetCurrentPage();
    return page ? page->GetControlsXml() : Text();
}
