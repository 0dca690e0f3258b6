// The user's own photos: from the album or the camera, and shown by views.
#pragma once

#include "portal/app/core/task.h"

#include <QFuture>
#include <QImage>
#include <QQuickItem>

namespace portal {

// Asks for the permission and opens the album. Nothing when the user chose none, or may not.
Task<QList<QByteArray>> pickPhotos(int most);
Task<QByteArray> takePhoto();

// Upright, as the camera was held, and scaled down so that neither side is longer than `side`. Runs on another thread;
// null when it is no picture.
QFuture<QImage> readPhoto(const QByteArray& file, int side);

// Shows a picture that a controller holds, stretched over the item. Its implicit size is the picture's.
class PhotoView : public QQuickItem {
    Q_OBJECT
    Q_PROPERTY(QImage photo READ photo WRITE setPhoto NOTIFY photoChanged)
public:
    explicit PhotoView(QQuickItem* parent = nullptr);

    QImage photo() const { return m_photo; }
    void setPhoto(const QImage& photo);

signals:
    void photoChanged();

protected:
    QSGNode* updatePaintNode(QSGNode* node, UpdatePaintNodeData*) override;

private:
    QImage m_photo;
    bool m_isNew = true;
};

} // namespace portal
