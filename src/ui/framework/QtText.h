// Texts on their way to Qt's widgets and back. Both are UTF-16.
#pragma once

#include "platform/Files.h"
#include "platform/Text.h"

#include <QLabel>
#include <QString>

inline QString ToQt(std::u16string_view text)
{
    return QString(reinterpret_cast<const QChar*>(text.data()), static_cast<qsizetype>(text.size()));
}
inline Text FromQt(const QString& text) { return text.toStdU16String(); }

// The file that a DTM names. One from elsewhere may write backslashes.
inline QString ToQtPath(std::u16string_view path) { return QString::fromStdString(Files::Resolve(path, {}).native()); }

// A tool tip that stays text, whatever a device sends. Screen readers would say the markup, too.
inline void SetToolTip(QWidget& widget, std::u16string_view text)
{
    widget.setToolTip(text.empty() ? QString() : "<span>" + ToQt(text).toHtmlEscaped() + "</span>");
    widget.setAccessibleDescription(ToQt(text));
}

// For buttons, boxes and tabs, which would take the letter behind an "&" for a shortcut.
inline QString ToButtonText(std::u16string_view text) { return ToQt(text).replace('&', "&&"); }

// All texts have the size for which the rows of the layouts are made; also in a widget that has no parent yet.
inline void SetTextSize(QWidget& widget)
{
    QFont font = widget.font();
    font.setPixelSize(12);
    widget.setFont(font);
}

// A label shows its text as it is.
inline QLabel* MakeLabel(QWidget* parent)
{
    auto* label = new QLabel(parent);
    label->setTextFormat(Qt::PlainText);
    return label;
}
