// Why a game's files couldn't be brought up to date. People see the code, and the operators the rest.
#pragma once

#include "portal/api/downloads.h"

namespace portal {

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
