// A drop-down list for pages that scroll. The mouse wheel scrolls the page even over the list, and never changes the
// value or moves the focus. The open list shows only a few entries at a time, so that it does not cover the whole
// screen.
#pragma once

#include <QApplication>
#include <QComboBox>
#include <QProxyStyle>
#include <QWheelEvent>

class DropDownList : public QComboBox
{
public:
    DropDownList(QWidget* parent, int maxVisibleEntries) : QComboBox(parent)
    {
        setStyle(new PopupStyle(*this));
        setMaxVisibleItems(maxVisibleEntries);
        setFocusPolicy(Qt::StrongFocus);
    }

    // Adds an entry that is as tall as the closed list.
    void AddEntry(const QString& text)
    {
        addItem(text);
        setItemData(count() - 1, QSize(0, height()), Qt::SizeHintRole);
    }

private:
    // The application's style, but with support for setMaxVisibleItems, which some styles ignore.
    class PopupStyle final : public QProxyStyle
    {
    public:
        explicit PopupStyle(QWidget& list) : QProxyStyle(QApplication::style()->name()) { setParent(&list); }

    private:
        int styleHint(StyleHint hint, const QStyleOption* option, const QWidget* widget,
                      QStyleHintReturn* data) const override
        {
            return hint == SH_ComboBox_Popup ? 0 : QProxyStyle::styleHint(hint, option, widget, data);
        }
    };

    void wheelEvent(QWheelEvent* event) override { event->ignore(); }
};
