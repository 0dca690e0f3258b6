#include "portal/app/views/photos.h"

#include "portal/app/core/answer.h"
#include "portal/app/core/app_context.h"
#include "portal/app/core/device.h"

#include <QBuffer>
#include <QImageReader>
#include <QQuickWindow>
#include <QSGImageNode>
#include <QThreadPool>

namespace portal {

Task<QList<QByteArray>> pickPhotos(int most)
{
    const QString storage = "storage";
    const PermissionAnswer permission = co_await requestPermission(storage);
    if (permission != PermissionAnswer::Granted)
        co_return QList<QByteArray>();
    const QVariant picked = co_await app().bridge.call("pickImages", most);
    QList<QByteArray> files;
    for (const QVariant& file : picked.toList())
        if (!file.toByteArray().isEmpty() && files.size() < most)
            files += file.toByteArray();
    co_return files;
}

Task<QByteArray> takePhoto()
{
    const QString camera = "camera";
    const PermissionAnswer permission = co_await requestPermission(camera);
    if (permission != PermissionAnswer::Granted)
        throw Failure("the camera may not be used");
    const QVariant taken = co_await app().bridge.call("takePhoto");
    co_return taken.toByteArray();
}

QFuture<QImage> readPhoto(const QByteArray& file, int side)
{
    const Answer<QImage> answer;
    QThreadPool::globalInstance()->start([answer, file, side] {
        QBuffer buffer;
        buffer.setData(file);
        QImageReader reader(&buffer);
        reader.setAutoTransform(true);
        if (const QSize size = reader.size(); size.width() > side || size.height() > side)
            reader.setScaledSize(size.scaled(side, side, Qt::KeepAspectRatio)); // a JPEG never gets its full size
        answer.give(reader.read().convertToFormat(QImage::Format_ARGB32_Premultiplied));
    });
    return answer.future();
}

PhotoView::PhotoView(QQuickItem* parent) : QQuickItem(parent)
{
    setFlag(ItemHasContents);
}

void PhotoView::setPhoto(const QImage& photo)
{
    if (photo.cacheKey() == m_photo.cacheKey())
        return;
    m_photo = photo;
    m_isNew = true;
    setImplicitSize(photo.width(), photo.height());
    update();
    emit photoChanged();
}

QSGNode* PhotoView::updatePaintNode(QSGNode* node, UpdatePaintNodeData*)
{
    auto* image = static_cast<QSGImageNode*>(node);
    if (m_photo.isNull()) {
        delete image;
        return nullptr;
    }
    const bool isFirst = !image;
    if (isFirst) {
        image = window()->createImageNode();
        image->setOwnsTexture(true);
        image->setFiltering(QSGTexture::Linear);
    }
    if (isFirst || std::exchange(m_isNew, false))
        image->setTexture(window()->createTextureFromImage(m_photo));
    image->setRect(boundingRect());
    return image;
}

} // namespace portal
