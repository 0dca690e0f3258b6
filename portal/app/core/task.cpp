#include "portal/app/core/task.h"

#include "common/type_name.h"

#include <QDebug>

#include <typeinfo>

namespace portal {

void logException(const std::exception& error)
{
    qInfo("Error: %s %s ", common::TypeName(typeid(error)).c_str(), error.what());
}

} // namespace portal
