// Great monsters that are dead, for the big map. The turtle of the field sleeps for a while after the server starts.
#include "game/data/creature_tables.h"
#include "game/protocol/map_messages.h"
#include "sample/server/feature.h"

#include <fmt/format.h>

namespace sample {
namespace {

using namespace protocol;

void OnBossList(Client& client, const MapBossRefreshListReq&)
{
    constexpr int Sleeps = 95; // seconds
    MapBossRefreshListAck ack;
    const MonsterDB* turtle = MonsterDBMgr::Instance().GetByKeyName("bell_turtle");
    ack.json = fmt::format(R"({{"bosslist":[{{"id":{},"x":100,"y":20,"t":{}}}]}})", turtle ? turtle->Id : 0, Sleeps);
    client.Send(ack);
}

const Enter s_bosses{{.inWorld = {On(OnBossList)}}};

} // namespace
} // namespace sample
