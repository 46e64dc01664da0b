/*
 * Paints a line of bold text over a horizontal gradient. The setters only store a value and call
 * update(), which schedules a repaint, so several calls in a row can share one paintEvent().
 * Palette colors are looked up during painting.
 */
#include "ui/online/GradientStatic.h"

#include <QPainter>

void CGradientStaticT::SetText(const QString& text)
{
    m_text = text;
    update();
}
void CGradientStaticT::SetColors(QColor left, QColor right)
{
    m_leftColor = left;
    m_rightColor = right;
    update();
}
void CGradientStaticT::SetTextColor(QColor color)
{
    m_textColor = color;
    update();
}
void CGradientStaticT::SetTextMargin(int pixels)
{
    m_margin = pixels;
    update();
}
void CGradientStaticT::SetAlignment(Qt::AlignmentFlag alignment)
{
    m_alignment = alignment;
    update();
}

void CGradientStaticT::paintEvent(QPaintEvent*)
{
    // Asks for the Active group, so palette colors stay the same when the widget is disabled or
    // its window is inactive.
    const auto color = [&](const QColor& own, QPalette::ColorRole role) {
        return own.isValid() ? own : palette().color(QPalette::Active, role);
    };
    const QColor left = color(m_leftColor, QPalette::Highlight);
    const QColor right = color(m_rightColor, QPalette::Button);
    QPainter painter(this);
    constexpr int c_bands = 255;
    for (int band = 0; band < c_bands; ++band) {
        const auto mix = [&](int from, int to) { return (from * c_bands + (to - from) * band) / c_bands; };
        // Each band ends where the next one starts, so rounding leaves no gaps, and the last one
        // ends at width(). At width 400, the first bands cover 0 to 1 and 1 to 3. Below 255
        // pixels, some bands are empty.
        const int start = band * width() / c_bands, end = (band + 1) * width() / c_bands;
        painter.fillRect(
            start, 0, end - start, height(),
            QColor(mix(left.red(), right.red()), mix(left.green(), right.green()), mix(left.blue(), right.blue())));
    }
    QFont bold = font();
    bold.setBold(true);
    painter.setFont(bold);
    painter.setPen(color(m_textColor, QPalette::HighlightedText));
    const int margin = m_alignment == Qt::AlignHCenter ? 0 : m_margin;
    const QRect place = rect().adjusted(margin, 0, -margin, 0);
    painter.drawText(place, m_alignment | Qt::AlignVCenter | Qt::TextSingleLine,
                     painter.fontMetrics().elidedText(m_text, Qt::ElideRight, place.width()));
}
