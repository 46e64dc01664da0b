// A drop-down list. Each choice has a caption that the user sees, and a tag, which is the value that the control sends.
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
    class SearchableList;

    void SetInputEnabled(bool enabled) override;
    void FillList();
    void OnChoiceSelected(int index);

    // The choices and the current selection. During a search, m_list shows the best match instead of the selected
    // choice.
    CChoiceCollection m_choices;
    SearchableList* m_list = nullptr;
};
