// Pictures for QML: loaded from files, the app's resources or the network, then cut, scaled and rounded off the main
// thread. A picture that can't be had becomes its error picture.
#pragma once

#include "portal/app/core/clock.h"

#include <QFuture>
#include <QQuickAsyncImageProvider>
#include <QUrl>

#include <functional>

namespace portal {

// The bytes behind an address; empty when they can't be had. Called on the main thread.
using FetchPicture = std::function<QFuture<QByteArray>(const QUrl& address)>;

// Downloads through a cache on disk.
FetchPicture picturesFromNet(const QString& cacheFolder);

class Pictures : public QQuickAsyncImageProvider {
public:
    explicit Pictures(FetchPicture fetch);
    QQuickImageResponse* requestImageResponse(const QString& id, const QSize& size) override;

    // The address for an Image. `fit` is fill, cover, contain, width, height or banner. A picture from the network is
    // asked for up to `tries` times.
    static QString address(const QString& source, const QUrl& error, const QString& fit, qreal radius, int tries = 1);

private:
    struct Request;
    void load(const Request& request, int tries);

    FetchPicture m_fetch;
    QObject m_home; // on the main thread
    std::vector<Timer> m_retries;
};

// Asks the picture's server for no more points than are shown.
QString ossResizeUrl(const QString& address, double width);

// Where a picture of `size` goes in a box.
QRectF placePicture(const QSizeF& size, const QSizeF& box, const QString& fit);
// Cuts or scales a picture into a box and rounds its corners.
QImage layOut(const QImage& picture, const QSize& box, const QString& fit, qreal radius);

// Stands in for pictures of the app that aren't there: a quiet box with the name in it.
class MissingPictures : public QQuickImageProvider {
public:
    MissingPictures() : QQuickImageProvider(Image) {}
    QImage requestImage(const QString& id, QSize* size, const QSize& wanted) override;
};

} // namespace portal
