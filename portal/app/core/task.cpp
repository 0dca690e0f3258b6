#include "portal/app/core/task.h"

#include "common/type_name.h"
#include "portal/app/core/app_context.h"

#include <QDebug>

#include <typeinfo>

namespace portal {

void logException(const std::exception& error)
{
    if (hasApp() && app().clock.isClosed())
        return; // the app ends, and with it what still waits
    qInfo("Error: %s %s ", common::TypeName(typeid(error)).c_str(), error.what());
}

} // namespace portal
