// Draws locked controls in the normal text color, because gray text is hard to read.
#pragma once

#include <QStyleOption>

inline void ApplyLockedStyle(QStyleOption& option)
{
    if (option.state & QStyle::State_Enabled) return;
    option.palette.setCurrentColorGroup(QPalette::Inactive);
    option.palette.setBrush(QPalette::Base, option.palette.window());
}

// A check box or radio button that does not turn gray when it is locked.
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
