#include "portal/app/core/task.h"

#include <QDebug>

#include <cxxabi.h>

#include <cstdlib>
#include <typeinfo>

namespace portal {

void logException(const std::exception& error)
{
    const std::unique_ptr<char, decltype(&std::free)> type(
        abi::__cxa_demangle(typeid(error).name(), nullptr, nullptr, nullptr), std::free);
    qInfo("Error: %s %s ", type ? type.get() : "exception", error.what());
}

} // namespace portal
