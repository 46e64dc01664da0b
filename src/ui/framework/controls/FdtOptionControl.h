// One value out of a few: an option for each choice. One of them is always selected, unless the device has a value that
// is none of them.
#pragma once

#include "ui/framework/controls/BoxColumn.h"
#include "ui/framework/controls/ChoiceCollection.h"

class QRadioButton;

class CFdtOptionControl final : public BoxColumn
{
public:
    using BoxColumn::BoxColumn;

    void SetChoices(const CChoiceCollection& choices); // Before CreateControl.
    const CChoice& GetSelectedChoice() const { return m_choices.GetSelectedChoice(); }

    void CreateControl() override;
    Text GetTypeName() const override { return u"FdtOptionControl"; }
    void UpdateFromXml(const XmlNode& element) override;

private:
    void ShowSelection();
    void OnOptionSelected(std::u16string_view tag);

    CChoiceCollection m_choices;
    std::vector<QRadioButton*> m_options; // In the order of the choices.
};
