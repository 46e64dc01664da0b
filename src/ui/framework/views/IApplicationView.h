// One page of a user interface, as the controller and the controls on it see it. It is a widget, or has one that it
// lives and ends with; CUIController::AddView takes it over.
#pragma once

#include "platform/Text.h"

#include <cstdint>

class CUIController;
class QWidget;

class IApplicationView
{
public:
    virtual int GetViewId() const = 0;
    virtual QWidget* GetWindow() = 0; // Also the parent of new controls.

    virtual bool IsActive() const = 0; // Whether it is the one that is shown.
    virtual void OnActivate() = 0;
    virtual void OnDeactivate() = 0;

    virtual void UpdateControlData(std::u16string_view xml) = 0;            // Values for its controls.
    virtual void UpdateUI(std::int32_t code, std::u16string_view text) = 0; // A notification of the DTM.
    virtual void UpdateControlStates() = 0;                                 // What can be edited has changed.
    virtual void SetUIController(CUIController* controller) = 0;            // Null when it is removed.

    virtual void AddToolTip(QWidget& child, std::u16string_view text) = 0; // In place of the old one.
    virtual void RemoveToolTip(QWidget& child) = 0;

    virtual void UpdateViewState() = 0;      // The state of one of its controls has changed.
    virtual int GetViewState() const = 0;    // Of its worst control: CFdtControlBase::State.
    virtual Text GetControlsXml() const = 0; // By which the DTM is asked for their values.

    // Of the column with the labels. A layout may fit it to the texts.
    virtual int GetLabelWidth() const = 0;

protected:
    ~IApplicationView() = default;
};
