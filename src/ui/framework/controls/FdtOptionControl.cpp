/*
 * Shows choices as radio buttons that mirror the selection held in m_choices. CreateControl()
 * builds one button per choice, so SetChoices() has to come first, and both lists must keep the
 * same order. Afterwards, UpdateFromXml() changes the selection and refreshes the buttons, while a
 * click goes through OnOptionSelected(), which also sends an event.
 */
#include "ui/framework/controls/FdtOptionControl.h"

#include "ui/framework/QtText.h"
#include "ui/framework/controls/LockedStyle.h"

#include <QRadioButton>

#include <algorithm>

void CFdtOptionControl::SetChoices(const CChoiceCollection& choices)
{
    m_choices = choices;
    if (GetSelectedChoice().IsEmpty()) m_choices.SelectIndex(0);
}

void CFdtOptionControl::CreateControl()
{
    for (int i = 0; i < m_choices.GetCount(); ++i) {
        const CChoice& choice = m_choices.GetChoice(i);
        auto* option = new LockableButton<QRadioButton>(EscapeButtonText(choice.GetCaption()));
        // Qt emits clicked() when the user clicks, but not on setChecked(), so
        // ShowSelectedChoice() sends no events.
        connect(option, &QRadioButton::clicked, this, [this, tag = choice.GetTag()] { OnOptionSelected(tag); });
        m_options.push_back(option);
    }
    CreateButtonColumn({m_options.begin(), m_options.end()});
    ShowSelectedChoice();
}

void CFdtOptionControl::UpdateFromXml(const XmlNode& element)
{
    UpdateTooltipFromXml(element, GetLabelWidget());
    UpdateLabelFromXml(element);
    UpdateAvailableFromXml(element);
    UpdateSemanticErrorFromXml(element);
    UpdateModifiedFromXml(element);
    if (const auto value = element.AttributeValue(u"value"))
        m_choices.SelectByTag(*value);
    else
        m_choices.SelectIndex(0);
    ShowSelectedChoice();
    UpdateEnabledFromXml(element);
    UpdateState();
}

void CFdtOptionControl::ShowSelectedChoice()
{
    const int selected = m_choices.GetSelectedIndex();
    for (int i = 0; auto* option : m_options) {
        // Qt cannot uncheck the selected button of an exclusive group, so leave the group briefly.
        option->setAutoExclusive(false);
        // If the selected index is -1, no button matches and all are unchecked, while max(0, -1) =
        // 0 keeps the first one reachable by Tab.
        option->setChecked(i == selected);
        option->setAutoExclusive(true);
        // The Tab key reaches only the selected button, or the first button if none is selected.
        option->setFocusPolicy(i == std::max(0, selected) ? Qt::StrongFocus : Qt::ClickFocus);
        ++i;
    }
}

void CFdtOptionControl::OnOptionSelected(std::u16string_view tag)
{
    // Qt also emits clicked() for a button that is already checked, so clicking the current choice
    // again must not send it twice.
    if (!GetSelectedChoice().IsEmpty() && GetSelectedChoice().GetTag() == tag) return;
    m_choices.SelectByTag(tag);
    COptionSetEvent event(GetViewId(), GetControlId(), GetTag(), GetSelectedChoice());
    SendValueEvent(event);
}
