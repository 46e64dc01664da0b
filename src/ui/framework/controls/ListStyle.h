// The style of a QComboBox. It is that of all others, but an open list never covers the whole screen: it has as many
// rows as setMaxVisibleItems says.
#pragma once

#include <QApplication>
#include <QProxyStyle>

class ListStyle final : public QProxyStyle
{
public:
    explicit ListStyle(QWidget& list) : QProxyStyle(QApplication::style()->name()) { setParent(&list); }

private:
    int styleHint(StyleHint hint, const QStyleOption* option, const QWidget* widget,
                  QStyleHintReturn* data) const override
    {
        return hint == SH_ComboBox_Popup ? 0 : QProxyStyle::styleHint(hint, option, widget, data);
    }
};
