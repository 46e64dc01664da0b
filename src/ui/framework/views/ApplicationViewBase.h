// The base class of most views. A view is a scrollable page of a user interface.
#pragma once

#include "ui/framework/views/IApplicationView.h"
#include "ui/framework/views/IApplicationViewLayout.h"

#include <QScrollArea>

#include <map>

class CFdtControlBase;
class CTextProvider;

class CApplicationViewBase : public QScrollArea, public IApplicationView, public IApplicationViewLayout
{
public:
    CApplicationViewBase();
    ~CApplicationViewBase() override;

    virtual void SetViewId(int id) { m_viewId = id; }
    void SetTextResource(const CTextProvider* texts) { m_texts = texts; }
    void SetHelpContextId(int id) { m_helpContextId = id; }   // The help topic that the F1 key opens.
    void SetLabelWidth(int pixels) { m_labelWidth = pixels; } // Affects only controls that are created later.

    // Takes ownership of the control. Deletes the control if its id is already in use.
    void AddControl(std::unique_ptr<CFdtControlBase> control);

    int GetViewId() const override { return m_viewId; }
    QWidget* GetWindow() override { return this; }
    bool IsActive() const override { return m_isActive; }
    void OnActivate() override { m_isActive = true; }
    void OnDeactivate() override { m_isActive = false; }
    void UpdateControlData(std::u16string_view xml) override;
    void UpdateUI(std::int32_t notificationCode, std::u16string_view notificationText) override;
    void UpdateControlStates() override;
    void SetUIController(CUIController* controller) override { m_controller = controller; }
    void AddToolTip(QWidget& child, std::u16string_view text) override;
    void RemoveToolTip(QWidget& child) override;
    void UpdateViewState() override;
    int GetViewState() const override { return m_worstControlState; }
    Text GetControlsXml() const override;
    int GetLabelWidth() const override { return m_labelWidth; }

    ILayoutManager* GetLayoutManager() const override { return m_layoutManager.get(); }
    void SetLayoutManager(std::unique_ptr<ILayoutManager> manager) override;
    void SetContentSize(QSize size) override;

protected:
    CUIController* GetUIController() const { return m_controller; }  // Null once the view has been removed.
    const CTextProvider* GetTextResource() const { return m_texts; } // May be null.
    QWidget& GetContentWidget() const { return *widget(); }          // The widget that scrolls. Contains all controls.

private:
    void UpdateLayoutKeepingScrollPosition();
    void keyPressEvent(QKeyEvent* event) override;

    CUIController* m_controller = nullptr;
    int m_viewId = 0;
    int m_helpContextId = 0;
    std::unique_ptr<ILayoutManager> m_layoutManager;
    const CTextProvider* m_texts = nullptr;
    std::map<int, CFdtControlBase*> m_controls; // The key is the control id. The content widget owns the controls.
    bool m_isActive = false;
    int m_worstControlState = 0;
    int m_labelWidth = 200;
};
