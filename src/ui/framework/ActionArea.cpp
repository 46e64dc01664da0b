#include "ui/framework/ActionArea.h"

#include "ui/framework/QtText.h"
#include "ui/framework/UIController.h"
#include "ui/framework/UIEvents.h"

#include <QPushButton>

#include <algorithm>
#include <utility>

CActionArea::ActionButton* CActionArea::Find(int id)
{
    const auto found = std::ranges::find(m_buttons, id, &ActionButton::id);
    return found == m_buttons.end() ? nullptr : &*found;
}

bool CActionArea::AddButton(int id, std::u16string_view text, int placement)
{
    return AddButtonWithRect(id, text, placement, {0, 0, 100, 28});
}

bool CActionArea::AddButtonWithRect(int id, std::u16string_view text, int placement, const QRect& place)
{
    if (Find(id)) return false;
    auto* button = new QPushButton(ToButtonText(text), this);
    button->setGeometry(place);
    button->show();
    connect(button, &QPushButton::clicked, this, [this, id] {
        CActionEvent event(id);
        if (m_controller) m_controller->FireEvent(event);
    });
    m_buttons.push_back({button, id, placement});
    LayOut();
    return true;
}

bool CActionArea::SetButtonText(std::u16string_view text, int id)
{
    const ActionButton* found = Find(id);
    if (found) found->button->setText(ToButtonText(text));
    return found;
}

void CActionArea::EnableButton(int id, bool enable)
{
    if (const ActionButton* found = Find(id)) found->button->setEnabled(enable);
}

void CActionArea::EnableAllButtons(bool enable)
{
    for (const ActionButton& each : m_buttons)
        each.button->setEnabled(enable);
}

bool CActionArea::RemoveButton(int id)
{
    const ActionButton* found = Find(id);
    if (!found) return false;
    QPushButton* button = found->button;
    m_buttons.erase(m_buttons.begin() + (found - m_buttons.data()));
    if (m_controller) m_controller->Discard(button);
    LayOut();
    return true;
}

void CActionArea::RemoveAllButtons()
{
    while (!m_buttons.empty())
        RemoveButton(m_buttons.front().id);
}

bool CActionArea::SetBitmapFromFile(std::u16string_view path)
{
    const QPixmap picture(ToQt(path));
    if (picture.isNull()) return false;
    m_logo = picture;
    return true;
}

void CActionArea::SetInfoText(std::u16string_view text, const QFont& font, const QColor& colour)
{
    m_infoText = text;
    m_infoFont = font;
    m_infoColour = colour;
}

void CActionArea::paintEvent(QPaintEvent*) {}

void CActionArea::LayOut()
{
    int right = width();
    for (auto each = m_buttons.rbegin(); each != m_buttons.rend(); ++each) {
        if (each->placement != Right) continue;
        right -= each->button->width() + 10;
        each->button->move(right, height() / 2 - 14);
    }
}
