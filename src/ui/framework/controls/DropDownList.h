// A drop-down list on a page. The mouse wheel turns the page: it leaves the value alone, and the focus where it is.
// Open, it never covers the whole screen.
#pragma once

#include <QApplication>
#include <QComboBox>
#include <QProxyStyle>
#include <QWheelEvent>

class DropDownList : public QComboBox
{
public:
    DropDownList(QWidget* parent, int openRows) : QComboBox(parent)
    {
        setStyle(new Style(*this));
        setMaxVisibleItems(openRows);
        setFocusPolicy(Qt::StrongFocus);
    }

    // As high as the closed list.
    void AddEntry(const QString& text)
    {
        addItem(text);
        setItemData(count() - 1, QSize(0, height()), Qt::SizeHintRole);
    }

private:
    // That of all others, but for the open list.
    class Style final : public QProxyStyle
    {
    public:
        explicit Style(QWidget& list) : QProxyStyle(QApplication::style()->name()) { setParent(&list); }

    private:
        int styleHint(StyleHint hint, const QStyleOption* option, const QWidget* widget,
                      QStyleHintReturn* data) const override
        {
            return hint == SH_ComboBox_Popup ? 0 : QProxyStyle::styleHint(hint, option, widget, data);
        }
    };

    void wheelEvent(QWheelEvent* event) override { event->ignore(); }
};
