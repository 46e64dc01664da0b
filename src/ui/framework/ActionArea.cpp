/*
 * Manages a row of buttons, each known by a unique id, next to an optional logo. A click becomes a
 * CActionEvent that goes to the controller. Changes to the set of buttons, their texts or the logo
 * end in LayOut(), which computes all positions anew from the order in m_buttons. On both sides,
 * the buttons therefore read from left to right in the order in which they were added.
 */
#include "ui/framework/ActionArea.h"

#include "ui/framework/Pictures.h"
#include "ui/framework/PushButton.h"
#include "ui/framework/QtText.h"
#include "ui/framework/UIController.h"
#include "ui/framework/UIEvents.h"

#include <QPainter>

#include <algorithm>
#include <utility>

constexpr int c_margin = 10;

// The button can grow but does not shrink. If a text needs 130 pixels, a button of 100 becomes 130
// wide and stays so when a shorter text follows.
static void SetTextAndFitWidth(QPushButton& button, std::u16string_view text)
{
    button.setText(EscapeButtonText(text));
    button.resize(std::max(button.width(), button.sizeHint().width()), button.height());
}

// The result points into m_buttons, so it must not be used after a button is added or removed.
CActionArea::ActionButton* CActionArea::FindButton(int id)
{
    const auto found = std::ranges::find(m_buttons, id, &ActionButton::id);
    return found == m_buttons.end() ? nullptr : &*found;
}

bool CActionArea::AddButton(int id, std::u16string_view text, int placement)
{
    return AddButtonWithRect(id, text, placement, {0, 0, 100, 28});
}

bool CActionArea::AddButtonWithRect(int id, std::u16string_view text, int placement, const QRect& rect)
{
    if (FindButton(id)) return false;
    auto* button = new PushButton(this);
    button->setGeometry(rect);
    SetTextAndFitWidth(*button, text);
    // Qt does not show a child by itself if it is created after its parent became visible.
    button->show();
    connect(button, &QPushButton::clicked, this, [this, id] {
        CActionEvent event(id);
        // The controller is looked up at the time of the click, so buttons may be added before
        // SetUIController() is called.
        if (m_controller) m_controller->FireEvent(event);
    });
    m_buttons.push_back({button, id, placement});
    LayOut();
    return true;
}

bool CActionArea::SetButtonText(std::u16string_view text, int id)
{
    const ActionButton* found = FindButton(id);
    if (!found) return false;
    SetTextAndFitWidth(*found->button, text);
    LayOut();
    return true;
}

void CActionArea::EnableButton(int id, bool enable)
{
    if (const ActionButton* found = FindButton(id)) found->button->setEnabled(enable);
}

void CActionArea::EnableAllButtons(bool enable)
{
    for (const ActionButton& each : m_buttons)
        each.button->setEnabled(enable);
}

bool CActionArea::RemoveButton(int id)
{
    const ActionButton* found = FindButton(id);
    if (!found) return false;
    // Copy the pointer first, because erase() invalidates `found`.
    QPushButton* button = found->button;
    m_buttons.erase(m_buttons.begin() + (found - m_buttons.data()));
    // The button may be the one whose click is being handled, so it must not be destroyed until
    // control returns to the event loop.
    m_controller ? m_controller->HideAndDeleteLater(button) : button->deleteLater();
    LayOut();
    return true;
}

void CActionArea::RemoveAllButtons()
{
    // RemoveButton() changes the vector, so take the first element anew each time instead of
    // iterating.
    while (!m_buttons.empty())
        RemoveButton(m_buttons.front().id);
}

// If the picture has no alpha channel, the color of its top-left pixel becomes transparent.
bool CActionArea::SetBitmapFromFile(std::u16string_view logoPath)
{
    QPixmap picture(ToQtPath(logoPath));
    if (picture.isNull()) return false;
    if (!picture.hasAlphaChannel()) picture.setMask(picture.createMaskFromColor(picture.toImage().pixel(0, 0)));
    // Leaves a margin above and below: in a bar 56 pixels high, the logo may be 36 high.
    m_logoPicture = ScaledDownToHeight(picture, GetHeight() - 2 * c_margin, devicePixelRatio());
    LayOut();
    update();
    return true;
}

void CActionArea::SetInfoText(std::u16string_view logoText, const QFont& font, const QColor& color)
{
    m_logoText = logoText;
    m_logoTextFont = font;
    // Replaces the size in the caller's font so that the text fits between the margins.
    m_logoTextFont.setPixelSize(GetHeight() - 2 * c_margin);
    m_logoTextColor = color;
    // GetLogoSize() and paintEvent() prefer the picture, so the text would not appear while one is
    // set.
    m_logoPicture = {};
    LayOut();
    update();
}

QSize CActionArea::GetLogoSize() const
{
    if (!m_logoPicture.isNull()) return m_logoPicture.deviceIndependentSize().toSize();
    if (m_logoText.empty()) return {};
    return {QFontMetrics(m_logoTextFont).horizontalAdvance(ToQt(m_logoText)) + 3, GetHeight() - 2 * c_margin};
}

void CActionArea::paintEvent(QPaintEvent*)
{
    const QSize size = GetLogoSize();
    // The logo is not painted while the bar has no buttons.
    if (size.isEmpty() || m_buttons.empty()) return;
    QPainter painter(this);
    const QRect logoRect(QPoint(c_margin, c_margin), size);
    if (!m_logoPicture.isNull()) return painter.drawPixmap(logoRect, m_logoPicture);
    painter.setFont(m_logoTextFont);
    painter.setPen(m_logoTextColor);
    painter.drawText(logoRect, Qt::TextSingleLine, ToQt(m_logoText));
}

void CActionArea::LayOut()
{
    // Centers a button of the default height 28. A button of another height gets the same top
    // edge.
    const int top = height() / 2 - 14;
    const int logoWidth = GetLogoSize().width();
    // A logo 80 pixels wide gives 93 here, and the first left button starts at 103.
    int left = logoWidth > 0 ? logoWidth + 13 : 0;
    for (const ActionButton& each : m_buttons) {
        if (each.placement != Left) continue;
        each.button->move(left + c_margin, top);
        left += c_margin + each.button->width();
    }
    int right = width();
    // Goes backwards from the right edge. In a bar 500 wide, four buttons of 100 land at 390, 280,
    // 170 and 60, the last one added being the rightmost.
    for (auto each = m_buttons.rbegin(); each != m_buttons.rend(); ++each) {
        if (each->placement != Right) continue;
        right -= each->button->width() + c_margin;
        each->button->move(right, top);
    }
}
