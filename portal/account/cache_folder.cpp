#include "portal/account/cache_folder.h"

#include "portal/app/core/answer.h"

#include <QThreadPool>

#include <filesystem>

namespace portal {

QFuture<qint64> folderSize(const QString& folder)
{
    const Answer<qint64> answer;
    QThreadPool::globalInstance()->start([answer, path = folder.toStdString()] {
        constexpr auto careful = std::filesystem::directory_options::skip_permission_denied;
        qint64 size = 0;
        std::error_code fault;
        std::filesystem::recursive_directory_iterator entry(path, careful, fault);
        for (; !fault && entry != end(entry); entry.increment(fault)) {
            std::error_code unreadable;
            if (entry->symlink_status(unreadable).type() == std::filesystem::file_type::regular)
                size += unreadable ? 0 : qint64(entry->file_size(unreadable));
        }
        answer.give(size);
    });
    return answer.future();
}

QFuture<bool> deleteFolder(const QString& folder)
{
    const Answer<bool> answer;
    QThreadPool::globalInstance()->start([answer, path = folder.toStdString()] {
        std::error_code fault;
        std::filesystem::remove_all(path, fault);
        if (fault)
            answer.fail(QString::fromStdString(path + ": " + fault.message()));
        else
            answer.give(true);
    });
    return answer.future();
}

QString formatMegabytes(qint64 bytes)
{
    return QString::number(double(bytes) / 1048576, 'f', 2);
}

} // namespace portal
