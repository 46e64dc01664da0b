// A control with a radio button for each choice. One choice is always selected, unless the device returns a value that
// is not among the choices.
#pragma once

#include "ui/framework/controls/ButtonColumnControl.h"
#include "ui/framework/controls/ChoiceCollection.h"

class QRadioButton;

class CFdtOptionControl final : public ButtonColumnControl
{
public:
    using ButtonColumnControl::ButtonColumnControl;

    void SetChoices(const CChoiceCollection& choices); // Must be called before CreateControl.
    const CChoice& GetSelectedChoice() const { return m_choices.GetSelectedChoice(); }

    void CreateControl() override;
    Text GetTypeName() const override { return u"FdtOptionControl"; }
    void UpdateFromXml(const XmlNode& element) override;

private:
    void ShowSelectedChoice();
    void OnOptionSelected(std::u16string_view tag);

    CChoiceCollection m_choices;
    std::vector<QRadioButton*> m_options; // In the same order as the choices.
};
