// Converts strings between Text and QString, which are both UTF-16, and sets the texts of widgets.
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

// Converts a file path from a DTM. DTMs from other manufacturers may use backslashes, which Resolve also accepts.
inline QString ToQtPath(std::u16string_view path) { return QString::fromStdString(Files::Resolve(path, {}).native()); }

// Sets a tooltip. Some texts come from devices, so the tooltip shows `text` literally, even if it looks like HTML.
// Screen readers receive the text without markup.
inline void SetToolTip(QWidget& widget, std::u16string_view text)
{
    widget.setToolTip(text.empty() ? QString() : "<span>" + ToQt(text).toHtmlEscaped() + "</span>");
    widget.setAccessibleDescription(ToQt(text));
}

// Escapes "&" in the text of a button, check box or tab. Otherwise, Qt would turn the letter after the "&" into a
// keyboard shortcut.
inline QString EscapeButtonText(std::u16string_view text) { return ToQt(text).replace('&', "&&"); }

// Sets the font size that the layouts are designed for. Must be called for each widget without a parent. Child widgets
// inherit the font size.
inline void SetDefaultFontSize(QWidget& widget)
{
    QFont font = widget.font();
    font.setPixelSize(12);
    widget.setFont(font);
}

// Creates a label that shows its text literally, even if the text looks like HTML.
inline QLabel* CreatePlainTextLabel(QWidget* parent)
{
    auto* label = new QLabel(parent);
    label->setTextFormat(Qt::PlainText);
    return label;
}
