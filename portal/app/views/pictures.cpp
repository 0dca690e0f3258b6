#include "portal/app/views/pictures.h"

#include "portal/app/core/app_context.h"
#include "portal/app/core/network_lines.h"

#include <QBuffer>
#include <QDebug>
#include <QFile>
#include <QFutureWatcher>
#include <QGuiApplication>
#include <QImageReader>
#include <QNetworkAccessManager>
#include <QNetworkDiskCache>
#include <QNetworkReply>
#include <QPainter>
#include <QPainterPath>
#include <QThreadPool>
#include <QUrlQuery>

#include <memory>
#include <mutex>

namespace portal {

namespace {

constexpr qint64 largestSide = 8192;       // larger pictures are refused before they are decoded
constexpr qint64 largestFile = 64 << 20;   // bytes
constexpr qint64 cacheSize = 200ll << 20;  // bytes on disk
constexpr double bannerShape = 16.0 / 9.0; // pictures flatter than this fill the width

// Keeps also pictures whose server says nothing about their life.
class PictureCache : public QNetworkDiskCache {
public:
    using QNetworkDiskCache::QNetworkDiskCache;
    QIODevice* prepare(const QNetworkCacheMetaData& told) override { return QNetworkDiskCache::prepare(dated(told)); }
    void updateMetaData(const QNetworkCacheMetaData& told) override { QNetworkDiskCache::updateMetaData(dated(told)); }

private:
    static QNetworkCacheMetaData dated(QNetworkCacheMetaData about)
    {
        constexpr int usualDays = 30;
        if (!about.expirationDate().isValid())
            about.setExpirationDate(QDateTime::currentDateTimeUtc().addDays(usualDays));
        return about;
    }
};

struct Look {
    QString error; // a file
    QString fit;
    qreal radius = 0; // in pixels
    QSize box;        // none: as large as the picture
};

QString localPath(const QUrl& address)
{
    return address.scheme() == "qrc" ? ':' + address.path() : address.toLocalFile();
}

QByteArray readAll(const QString& path)
{
    QFile file(path);
    return !path.isEmpty() && file.open(QFile::ReadOnly) ? file.read(std::min(file.size(), largestFile)) : QByteArray();
}

// Decodes no larger than the box needs.
QImage decode(QByteArray bytes, const Look& look)
{
    QBuffer buffer(&bytes);
    QImageReader reader(&buffer);
    reader.setAutoTransform(true);
    const QSize natural = reader.size();
    if (natural.width() > largestSide || natural.height() > largestSide)
        return {};
    if (!look.box.isEmpty() && !natural.isEmpty() &&
        !(reader.transformation() & QImageIOHandler::TransformationRotate90)) {
        const QSize placed = placePicture(natural, look.box, look.fit).size().toSize();
        if (placed.width() < natural.width() || reader.format() == "svg")
            reader.setScaledSize(placed.expandedTo({1, 1}));
    }
    return reader.read();
}

QImage compose(const QByteArray& bytes, const Look& look)
{
    QImage picture = decode(bytes.isNull() ? QByteArray("") : bytes, look);
    QString fit = look.fit;
    if (picture.isNull() && !look.error.isEmpty()) {
        fit = "cover";
        Look own = look;
        own.fit = fit;
        picture = decode(readAll(look.error), own);
    }
    if (picture.isNull())
        picture = QImage(1, 1, QImage::Format_ARGB32_Premultiplied), picture.fill(Qt::transparent);
    return layOut(picture, look.box.isEmpty() ? picture.size() : look.box, fit, look.radius);
}

// What is under way for a picture. The response lives and ends on QML's picture thread, the work is done on others.
class Order {
public:
    explicit Order(QObject* response) : m_response(response) {}

    void deliver(const QImage& picture)
    {
        const std::scoped_lock lock(m_guard);
        if (!m_response)
            return;
        m_picture = picture;
        QMetaObject::invokeMethod(m_response, "finished", Qt::QueuedConnection);
        m_response = nullptr;
    }
    const QImage& picture() const { return m_picture; }

private:
    std::mutex m_guard;
    QObject* m_response; // until it was told
    QImage m_picture;
};

class Response : public QQuickImageResponse {
public:
    QQuickTextureFactory* textureFactory() const override
    {
        return QQuickTextureFactory::textureFactoryForImage(order->picture());
    }
    void cancel() override { order->deliver({}); } // QML frees a response only once it has finished

    const std::shared_ptr<Order> order = std::make_shared<Order>(this);
};

} // namespace

QString ossResizeUrl(const QString& address, double width)
{
    const QString resize = "x-oss-process=image/resize";
    if (address.isEmpty() || address.contains(resize))
        return address;
    const int points = int(qApp->devicePixelRatio() * width);
    return address + (address.contains('?') ? "&" : "?") + resize + ",w_" + QString::number(points);
}

QRectF placePicture(const QSizeF& size, const QSizeF& box, const QString& fit)
{
    if (size.isEmpty() || fit == "fill")
        return {QPointF(0, 0), box};
    const qreal across = box.width() / size.width();
    const qreal down = box.height() / size.height();
    const bool wide = bannerShape <= size.width() / size.height();
    const qreal scale = fit == "cover"                                ? std::max(across, down)
                        : fit == "width" || (fit == "banner" && wide) ? across
                        : fit == "height" || fit == "banner"          ? down
                                                                      : std::min(across, down);
    const QSizeF placed = size * scale;
    return {QPointF((box.width() - placed.width()) / 2, (box.height() - placed.height()) / 2), placed};
}

QImage layOut(const QImage& picture, const QSize& box, const QString& fit, qreal radius)
{
    if (radius <= 0 && picture.size() == box)
        return picture;
    QImage shown(box, QImage::Format_ARGB32_Premultiplied);
    shown.fill(Qt::transparent);
    QPainter painter(&shown);
    painter.setRenderHints(QPainter::Antialiasing | QPainter::SmoothPixmapTransform);
    const QRectF place = placePicture(picture.size(), box, fit);
    if (radius > 0) {
        QPainterPath corners;
        corners.addRoundedRect(place.intersected(QRectF(QPointF(0, 0), box)), radius, radius);
        QBrush brush(picture);
        QTransform move;
        move.translate(place.x(), place.y());
        move.scale(place.width() / picture.width(), place.height() / picture.height());
        brush.setTransform(move);
        painter.fillPath(corners, brush);
    } else {
        painter.drawImage(place, picture);
    }
    return shown;
}

Pictures::Pictures(FetchPicture fetch) : m_fetch(std::move(fetch)) {}

QString Pictures::address(const QString& source, const QUrl& error, const QString& fit, qreal radius, int tries)
{
    if (source.startsWith("image:"))
        return source;
    QUrlQuery query;
    query.addQueryItem("from", QString::fromLatin1(source.toUtf8().toBase64(QByteArray::Base64UrlEncoding)));
    if (error.scheme() != "image")
        query.addQueryItem("error",
                           QString::fromLatin1(localPath(error).toUtf8().toBase64(QByteArray::Base64UrlEncoding)));
    query.addQueryItem("fit", fit);
    query.addQueryItem("radius", QString::number(radius));
    query.addQueryItem("tries", QString::number(tries));
    return "image://picture/" + query.toString();
}

struct Pictures::Request {
    QUrl from;
    std::shared_ptr<Order> order;
    Look look;
};

// Runs on QML's picture thread.
QQuickImageResponse* Pictures::requestImageResponse(const QString& id, const QSize& size)
{
    const QUrlQuery query(id);
    const auto text = [&](const char* key) {
        return QString::fromUtf8(
            QByteArray::fromBase64(query.queryItemValue(key).toLatin1(), QByteArray::Base64UrlEncoding));
    };
    const Look look{text("error"), query.queryItemValue("fit"), query.queryItemValue("radius").toDouble(), size};
    const QString source = text("from");
    const QUrl from = source.startsWith('/') ? QUrl::fromLocalFile(source) : QUrl(source);
    auto* response = new Response;
    const std::shared_ptr<Order> order = response->order;
    if (from.scheme() != "http" && from.scheme() != "https") {
        QThreadPool::globalInstance()->start(
            [order, look, path = localPath(from)] { order->deliver(compose(readAll(path), look)); });
        return response;
    }
    const Request request{from, order, look};
    const int tries = query.queryItemValue("tries").toInt();
    QMetaObject::invokeMethod(&m_home, [this, request, tries] { load(request, tries); });
    return response;
}

void Pictures::load(const Request& request, int tries)
{
    constexpr int retryMs = 100;
    auto* watcher = new QFutureWatcher<QByteArray>(&m_home);
    QObject::connect(watcher, &QFutureWatcherBase::finished, &m_home, [this, watcher, request, tries] {
        const QByteArray bytes = watcher->future().resultCount() > 0 ? watcher->result() : QByteArray();
        watcher->deleteLater();
        if (bytes.isEmpty() && tries > 1) {
            std::erase_if(m_retries, [](const Timer& timer) { return !timer.running(); });
            m_retries.push_back(app().clock.after(retryMs, [this, request, tries] { load(request, tries - 1); }));
            return;
        }
        QThreadPool::globalInstance()->start(
            [request, bytes] { request.order->deliver(compose(bytes, request.look)); });
    });
    watcher->setFuture(m_fetch(request.from));
}

// A request without an answer may have gone to a connection that had died: then another one goes to a new one.
static void fetch(NetworkLines& lines, const QUrl& address, const Answer<QByteArray>& bytes, bool isFirst)
{
    QNetworkRequest request(address);
    request.setAttribute(QNetworkRequest::CacheLoadControlAttribute, QNetworkRequest::PreferCache);
    request.setTransferTimeout(30000);
    QNetworkReply* reply = lines.send([&](QNetworkAccessManager& manager) { return manager.get(request); });
    QObject::connect(reply, &QNetworkReply::downloadProgress, reply, [reply](qint64 got, qint64) {
        if (got > largestFile)
            reply->abort();
    });
    QObject::connect(reply, &QNetworkReply::finished, reply, [&lines, reply, bytes, address, isFirst] {
        reply->deleteLater();
        const bool isAnswered = reply->attribute(QNetworkRequest::HttpStatusCodeAttribute).isValid();
        if (isFirst && !isAnswered && reply->error() == QNetworkReply::OperationCanceledError)
            return fetch(lines, address, bytes, false);
        QByteArray file = reply->error() == QNetworkReply::NoError ? reply->readAll() : QByteArray();
        QBuffer buffer(&file);
        if (!QImageReader(&buffer).canRead()) // a Wi-Fi's login page, say; the picture may come the next time
            reply->manager()->cache()->remove(address);
        bytes.give(file);
    });
}

FetchPicture picturesFromNet(const QString& cacheFolder)
{
    const auto cache = std::make_shared<PictureCache>(); // of all managers: each would look through all files first
    cache->setCacheDirectory(cacheFolder);
    cache->setMaximumCacheSize(cacheSize);
    const auto lines = std::make_shared<NetworkLines>([cache](QNetworkAccessManager& manager) {
        manager.setCache(cache.get());
        cache->setParent(nullptr);
        QObject::connect(&manager, &QObject::destroyed, [kept = cache] {}); // it goes after them
    });
    return [lines](const QUrl& address) {
        const Answer<QByteArray> bytes;
        fetch(*lines, address, bytes, true);
        return bytes.future();
    };
}

QImage MissingPictures::requestImage(const QString& id, QSize* size, const QSize& wanted)
{
    const QSize box = wanted.isEmpty() ? QSize(96, 96) : wanted;
    QImage picture(box, QImage::Format_ARGB32_Premultiplied);
    picture.fill(Qt::transparent);
    QPainter painter(&picture);
    painter.setRenderHint(QPainter::Antialiasing);
    const QColor tint = QColor::fromHsl(int(qHash(id) % 360), 70, 150);
    painter.setPen(Qt::NoPen);
    painter.setBrush(tint.lighter(130));
    const qreal corner = std::min(box.width(), box.height()) * 0.12;
    painter.drawRoundedRect(QRectF(QPointF(0, 0), box), corner, corner);
    if (box.width() >= 80 && box.height() >= 24) {
        QFont font = painter.font();
        font.setPixelSize(std::clamp(box.height() / 5, 9, 22));
        painter.setFont(font);
        painter.setPen(tint.darker(220));
        painter.drawText(picture.rect().adjusted(4, 4, -4, -4), Qt::AlignCenter | Qt::TextWrapAnywhere,
                         id.mid(id.lastIndexOf('/') + 1));
    }
    if (size)
        *size = box;
    return picture;
}

} // namespace portal
