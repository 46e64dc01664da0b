// A line of bold text on a ground that goes from one colour to another. Without colours of its own it looks like the
// title of a window.
#pragma once

#include <QWidget>

class CGradientStaticT final : public QWidget
{
public:
    using QWidget::QWidget;

    void SetText(const QString& text);
    void SetColours(QColor left, QColor right);
    void SetTextColour(QColor colour);
    void SetTextMargin(int pixels);                 // From the side at which the text begins or ends.
    void SetAlignment(Qt::AlignmentFlag alignment); // Left, centred or right.

private:
    void paintEvent(QPaintEvent* event) override;

    QString m_text;
    QColor m_left, m_right, m_textColour; // Not valid: that of the system.
    int m_margin = 10;
    Qt::AlignmentFlag m_alignment = Qt::AlignLeft;
};
