// Qt greys out whatever is disabled. Most values of a device can only be read, so here what cannot be changed has the
// colours of everything else, on the ground of its page.
#pragma once

#include <QStyleOption>
#include <QStylePainter>

inline void ShowLocked(QStyleOption& option)
{
    if (option.state & QStyle::State_Enabled) return;
    option.palette.setCurrentColorGroup(QPalette::Inactive);
    option.palette.setBrush(QPalette::Base, option.palette.window());
}

// The ground of a field, with the colours for what stands on it.
inline QStyleOptionFrame DrawLockedField(QStylePainter& painter, const QWidget& field)
{
    QStyleOptionFrame frame;
    frame.initFrom(&field);
    frame.lineWidth = 1;
    if (field.parentWidget()->hasFocus()) frame.state |= QStyle::State_HasFocus; // The row, in its place.
    ShowLocked(frame);
    painter.drawPrimitive(QStyle::PE_PanelLineEdit, frame);
    return frame;
}

// A check box or an option. All of it can be clicked, not the text alone.
template <typename Button>
class ReadableButton final : public Button
{
public:
    using Button::Button;

private:
    void initStyleOption(QStyleOptionButton* option) const override
    {
        Button::initStyleOption(option);
        ShowLocked(*option);
    }
    bool hitButton(const QPoint& place) const override { return this->rect().contains(place); }
};
