#include "portal/app/core/task.h"

#include <QDebug>

namespace portal {

void logFailedStep(const std::exception& error)
{
    qInfo("a step failed: %s", error.what());
}

} // namespace portal
