// Qt greys out whatever is disabled. Most values of a device can only be read, so here what cannot be changed has the
// colours of everything else, on the ground of its page.
#pragma once

#include <QStyleOption>

inline void ShowLocked(QStyleOption& option)
{
    if (option.state & QStyle::State_Enabled) return;
    option.palette.setCurrentColorGroup(QPalette::Inactive);
    option.palette.setBrush(QPalette::Base, option.palette.window());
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
