// A group of check boxes for a bit field. A check box can stand for several bits.
#pragma once

#include "ui/framework/controls/BitCollection.h"
#include "ui/framework/controls/ButtonColumnControl.h"
#include "ui/framework/controls/IValidator.h"

#include <memory>
#include <utility>

class QCheckBox;

class CFdtBitEnumeratedControl : public ButtonColumnControl
{
public:
    using ButtonColumnControl::ButtonColumnControl;

    void SetBits(const CBitEnumeratorCollection& masks) { m_bits = masks; } // Must be called before CreateControl.
    void CreateControl() override;
    Text GetTypeName() const override { return u"FdtBitEnumeratedControl"; }
    void UpdateFromXml(const XmlNode& element) override;

    // If `validator` is null, the control accepts every value.
    void SetValidator(std::unique_ptr<IValidator> validator) { m_validator = std::move(validator); }

protected:
    // Returns false if the check box with this bit mask must always be locked.
    virtual bool IsValidMask(std::uint32_t) const { return true; }

private:
    bool IsEditable() const override;
    bool Validate() override;
    Text GetValidationMessage() const override;
    void ShowValue(std::uint32_t value);
    void OnBitChanged(std::uint32_t mask, bool isChecked);

    CBitEnumeratorCollection m_bits;

    // The check boxes that have a valid mask (see IsValidMask()), each with its mask.
    std::vector<std::pair<std::uint32_t, QCheckBox*>> m_checkBoxes;
    std::uint32_t m_value = 0;
    bool m_cannotBeRead = false;
    std::unique_ptr<IValidator> m_validator;
};
