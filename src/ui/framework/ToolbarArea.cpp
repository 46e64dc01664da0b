/*
 * Places icon buttons and separators in a row and reports clicks to the controller. The list
 * m_items determines the order, and LayOut() recomputes all positions from it after each insertion
 * or removal. EnableButton() switches a button together with its tooltip, which tells the user
 * when the button is disabled.
 */
#include "ui/framework/ToolbarArea.h"

#include "ui/framework/QtText.h"
#include "ui/framework/TextProvider.h"
#include "ui/framework/UIController.h"
#include "ui/framework/UIEvents.h"

#include <QToolButton>

#include <algorithm>

namespace {
constexpr int c_buttonWidth = 26, c_separatorWidth = 10;
constexpr std::size_t c_maxToolTipLength = 255;
constexpr int c_disabledTextId = 27;
} // namespace

void CToolbarArea::AddButtonWithIcon(int commandId, const QIcon& icon, int style, std::u16string_view toolTip)
{
    if (icon.isNull()) return;
    auto* button = new QToolButton(this);
    button->setIcon(icon);
    button->setIconSize({16, 16});
    button->setAutoRaise(true);
    // Clicking a button must not take the focus away from the field that the user is editing.
    button->setFocusPolicy(Qt::NoFocus);
    button->setCheckable(style == ToggleChecked || style == ToggleUnchecked);
    // Call this after setCheckable(), because Qt ignores setChecked() for a button that is not
    // checkable.
    button->setChecked(style == ToggleChecked);
    connect(button, &QToolButton::clicked, this, [this, commandId, button] {
        CActionEvent event(commandId);
        // Qt toggles the button before it emits clicked(), so isChecked() is already the new
        // state.
        if (button->isCheckable())
            event.SetCheckState(button->isChecked() ? CActionEvent::Checked : CActionEvent::Unchecked);
        if (m_controller) m_controller->FireEvent(event);
    });

    Text tip(toolTip.substr(0, c_maxToolTipLength));
    if (toolTip.size() > c_maxToolTipLength) tip += u"...";
    button->setAccessibleName(ToQt(tip));
    m_items.push_back({commandId, button, std::move(tip)});
    // Needs the new item in m_items, and also sets the tooltip. Styles 0 to 2 enable the button;
    // PushDisabled and unknown values disable it.
    EnableButton(commandId, style <= Push && style >= ToggleChecked);
    // Qt does not show a child automatically if it is added to a parent that is already visible.
    button->show();
    LayOut();
}

// If the picture has no alpha channel, its black pixels become transparent.
void CToolbarArea::AddButtonFromFile(int commandId, std::u16string_view path, int style, std::u16string_view toolTip)
{
    QPixmap picture(ToQtPath(path));
    if (picture.isNull()) return;
    if (!picture.hasAlphaChannel()) picture.setMask(picture.createMaskFromColor(Qt::black));
    AddButtonWithIcon(commandId, QIcon(picture), style, toolTip);
}

void CToolbarArea::RemoveButton(int commandId)
{
    const auto found =
        std::ranges::find_if(m_items, [=](const Item& item) { return item.button && item.id == commandId; });
    if (found == m_items.end()) return;
    QToolButton* button = found->button;
    m_items.erase(found);
    // The click handler of this very button may be running, so don't delete the button
    // immediately.
    m_controller ? m_controller->HideAndDeleteLater(button) : button->deleteLater();
    LayOut();
}

void CToolbarArea::EnableButton(int commandId, bool enable)
{
    for (const Item& item : m_items) {
        if (!item.button || item.id != commandId) continue;
        item.button->setEnabled(enable);
        SetToolTip(*item.button, enable ? item.toolTip : m_texts ? m_texts->GetTextById(c_disabledTextId) : Text());
    }
}

void CToolbarArea::AddSeparator()
{
    m_items.push_back({});
    LayOut();
}

void CToolbarArea::LayOut()
{
    // For two buttons, a separator and another button, the buttons are placed at 4, 30 and 66.
    int left = 4;
    for (const Item& item : m_items) {
        if (item.button) item.button->setGeometry(left, 1, c_buttonWidth, GetHeight() - 2);
        left += item.button ? c_buttonWidth : c_separatorWidth;
    }
}
