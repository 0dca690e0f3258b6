// An item that shows an image made in C++.
#pragma once

#include <QImage>
#include <QQuickItem>

namespace portal {

class ImageItem : public QQuickItem {
    Q_OBJECT
public:
    explicit ImageItem(QQuickItem* parent = nullptr);

protected:
    // As large as the item in device pixels. Asked for anew after each update().
    virtual QImage picture(qreal pixelRatio) const = 0;

    void geometryChange(const QRectF& now, const QRectF& before) override;
    void itemChange(ItemChange change, const ItemChangeData& data) override;
    QSGNode* updatePaintNode(QSGNode* old, UpdatePaintNodeData* data) override;
};

} // namespace portal
