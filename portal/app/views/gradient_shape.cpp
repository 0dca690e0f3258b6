#include "portal/app/views/gradient_shape.h"

#include <QLinearGradient>
#include <QPainter>

namespace portal {

GradientShape::GradientShape(QQuickItem* parent) : ImageItem(parent)
{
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

QImage GradientShape::picture(qreal pixelRatio) const
{
    QImage image((size() * pixelRatio).toSize().expandedTo({1, 1}), QImage::Format_ARGB32_Premultiplied);
    image.setDevicePixelRatio(pixelRatio);
    image.fill(Qt::transparent);

    const qreal inset = m_borderWidth / 2;
    const QRectF box = boundingRect().adjusted(inset, inset, -inset, -inset);
    const qreal radius = std::min({m_radius, box.width() / 2, box.height() / 2});
    QPainter painter(&image);
    painter.setRenderHint(QPainter::Antialiasing);
    painter.setPen(m_borderWidth > 0 ? QPen(brush(m_borderColors), m_borderWidth) : Qt::NoPen);
    painter.setBrush(brush(m_colors));
    painter.drawRoundedRect(box, radius, radius);
    return image;
}

} // namespace portal
