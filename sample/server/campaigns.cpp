// Campaigns: something is always going on, and something else begins soon.
#include "sample/server/feature.h"
#include "sample/server/players.h"
#include "sample/server/world_time.h"

#include "game/protocol/room_messages.h"

#include <fmt/format.h>

#include <algorithm>
#include <map>
#include <utility>

namespace sample {
namespace {

using namespace protocol;

struct Campaign {
    u32 id;
    const char* name;
    int begins, ends; // minutes from the server's start, and then again and again
    u32 from, to;     // levels
    u8 entries;       // 0: any number
    const char *person, *words, *award;
};
constexpr Campaign kCampaigns[] = {
    {1, "夜放河灯", -60, 45, 1, 99, 0, "渔娘阿汐", "到河边去，把灯放进水里。\\n灯越多，河越亮。", "蓝莲汁 三瓶"},
    {2, "猎狐会", -20, 30, 10, 60, 3, "猎户石老", "晚汀野的狐狸又来偷灯了。\\n一个人三次。", "狐尾草 五株"},
    {3, "抢渡口", 2, 60, 1, 99, 1, "渡工阿槐", "先到沉钟渡的家族守着它。", "铜灯佩 一枚"},
    {4, "钟声", 90, 120, 30, 99, 2, "说书人闻先生", "雾里的钟响三下，就要开始了。", "归灯符 两张"},
    {5, "晨练", -240, -180, 1, 99, 0, "铁匠顾三", "每天早上在镇门外。", "经验"},
};

constexpr int kAgain = 360; // minutes from one beginning to the next

struct Running {
    int64_t since = TimeOfDay();
    std::map<u32, int> told; // which beginning of a campaign everybody has heard of
};
// The campaign's number and which time it is: each has entries of its own.
using Entries = std::map<std::pair<u32, int>, u8>;

int Minutes(GameServer& server)
{
    return int((TimeOfDay() - server.Get<Running>().since) / 60'000);
}

// Which time it is for the campaign. The next one counts from an hour before it begins.
int Turn(GameServer& server, const Campaign& one)
{
    return std::max(Minutes(server) - one.begins + 60, 0) / kAgain;
}

std::string HourOf(GameServer& server, int minutes)
{
    constexpr int kZone = 8 * 60, kDay = 24 * 60; // minutes; as the clocks of all servers
    const int time = int((server.Get<Running>().since / 60'000 + minutes + kZone) % kDay);
    return fmt::format("{:02}:{:02}:00", time / 60, time % 60);
}

void OnList(Client& client, const CampaignListReq&)
{
    enum : u8 { Waiting = 1, Runs, Over };
    GameServer& server = client.Server();
    CampaignListAck ack;
    ack.svr_time = UnixTime();
    for (const Campaign& one : kCampaigns) {
        const int turn = Turn(server, one), now = Minutes(server) - turn * kAgain;
        ack.campaigns.push_back({.id = one.id,
                                 .name = one.name,
                                 .begin = HourOf(server, one.begins + turn * kAgain),
                                 .end = HourOf(server, one.ends + turn * kAgain),
                                 .minlevel = one.from,
                                 .maxlevel = one.to,
                                 .count = client.Get<Entries>()[{one.id, turn}],
                                 .max_count = one.entries,
                                 .status = now < one.begins ? u8(Waiting)
                                           : now < one.ends ? u8(Runs)
                                                            : u8(Over)});
    }
    client.Send(ack);
}

const Campaign* Find(u32 id)
{
    const auto found = std::ranges::find(kCampaigns, id, &Campaign::id);
    return found == std::end(kCampaigns) ? nullptr : found;
}

void OnDetail(Client& client, const CampaignDetailReq& request)
{
    if (const Campaign* const one = Find(request.id))
        client.Send(CampaignDetailAck{one->id, one->person, one->words, one->award});
}

void OnJoin(Client& client, const CampaignJoinNtf& request)
{
    const Campaign* const one = Find(request.id);
    if (!one)
        return;
    u8& count = client.Get<Entries>()[{one->id, Turn(client.Server(), *one)}];
    if (one->entries != 0 && count >= one->entries)
        return;
    ++count;
    Players::Tell(client, fmt::format("你参加了{}。", one->name));
}

void OnLives(GameServer& server)
{
    for (const Campaign& one : kCampaigns)
        if (const int turn = Turn(server, one), begins = one.begins + turn * kAgain;
            begins > 0 && Minutes(server) >= begins &&
            std::exchange(server.Get<Running>().told[one.id], turn + 1) != turn + 1)
            server.SendAll(CampaignRunNtf{one.id});
}

const Enter s_campaigns{{.inWorld = {On(OnList), On(OnDetail), On(OnJoin)}, .lives = OnLives}};

} // namespace
} // namespace sample
