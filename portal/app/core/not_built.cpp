#include "portal/app/core/not_built.h"

#include <QDebug>
#include <QSet>

namespace portal {

void NotBuilt(const QString& what)
{
    static QSet<QString> told;
    if (!told.contains(what))
        qInfo("not built yet: %s", qUtf8Printable(what));
    told.insert(what);
}

} // namespace portal
