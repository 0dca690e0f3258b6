// When the great monsters that are dead come back, for the big map.
#include "game/data/map_tables.h"
#include "game/protocol/map_messages.h"
#include "sample/server/town.h"

#include "game/data/creature_tables.h"

#include <fmt/format.h>

namespace sample {
namespace {

using namespace protocol;

void OnBossList(Client& client, const MapBossRefreshListReq&)
{
    const LivingMap* const life = MapOf(client);
    std::string list;
    for (const MapiconDB* const mark : MapiconDBMgr::Instance().GetData()) {
        const MonsterDB* const boss = MonsterDBMgr::Instance().GetByKeyName(mark->MonsterName);
        const std::optional<int> seconds = life && boss ? life->ComesBackIn(boss->Id) : std::nullopt;
        if (seconds.value_or(0) > 0)
            list += fmt::format(R"({}{{"id":{},"x":{},"y":{},"t":{}}})", list.empty() ? "" : ",", boss->Id, mark->MapX,
                                mark->MapY, *seconds);
    }
    MapBossRefreshListAck ack;
    ack.json = R"({"bosslist":[)" + list + "]}";
    client.Send(ack);
}

const Enter s_bosses{{.inWorld = {On(OnBossList)}}};

} // namespace
} // namespace sample
