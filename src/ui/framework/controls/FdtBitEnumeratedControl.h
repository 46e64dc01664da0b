// A value whose bits have names: a check box for each mask, which is checked if all bits of the mask are set.
#pragma once

#include "ui/framework/controls/BitCollection.h"
#include "ui/framework/controls/BoxColumn.h"
#include "ui/framework/controls/IValidator.h"

#include <memory>
#include <utility>

class QCheckBox;

class CFdtBitEnumeratedControl : public BoxColumn
{
public:
    using BoxColumn::BoxColumn;

    void SetBits(const CBitEnumeratorCollection& bits) { m_bits = bits; } // Before CreateControl.
    void CreateControl() override;
    Text GetTypeName() const override { return u"FdtBitEnumeratedControl"; }
    void UpdateFromXml(const XmlNode& element) override;

    void SetValidator(std::unique_ptr<IValidator> validator) { m_validator = std::move(validator); } // Null: none.

protected:
    virtual bool IsBit(std::uint32_t) const { return true; } // The box of a mask that is none stays off and locked.

private:
    bool IsEditable() const override;
    bool Validate() override;
    Text GetValidationMessage() const override;
    void ShowValue(std::uint32_t value);
    void OnBitChanged(std::uint32_t mask, bool isChecked);

    CBitEnumeratorCollection m_bits;
    std::vector<std::pair<std::uint32_t, QCheckBox*>> m_boxes; // By their masks.
    std::uint32_t m_value = 0;
    bool m_isNeverRead = false;
    std::unique_ptr<IValidator> m_validator;
};
