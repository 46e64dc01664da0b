// A view with several pages and a tab for each page. CUIController treats the pages as one view.
#pragma once

#include "ui/framework/views/ApplicationViewBase.h"
#include "ui/framework/views/TabbedControl.h"

class CGenericTabbedPage final : public CApplicationViewBase
{
};

class CGenericTabbedApplicationView final : public QWidget, public IApplicationView
{
public:
    CGenericTabbedApplicationView();

    void SetViewId(int id) { m_viewId = id; }
    void SetLabelWidth(int pixels) { m_labelWidth = pixels; } // Affects only pages that are created later.
    void AddPage(std::u16string_view caption, IApplicationView* page) { m_tabbedControl->AddPage(caption, page); }

    int GetViewId() const override { return m_viewId; }
    QWidget* GetWindow() override { return this; }
    bool IsActive() const override { return m_isActive; }
    void OnActivate() override;
    void OnDeactivate() override;
    void SetUIController(CUIController* controller) override;
    void UpdateControlStates() override;

    // These calls are passed on to the selected page.
    void UpdateControlData(std::u16string_view xml) override;
    void UpdateUI(std::int32_t notificationCode, std::u16string_view notificationText) override;
    Text GetControlsXml() const override;

    // The pages handle their own tooltips and state, so these functions do nothing.
    void AddToolTip(QWidget&, std::u16string_view) override {}
    void RemoveToolTip(QWidget&) override {}
    void UpdateViewState() override {}
    int GetViewState() const override { return 0; }

    int GetLabelWidth() const override { return m_labelWidth; }

private:
    void resizeEvent(QResizeEvent*) override { m_tabbedControl->resize(size()); }

    // Activates the new page and sends a CViewActivatedEvent with its view id.
    void OnTabChanged(IApplicationView* newPage, IApplicationView* oldPage);

    CUIController* m_controller = nullptr;
    bool m_isActive = false;
    int m_viewId = 0;
    int m_labelWidth = 200;
    CTabbedControl* const m_tabbedControl;
};
