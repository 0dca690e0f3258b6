#include "portal/app/views/gradient_shape.h"

#include <QFontMetricsF>
#include <QLinearGradient>
#include <QPainter>
#include <QPainterPath>

namespace portal {

GradientShape::GradientShape(QQuickItem* parent) : QQuickPaintedItem(parent)
{
    setAntialiasing(true);
    connect(this, &GradientShape::changed, this, [this] { update(); });
}

QBrush GradientShape::brush(const QVariantList& colors) const
{
    if (colors.isEmpty())
        return Qt::NoBrush;
    if (colors.size() == 1)
        return colors[0].value<QColor>();
    const QPointF end(m_direction == "down" ? 0 : width(), m_direction == "right" ? 0 : height());
    QLinearGradient gradient(QPointF(0, 0), end);
    for (int i = 0; i < colors.size(); ++i)
        gradient.setColorAt(double(i) / double(colors.size() - 1), colors[i].value<QColor>());
    return gradient;
}

void GradientShape::paint(QPainter* painter)
{
    const qreal inset = m_borderWidth / 2;
    const QRectF box = boundingRect().adjusted(inset, inset, -inset, -inset);
    const qreal radius = std::min({m_radius, box.width() / 2, box.height() / 2});
    painter->setRenderHint(QPainter::Antialiasing);
    painter->setPen(m_borderWidth > 0 ? QPen(brush(m_borderColors), m_borderWidth) : Qt::NoPen);
    painter->setBrush(brush(m_colors));
    painter->drawRoundedRect(box, radius, radius);
    if (m_text.isEmpty())
        return;
    QFont font;
    font.setPixelSize(m_fontSize);
    const QFontMetricsF metrics(font);
    const QPointF start((width() - metrics.horizontalAdvance(m_text)) / 2,
                        (height() + metrics.capHeight()) / 2); // ideographs sink a little below the line
    QPainterPath word;
    word.addText(start, font, m_text);
    painter->setPen(Qt::NoPen);
    painter->setBrush(brush(m_borderColors));
    painter->drawPath(word);
}

} // namespace portal
