#include "portal/app/views/gradient_shape.h"

#include <QLinearGradient>
#include <QPainter>
#include <QQuickWindow>
#include <QSGImageNode>

#include <memory>

namespace portal {

namespace {

// Keeps the texture itself: not every renderer's image node frees one that is replaced.
struct PictureNode : QSGNode {
    explicit PictureNode(QSGImageNode* shown) : image(shown)
    {
        image->setFiltering(QSGTexture::Linear);
        appendChildNode(image);
    }
    void show(QSGTexture* next)
    {
        image->setTexture(next);
        texture.reset(next);
    }

    QSGImageNode* image; // a child, deleted with this node
    std::unique_ptr<QSGTexture> texture;
};

} // namespace

GradientShape::GradientShape(QQuickItem* parent) : QQuickItem(parent)
{
    setFlag(ItemHasContents);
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

void GradientShape::geometryChange(const QRectF& now, const QRectF& before)
{
    QQuickItem::geometryChange(now, before);
    if (now.size() != before.size())
        update();
}

void GradientShape::itemChange(ItemChange change, const ItemChangeData& data)
{
    QQuickItem::itemChange(change, data);
    if (change == ItemDevicePixelRatioHasChanged)
        update();
}

QSGNode* GradientShape::updatePaintNode(QSGNode* old, UpdatePaintNodeData*)
{
    auto* node = static_cast<PictureNode*>(old);
    if (width() <= 0 || height() <= 0) {
        delete node;
        return nullptr;
    }
    if (!node)
        node = new PictureNode(window()->createImageNode());
    node->show(window()->createTextureFromImage(picture(window()->effectiveDevicePixelRatio())));
    node->image->setRect(boundingRect());
    return node;
}

} // namespace portal
