// Draws locked controls with normal text on the background of the page. Qt would gray out the text, and pages full of
// read-only parameters would be hard to read.
#pragma once

#include <QStyleOption>

inline void ApplyLockedStyle(QStyleOption& option)
{
    if (option.state & QStyle::State_Enabled) return;
    option.palette.setCurrentColorGroup(QPalette::Inactive);
    option.palette.setBrush(QPalette::Base, option.palette.window());
}

// A check box or radio button whose text stays easy to read while the button is locked. The user can click anywhere in
// the widget, not only on the text.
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
    bool hitButton(const QPoint& position) const override { return this->rect().contains(position); }
};
