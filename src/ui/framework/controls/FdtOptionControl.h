// A control with a radio button for each choice. An unknown value selects no button.
#pragma once

#include "ui/framework/controls/ButtonColumnControl.h"
#include "ui/framework/controls/ChoiceCollection.h"

class QRadioButton;

class CFdtOptionControl final : public ButtonColumnControl
{
public:
    using ButtonColumnControl::ButtonColumnControl;

    // Must be called before CreateControl, which creates the buttons.
    void SetChoices(const CChoiceCollection& choices);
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
