// A drop-down list that ignores the mouse wheel, so that scrolling the page does not change the value.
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
        // Do not focus this control when the user scrolls the page with the mouse wheel.
        setFocusPolicy(Qt::StrongFocus);
    }

    // Adds a row that is as tall as the combo box itself.
    void AddEntry(const QString& text)
    {
        addItem(text);
        setItemData(count() - 1, QSize(0, height()), Qt::SizeHintRole);
    }

private:
    // Makes setMaxVisibleItems() work in styles that would otherwise ignore the limit.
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

    // Let the wheel scroll the page instead of changing the value.
    void wheelEvent(QWheelEvent* event) override { event->ignore(); }
};
