// The appearance of locked controls. Qt shows disabled widgets in grey, which is hard to read, and most parameters of a
// device are read-only. Locked controls therefore have the normal text colour and the background colour of the page.
#pragma once

#include <QStyleOption>

inline void ApplyLockedStyle(QStyleOption& option)
{
    if (option.state & QStyle::State_Enabled) return;
    option.palette.setCurrentColorGroup(QPalette::Inactive);
    option.palette.setBrush(QPalette::Base, option.palette.window());
}

// A check box or a radio button that is easy to read while it is locked. The user can click anywhere in the widget, not
// only on the text.
template <typename Button>
class ReadableButton final : public Button
{
public:
    using Button::Button;

private:
    void initStyleOption(QStyleOptionButton* option) const override
    {
        Button::initStyleOption(option);
        ApplyLockedStyle(*option);
    }
    bool hitButton(const QPoint& place) const override { return this->rect().contains(place); }
};
