#include "portal/launcher/cloud_support.h"

#include "portal/api/endpoints/cloud.h"
#include "portal/api/endpoints/servers.h"

namespace portal {

Task<CloudSupport> checkCloudSupport(qint64 gameServerId, bool is3D, bool stopsCloud)
{
    CloudSupport support;
    const auto answer = co_await api(ep::gameServerSwitch, gameServerId);
    support.server = answer.entity && answer.entity->isSupportCloud == 1;
    if (!support.server)
        co_return support;
    support.device = stopsCloud;
    if (stopsCloud)
        co_return support;
    const List<Num> gameTypes{0, is3D ? 2 : 1};
    const int idle = 0;
    const auto devices = co_await api(ep::queryBriefList, gameTypes, idle);
    support.device = !devices.entity.empty();
    co_return support;
}

} // namespace portal
