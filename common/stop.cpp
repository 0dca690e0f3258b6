#include "common/stop.h"

#include <utility>

namespace common {
namespace {

thread_local std::stop_token s_stop;

} // namespace

void HeedStop(std::stop_token stop)
{
    s_stop = std::move(stop);
}

const std::stop_token& ThisThreadsStop()
{
    return s_stop;
}

void GoOnOrThrow()
{
    if (s_stop.stop_requested())
        throw StoppedError();
}

} // namespace common
