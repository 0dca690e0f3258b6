#include "portal/app/views/image_item.h"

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

ImageItem::ImageItem(QQuickItem* parent) : QQuickItem(parent)
{
    setFlag(ItemHasContents);
}

void ImageItem::geometryChange(const QRectF& now, const QRectF& before)
{
    QQuickItem::geometryChange(now, before);
    if (now.size() != before.size())
        update();
}

void ImageItem::itemChange(ItemChange change, const ItemChangeData& data)
{
    QQuickItem::itemChange(change, data);
    if (change == ItemDevicePixelRatioHasChanged)
        update();
}

QSGNode* ImageItem::updatePaintNode(QSGNode* old, UpdatePaintNodeData*)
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
