// A date field with a calendar.
#pragma once

#include "ui/framework/controls/FdtControlBase.h"
#include "ui/framework/controls/IValidator.h"

#include <QDate>

#include <memory>

class CFdtDatePickerControl final : public CFdtControlBase
{
public:
    CFdtDatePickerControl(int controlId, IApplicationView& view, CUIController* controller, bool hasStateToolTips);

    void CreateControl() override;
    Text GetTypeName() const override { return u"FdtDatePickerControl"; }
    void UpdateFromXml(const XmlNode& element) override;

private:
    class Field;

    void SetInputEnabled(bool enabled) override;
    bool Validate() override;
    Text GetValidationMessage() const override { return m_validationError; }

    void ShowValue(const QString& value);
    Text GetValue() const; // Returns the date in ISO format, for example "2024-03-07".
    void SendEntry();      // Called when the user picks a date, presses Enter or leaves the field.

    std::unique_ptr<IValidator> m_validator; // If null, every date is valid.
    Text m_validationError;
    QDate m_lastDeviceDate; // The last date that was received from the device or sent to it.

    // True if the edit model rejected the last date. The next call to SendEntry() then sends the date again, even if
    // the user has not changed it.
    bool m_isDateRejectedByModel = false;

    // True if the device has no valid date. The field then shows today's date or the device's previous date, but sends
    // the displayed date only if the user types it or picks it in the calendar.
    bool m_isDeviceDateMissing = false;
    Field* m_field = nullptr;
};
