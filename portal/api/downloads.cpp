#include "portal/api/downloads.h"

#include "portal/api/api_client.h"
#include "portal/api/identity.h"
#include "portal/app/core/app_context.h"
#include "portal/app/core/helpers.h"
#include "portal/codec/gbk.h"

#include <QDir>
#include <QFile>
#include <QFileInfo>
#include <QImageReader>
#include <QSet>

#include <filesystem>
#include <limits>

namespace portal {
namespace {

// The file beside the target that a download fills. Two downloads of one file don't share it.
class PartFile {
public:
    explicit PartFile(const QString& target) : name(target + ".part")
    {
        for (int other = 2; underWay().contains(name); ++other)
            name = QString("%1.%2.part").arg(target).arg(other);
        underWay().insert(name);
    }
    ~PartFile()
    {
        QFile::remove(name);
        underWay().remove(name);
    }
    PartFile(const PartFile&) = delete;

    QString name;

private:
    static QSet<QString>& underWay()
    {
        static QSet<QString> names;
        return names;
    }
};

HttpRequest plainGet(const QString& address)
{
    HttpRequest request;
    request.method = "GET";
    request.path = address;
    request.headers = {{"Connection", "Keep-Alive"}};
    request.connectMs = 10000;
    return request;
}

} // namespace

DownloadError& lastDownloadError()
{
    static DownloadError error;
    return error;
}

Task<> fetchFile(QString address, QString path, DownloadOptions options)
{
    const QString folder = QFileInfo(path).path();
    if (!QDir().mkpath(folder))
        throw Failure("the folder " + folder + " can't be made");
    const PartFile part(path);
    HttpRequest request = plainGet(address);
    request.saveTo = part.name;
    request.progress = std::move(options.progress);
    request.receiveMs = options.receiveMs;
    request.most = options.most;
    request.cancel = options.cancel;
    const auto sent = std::make_shared<const HttpRequest>(std::move(request));
    co_await apiClient().files->send(sent);
    std::filesystem::rename(part.name.toStdString(), path.toStdString());
}

Task<bool> FileDownloader::download(QString address, QString path, DownloadOptions options)
{
    try {
        co_await fetchFile(address, path, options);
        co_return true;
    } catch (const HttpError& error) {
        qInfo("download from %s failed, error: %s",
              qUtf8Printable(QUrl(address).toString(QUrl::RemoveQuery | QUrl::RemoveUserInfo)), error.what());
        const QString text = "url : " + address + ", " + error.message + ", errorType : " + kindName(error.kind);
        DownloadError& last = lastDownloadError();
        last.httpErrorType = error.kind;
        last.message = last.detail = text;
        copyToClipboard(text);
    }
    co_return false;
}

// Awaited calls get no default options: g++ 12 destroys such an argument twice.
Task<bool> FileDownloader::download(const QString& address, const QString& path)
{
    return download(address, path, DownloadOptions());
}

Task<qint64> FileDownloader::headContentLength(QString address, CancelToken cancel)
{
    HttpRequest request = plainGet(address);
    request.method = "HEAD";
    request.cancel = cancel;
    request.most = std::numeric_limits<qint64>::max(); // of a file that doesn't come
    const auto sent = std::make_shared<const HttpRequest>(std::move(request));
    const HttpReply reply = co_await apiClient().files->send(sent);
    const QByteArray* length = findHeader(reply.headers, "content-length");
    co_return length ? length->toLongLong() : 0;
}

QString appendTimerParam(const QString& address)
{
    return address.contains('?') ? address : address + "?timer=" + QString::number(unixtime());
}

QString cachedPicturePath(const QString& address)
{
    const QString plain = address.left(address.contains('?') ? address.lastIndexOf('?') : -1);
    const QString name = plain.mid(plain.lastIndexOf('/') + 1);
    return app().globals.localPath("/veltorImgCache/" + md5Text(plain).left(16) + "_" + name);
}

constexpr qint64 largestPicture = 64 << 20; // bytes

// A Wi-Fi's login page may come in a picture's place.
static bool isPicture(const QString& path)
{
    return QImageReader(path).canRead();
}

Task<QString> cachePicture(QString address, CancelToken cancel)
{
    const QString path = cachedPicturePath(address);
    qInfo("savePath=%s", qUtf8Printable(path));
    if (isPicture(path))
        co_return path;
    DownloadOptions options;
    options.cancel = cancel;
    options.most = largestPicture;
    const bool isThere = co_await FileDownloader::download(address, path, options);
    if (isThere && isPicture(path))
        co_return path;
    QFile::remove(path);
    co_return QString("assets/images/ad_picture_error.png");
}

Task<QString> TextFetcher::get(QString address, HttpHeaders headers, bool gbk)
{
    const QByteArray text = co_await bytes(address, headers);
    co_return gbk ? QString::fromStdString(gbkToUtf8(text.toStdString())) : QString::fromUtf8(text);
}

Task<QByteArray> TextFetcher::bytes(QString address, HttpHeaders headers)
{
    HttpRequest request = plainGet(appendTimerParam(address.trimmed()));
    for (const auto& [name, value] : headers)
        setHeader(request.headers, name, value);
    const auto sent = std::make_shared<const HttpRequest>(std::move(request));
    const HttpReply reply = co_await apiClient().files->send(sent);
    co_return reply.body;
}

} // namespace portal
