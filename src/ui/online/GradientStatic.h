// A line of bold text on a color gradient. By default, the colors come from the system palette.
#pragma once

#include <QWidget>

class CGradientStaticT final : public QWidget
{
public:
    using QWidget::QWidget;

    void SetText(const QString& text);
    void SetColors(QColor left, QColor right);
    void SetTextColor(QColor color);
    void SetTextMargin(int pixels);                 // Has no effect on centered text.
    void SetAlignment(Qt::AlignmentFlag alignment); // AlignLeft, AlignHCenter or AlignRight.

private:
    void paintEvent(QPaintEvent* event) override;

    QString m_text;
    QColor m_leftColor, m_rightColor, m_textColor; // If a color is invalid, the system color is used.
    int m_margin = 10;
    Qt::AlignmentFlag m_alignment = Qt::AlignLeft;
};
