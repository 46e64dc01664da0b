// One value out of a list. The user sees the captions of its choices, and the tag of the one that he picks is sent.
#pragma once

#include "ui/framework/controls/ChoiceCollection.h"
#include "ui/framework/controls/FdtControlBase.h"

class CFdtComboBoxControl final : public CFdtControlBase
{
public:
    CFdtComboBoxControl(int controlId, IApplicationView& view, CUIController* controller, bool hasStateToolTips);

    void CreateControl() override;
    Text GetTypeName() const override { return u"FdtComboBoxControl"; }
    void UpdateFromXml(const XmlNode& element) override;

    void SetChoices(const CChoiceCollection& choices);

private:
    class List;

    void SetInputEnabled(bool enabled) override;
    void FillList();
    void OnPicked(int index);

    CChoiceCollection m_choices; // The selected one is that of the list.
    List* m_list = nullptr;
};
