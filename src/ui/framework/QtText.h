// Converts strings between Text and QString, which both use UTF-16. Also contains helper functions for text in widgets.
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

// Some third-party DTMs use backslashes in paths. Resolve() converts them to slashes.
inline QString ToQtPath(std::u16string_view path) { return QString::fromStdString(Files::Resolve(path, {}).native()); }

// Escapes the text, so that Qt doesn't treat text from a device as HTML.
inline void SetToolTip(QWidget& widget, std::u16string_view text)
{
    widget.setToolTip(text.empty() ? QString() : "<span>" + ToQt(text).toHtmlEscaped() + "</span>");
    widget.setAccessibleDescription(ToQt(text));
}

// Escapes "&", which Qt uses for keyboard shortcuts in the text of buttons and tabs.
inline QString EscapeButtonText(std::u16string_view text) { return ToQt(text).replace('&', "&&"); }

// Sets the font size for which the layouts were designed.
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
