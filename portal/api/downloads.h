// Files from the network.
#pragma once

#include "portal/api/http.h"

namespace portal {

// What couldn't be brought up to date. People see the number, and the operators get it.
enum class DownloadErrorKind {
    NONE = 0,
    CLIENT_VERSION_DOWN = 1,
    SO_XML_DOWN = 3,
    SO_DOWN = 4,
    SO_SIZE = 8,
    UNZIP = 9,
    OEMSERVERLIST_DOWN = 13,
    OFFICIAL_LIST_DOWN = 17,
    OFFICIAL_DOWN = 18,
    OFFICIAL_MD5 = 20,
    OFFICIAL_SIZE = 22,
    EXTRA_LIST_DOWN = 23,
    EXTRA_DOWN = 24,
    EXTRA_MD5 = 26,
    EXTRA_SIZE = 27,
    SERVER_LIST_SAVE = 38,
    START_SETTING_SAVE = 39,
    USER_DOWN = 40,
    USER_MD5 = 42,
    USER_SIZE = 43,
};

// Why the last download failed.
struct DownloadError {
    DownloadErrorKind kind = DownloadErrorKind::NONE;
    HttpErrorKind httpErrorType = HttpErrorKind::Unknown;
    QString message;
    QString detail;
};
DownloadError& lastDownloadError();

// What breaks off begins anew: of a large file more is lost than a tunnel's two minutes.
constexpr int largeFileMs = 120000;

struct DownloadOptions {
    std::function<void(qint64 received, qint64 total)> progress; // total is -1 when it isn't known
    int receiveMs = 30000;   // from one piece to the next: a line may die without a word while the phone sleeps
    qint64 most = 512 << 20; // bytes; whoever knows the file's size says it
    CancelToken cancel;
};

// The file appears under its name only when it is complete. Throws an HttpError when the network failed, and a Failure
// when its folder can't be made.
Task<> fetchFile(QString address, QString path, DownloadOptions options);

namespace FileDownloader {

// The same for callers that only want to know whether it worked: lastDownloadError() and the clipboard tell why the
// network failed. Other failures are thrown.
Task<bool> download(QString address, QString path, DownloadOptions options);
Task<bool> download(const QString& address, const QString& path);
// How large the file is; 0 when the server doesn't say. Failures are thrown.
Task<qint64> headContentLength(QString address, CancelToken cancel);

} // namespace FileDownloader

// Makes an address without a query unique for each millisecond, so that no cache answers.
QString appendTimerParam(const QString& address);

// Where a picture of this address, whatever its query, lies in the local picture cache.
QString cachedPicturePath(const QString& address);
// The path to show it from: the cached file, which is downloaded when it is missing, or the built-in error picture.
Task<QString> cachePicture(QString address, CancelToken cancel);

// Texts from other servers than the backend, without its headers and cookies. Failures are thrown.
class TextFetcher {
public:
    // A GBK text is asked for with `gbk`.
    static Task<QString> get(QString address, HttpHeaders headers = {}, bool gbk = false);
    static Task<QByteArray> bytes(QString address, HttpHeaders headers = {});
};

} // namespace portal
