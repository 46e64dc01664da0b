// Locked controls keep the normal text color. A page full of locked parameters would be hard to read in gray.
#pragma once

#include <QStyleOption>

inline void ApplyLockedStyle(QStyleOption& option)
{
    if (option.state & QStyle::State_Enabled) return;
    option.palette.setCurrentColorGroup(QPalette::Inactive);
    option.palette.setBrush(QPalette::Base, option.palette.window());
}

// A check box or radio button that is not grayed out when it is locked, so that its text stays easy to read.
template <typename Button>
class LockableButton final : public Button
{
public:
    using Button::Button;

private:
    void initStyleOption(QStyleOptionButton* option) const override
    {
        Button::initStyleOption(option);
        ApplyLockedStyle(*option);
    }
    // Accepts clicks anywhere in the widget, including the space beside the text.
    bool hitButton(const QPoint& position) const override { return this->rect().contains(position); }
};
