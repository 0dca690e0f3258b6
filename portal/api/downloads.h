// Files from the network.
#pragma once

#include "portal/api/http.h"

namespace portal {

// Why the last download failed.
struct DownloadError {
    HttpErrorKind kind = HttpErrorKind::Unknown;
    QString message;
    QString detail;
};
DownloadError& lastDownloadError();

struct DownloadOptions {
    std::function<void(qint64 received, qint64 total)> progress; // total is -1 when it isn't known
    int receiveMs = 300000;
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
Task<qint64> headContentLength(QString address);

} // namespace FileDownloader

// Makes an address without a query unique for each millisecond, so that no cache answers.
QString appendTimerParam(const QString& address);

// Where a picture of this address lies in the local picture cache: its own name, without the address's query.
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
