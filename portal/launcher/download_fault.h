// Why a game's files couldn't be brought up to date. People see the code, and the operators the rest.
#pragma once

#include "portal/api/http.h"

namespace portal {

enum class DownloadErrorKind {
    NONE = 0,
    SO_XML_DOWN = 3,
    SO_DOWN = 4,
    SO_SIZE = 8,
    UNZIP = 9,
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

class DownloadException : public std::runtime_error {
public:
    DownloadException(DownloadErrorKind kind, const QString& message, const QString& clip,
                      HttpErrorKind transport = HttpErrorKind::Unknown)
        : runtime_error((message + QString::number(int(kind)) + ": " + clip).toStdString()), code(int(kind)),
          message(message), clip(clip), transport(transport)
    {
    }
    int code;
    QString message;
    QString clip; // what each try said
    HttpErrorKind transport;
};

} // namespace portal
