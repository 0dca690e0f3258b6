// A folder that may be large: it is measured and deleted off the main thread.
#pragma once

#include <QFuture>
#include <QString>

namespace portal {

// In bytes. What can't be read counts as nothing; links aren't followed.
QFuture<qint64> folderSize(const QString& folder);
// With everything in it. Ends with a Failure when something stays.
QFuture<bool> deleteFolder(const QString& folder);

// "12.34", in units of 1,048,576 bytes.
QString formatMegabytes(qint64 bytes);

} // namespace portal
