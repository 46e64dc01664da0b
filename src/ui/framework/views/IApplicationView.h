// One page of a user interface. To delete a view, delete the widget that GetWindow() returns.
#pragma once

#include "platform/Text.h"

#include <cstdint>

class CUIController;
class QWidget;

class IApplicationView
{
public:
    virtual int GetViewId() const = 0;

    // Returns the widget of this view, which is also the parent widget of new controls.
    virtual QWidget* GetWindow() = 0;

    virtual bool IsActive() const = 0; // Returns true if this view is currently shown.
    virtual void OnActivate() = 0;
    virtual void OnDeactivate() = 0;

    virtual void UpdateControlData(std::u16string_view xml) = 0; // Applies new values to the controls.
    virtual void UpdateUI(std::int32_t notificationCode, std::u16string_view notificationText) = 0;
    virtual void UpdateControlStates() = 0; // Locks or unlocks the controls, for example when the DTM goes offline.

    // Called with the controller when the view is created, and with null when the view is removed.
    virtual void SetUIController(CUIController* controller) = 0;

    virtual void AddToolTip(QWidget& child, std::u16string_view text) = 0; // Replaces the current tooltip.
    virtual void RemoveToolTip(QWidget& child) = 0;

    virtual void UpdateViewState() = 0;   // Called by a control when its state changes.
    virtual int GetViewState() const = 0; // Returns the worst CFdtControlBase::State of all controls.

    // Returns the controls as XML. The edit model sends this XML to the DTM to request the values.
    virtual Text GetControlsXml() const = 0;

    // Returns the width of the label column in pixels.
    virtual int GetLabelWidth() const = 0;

protected:
    ~IApplicationView() = default;
};
