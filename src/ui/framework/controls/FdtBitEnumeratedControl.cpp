/*
 * Shows a bit field as a column of check boxes and keeps the whole field in m_value. An XML update
 * replaces m_value through ShowValue(), which sets the boxes. A click changes only the bits of its
 * own mask and sends the complete new value, so bits without a check box keep the value last read.
 */
#include "ui/framework/controls/FdtBitEnumeratedControl.h"

#include "common/Conversions.h"
#include "ui/framework/QtText.h"
#include "ui/framework/UIController.h"
#include "ui/framework/controls/LockedStyle.h"
#include "ui/framework/controls/ValidatorFactory.h"
#include "ui/framework/views/IApplicationView.h"

#include <QCheckBox>

void CFdtBitEnumeratedControl::CreateControl()
{
    std::vector<QAbstractButton*> boxes;
    for (const CBitEnumerator& bit : m_bits) {
        auto* box = new LockableButton<QCheckBox>(EscapeButtonText(bit.label));
        boxes.push_back(box);
        GetView().AddToolTip(*box, bit.toolTip);
        box->setEnabled(IsValidMask(bit.mask));
        // A box with an invalid mask is laid out but not tracked. With mask 0, the test in
        // ShowValue() would be true for every value and always tick it.
        if (!box->isEnabled()) continue;
        m_checkBoxes.emplace_back(bit.mask, box);
        // setChecked() does not emit clicked, so ShowValue() can set the boxes without sending
        // events.
        connect(box, &QCheckBox::clicked, this, [this, mask = bit.mask](bool on) { OnBitChanged(mask, on); });
    }
    CreateButtonColumn(boxes);
}

// Clicking one check box writes all the bits, so the check boxes stay locked until the current bits have been read.
bool CFdtBitEnumeratedControl::IsEditable() const
{
    return (IsAvailable() || m_cannotBeRead) && ButtonColumnControl::IsEditable();
}

void CFdtBitEnumeratedControl::UpdateFromXml(const XmlNode& element)
{
    if (CUIController* controller = GetUIController())
        SetValidator(controller->GetValidatorFactory().CreateValidator(element));
    UpdateTooltipFromXml(element, GetLabelWidget());
    UpdateLabelFromXml(element);
    UpdateRefreshingFromXml(element);
    UpdateAvailableFromXml(element);
    const auto value = element.AttributeValue(u"value");
    // An unavailable value is shown as 0. If the value is available but the attribute is missing,
    // the boxes stay as they are.
    if (!IsAvailable())
        ShowValue(0);
    else if (value)
        ShowValue(CConversions::to_ulong(*value));
    UpdateSemanticErrorFromXml(element, u"inconsistentFlag");
    // Must be set before UpdateEnabledFromXml(), which calls IsEditable() and so reads
    // m_cannotBeRead.
    const auto handling = element.AttributeValue(u"handling");
    m_cannotBeRead = handling == Text(u"ParameterHandlingWrite") || handling == Text(u"ParameterHandlingNone");
    UpdateEnabledFromXml(element);
    UpdateModifiedFromXml(element);
    UpdateState();
}

void CFdtBitEnumeratedControl::ShowValue(std::uint32_t value)
{
    m_value = value;
    // A box that stands for several bits needs all of them: mask 6 is ticked for value 7, but not
    // for value 2.
    for (const auto& [mask, box] : m_checkBoxes)
        box->setChecked((value & mask) == mask);
}

void CFdtBitEnumeratedControl::OnBitChanged(std::uint32_t mask, bool isChecked)
{
    // Starting from 5, ticking mask 2 gives 7, and then clearing mask 4 gives 3.
    const std::uint32_t value = isChecked ? m_value | mask : m_value & ~mask;
    // Stores the new value first, because Validate() below checks m_value.
    if (std::exchange(m_value, value) == value) return;
    CBitEnumSetEvent event(GetViewId(), GetControlId(), GetTag(), value, Validate());
    SendValueEvent(event);
}

bool CFdtBitEnumeratedControl::Validate() { return !m_validator || m_validator->Validate(Variant(m_value)); }

Text CFdtBitEnumeratedControl::GetValidationMessage() const
{
    return m_validator ? m_validator->GetErrorMessage() : Text();
}
