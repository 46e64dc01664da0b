// A view is one page of a user interface. This interface is used by the controller and by the controls in the view. The
// view is deleted together with the widget that GetWindow returns. In most implementations, this widget is the view
// itself.
#pragma once

#include "platform/Text.h"

#include <cstdint>

class CUIController;
class QWidget;

class IApplicationView
{
public:
    virtual int GetViewId() const = 0;
    virtual QWidget* GetWindow() = 0; // Also the initial parent of new controls.

    virtual bool IsActive() const = 0; // Returns true if this view is currently shown.
    virtual void OnActivate() = 0;
    virtual void OnDeactivate() = 0;

    virtual void UpdateControlData(std::u16string_view xml) = 0;            // Sets the values of the controls.
    virtual void UpdateUI(std::int32_t code, std::u16string_view text) = 0; // Handles a notification from the DTM.
    virtual void UpdateControlStates() = 0; // Called when the controls may have been locked or unlocked.
    virtual void SetUIController(CUIController* controller) = 0; // Called with null when the view is removed.

    virtual void AddToolTip(QWidget& child, std::u16string_view text) = 0; // Replaces the current tooltip.
    virtual void RemoveToolTip(QWidget& child) = 0;

    virtual void UpdateViewState() = 0;   // Called by a control when its state has changed.
    virtual int GetViewState() const = 0; // The worst CFdtControlBase::State of the controls.

    // Returns the list of controls as XML. The DTM needs this list to return the values of the controls.
    virtual Text GetControlsXml() const = 0;

    // Returns the width of the label column in pixels. A layout description can request a width that fits the labels.
    virtual int GetLabelWidth() const = 0;

protected:
    ~IApplicationView() = default;
};
