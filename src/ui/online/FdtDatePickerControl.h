// A date, typed or picked in a calendar. It is sent when it is picked, with Enter, and when the focus goes elsewhere.
// One that the edit model refuses is sent again each time, until new data say what the device has. One that a validator
// refuses is not sent.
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
    Text GetValue() const; // "2024-03-07"
    void Commit();

    std::unique_ptr<IValidator> m_validator; // Null: every date is good.
    Text m_validationError;
    QDate m_storedDate;       // That of the last data, or sent since,
    bool m_isRefused = false; // and refused.
    bool m_isMissing = false; // The data have none: it is only shown.
    Field* m_field = nullptr;
};
