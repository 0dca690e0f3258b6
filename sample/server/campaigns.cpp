// Campaigns: something is always going on for everybody, and something else begins soon.
#include "sample/server/feature.h"
#include "sample/server/growth.h"
#include "sample/server/letters.h"
#include "sample/server/players.h"
#include "sample/server/quests.h"
#include "sample/server/things.h"
#include "sample/server/town.h"
#include "sample/server/world_time.h"

#include "game/data/item_tables.h"
#include "game/protocol/error_codes.h"
#include "game/protocol/room_messages.h"
#include "game/protocol/skill_messages.h"

#include <fmt/format.h>

#include <algorithm>
#include <map>
#include <set>
#include <utility>

#include "game/protocol/tables.h" // behind all others

namespace protocol {
RECORD(SampleEntry, (u32, campaign)(u32, time))
RECORD(SampleEntries, (u16, num)(SampleEntry, list, num))
} // namespace protocol

namespace sample {
namespace {

using namespace protocol;

struct Campaign {
    u32 id;
    const char* name;
    int begins, ends; // minutes from the server's start, and then again and again
    u32 from, to;     // levels
    u8 entries;       // each time
    const char *person, *words, *deed;
    u16 award;
    int amount;
    int experience;  // for each of the role's levels
    int again = 360; // minutes from one beginning to the next
};
constexpr const HuntingGround& kOnBridge = HuntAt("bridge");
constexpr u32 kBridge = 6; // nobody gets anything for coming there, but for helping
constexpr Campaign kCampaigns[] = {
    {1, "夜放河灯", -60, 240, 1, 99, 3, "渔娘阿汐", "到河边去，把灯放进水里。\\n灯越多，河越亮。",
     "灯顺水走了，河亮了一点。", 202, 3, 40},
    {2, "猎狐会", -20, 30, 10, 60, 3, "猎户石老", "晚汀野的狐狸又来偷灯了。\\n一个人三次。",
     "狐狸跑了，灯还在。石老说这就算赢。", 303, 5, 60},
    {3, "抢渡口", 2, 60, 1, 99, 1, "渡工阿槐", "先到沉钟渡的家族守着它。", "你站上了渡口，站到了换岗。", 115, 1, 40},
    {4, "钟声", 90, 120, 30, 99, 2, "说书人闻先生", "雾里的钟响三下，就要开始了。", "钟响了三下，你一下也没漏听。", 203,
     2, 90},
    {5, "晨练", 240, 300, 1, 99, 1, "铁匠顾三", "每天早上在镇门外。", "抡了一百下锤。明天还来。", 201, 5, 80},
    {kBridge, "桥头来客", 15, 25, 1, 99, 1, "巡夜人",
     "雾一重，蟹就上桥，大的小的都来。\\n守十分钟，动过手的人人有份。\\n点“参加”，我带你过去。",
     "桥守住了，雾退了。这是你那一份。", 305, 3, 150, 60},
};

struct Running {
    int64_t since = TimeOfDay();
    std::map<u32, int> told; // which beginning of a campaign everybody has heard of
};
int Minutes(GameServer& server)
{
    return int((TimeOfDay() - server.Get<Running>().since) / 60'000);
}

// Which time it is for the campaign. The next one counts from a while before it begins.
int Lead(const Campaign& one)
{
    return one.again / 6;
}
int Turn(GameServer& server, const Campaign& one)
{
    return std::max(Minutes(server) - one.begins + Lead(one), 0) / one.again;
}

// How often the role has joined it this time.
u8 EntriesOf(Client& client, const Campaign& one)
{
    GameServer& server = client.Server();
    const int since = Minutes(server) - (one.begins + Turn(server, one) * one.again - Lead(one));
    const i64 first = i64(UnixTime()) - 60 * i64(since);
    return u8(std::ranges::count_if(client.OfRole<SampleEntries>().list, [&](const SampleEntry& entry) {
        return entry.campaign == one.id && entry.time >= first;
    }));
}

enum State : u8 { Waiting = 1, Runs, Over };
State StateOf(GameServer& server, const Campaign& one)
{
    const int now = Minutes(server) - Turn(server, one) * one.again;
    return now < one.begins ? Waiting : now < one.ends ? Runs : Over;
}

std::string AwardOf(const Campaign& one, u32 level)
{
    const ItemDB* const row = ItemDBMgr::Instance().Get(one.award);
    return fmt::format("{}×{}、{}经验", row ? row->Name : "", one.amount, one.experience * int(level));
}

u32 LevelOf(Client& client)
{
    return u32(client.Get<Visitor>().look.level);
}

std::string HourOf(GameServer& server, int minutes)
{
    constexpr int kZone = 8 * 60, kDay = 24 * 60; // minutes; as the clocks of all servers
    const int time = int((server.Get<Running>().since / 60'000 + minutes + kZone) % kDay);
    return fmt::format("{:02}:{:02}:00", time / 60, time % 60);
}

void OnList(Client& client, const CampaignListReq&)
{
    GameServer& server = client.Server();
    CampaignListAck ack;
    ack.svr_time = UnixTime();
    for (const Campaign& one : kCampaigns) {
        const int turn = Turn(server, one);
        ack.campaigns.push_back({.id = one.id,
                                 .name = one.name,
                                 .begin = HourOf(server, one.begins + turn * one.again),
                                 .end = HourOf(server, one.ends + turn * one.again),
                                 .minlevel = one.from,
                                 .maxlevel = one.to,
                                 .count = EntriesOf(client, one),
                                 .max_count = one.entries,
                                 .status = StateOf(server, one)});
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
        client.Send(CampaignDetailAck{one->id, one->person, one->words, AwardOf(*one, LevelOf(client))});
}

void Note(Client& client, const Campaign& one)
{
    constexpr u32 kForgets = 6 * 3600; // seconds
    auto& entries = client.OfRole<SampleEntries>().list;
    std::erase_if(entries, [](const SampleEntry& entry) { return entry.time + kForgets < UnixTime(); });
    entries.push_back({one.id, UnixTime()});
}

void OnJoin(Client& client, const CampaignJoinNtf& request)
{
    const Campaign* const one = Find(request.id);
    if (!one)
        return;
    const u32 level = LevelOf(client);
    if (level < one->from || level > one->to)
        return Players::Tell(client,
                             fmt::format("{}要 {} 到 {} 级的人，你是 {} 级。", one->name, one->from, one->to, level));
    if (const State state = StateOf(client.Server(), *one); state != Runs) {
        const int turn = Turn(client.Server(), *one) + (state == Over);
        return Players::Tell(client, fmt::format("{}还有 {} 分钟才开始。", one->name,
                                                 one->begins + turn * one->again - Minutes(client.Server())));
    }
    if (EntriesOf(client, *one) >= one->entries)
        return Players::Tell(client,
                             fmt::format("这一回的{}你已经参加过 {} 次，下一回再来。", one->name, one->entries));
    if (one->id == kBridge) {
        if (client.Get<Visitor>().look.hp <= 0)
            return Players::Tell(client, "先起来，再去守桥。");
        if (client.Get<Visitor>().look.stall != stall_state_null)
            return Players::Tell(client, "先收了摊，再去守桥。");
        Quests::Learned(client, Quests::Campaign);
        return Travel(client, kOnBridge.map, kOnBridge.begin.x, kOnBridge.begin.y);
    }
    if (!Belongings::Give(client, one->award, one->amount))
        return client.Refuse(ERR_ITEM_SPACE_FULL);
    Note(client, *one);
    Players::Tell(client, fmt::format("{}：{}得到{}。", one->name, one->deed, AwardOf(*one, level)));
    Growth::Gain(client, one->experience * int(level));
    Quests::Learned(client, Quests::Campaign);
    OnList(client, {});
}

// ---- 桥头来客: what comes over the bridge, and who holds it

struct Bridge {
    LivingMap* town = nullptr;      // while something is coming over it
    std::set<u64> helpers, awarded; // the latter have held it
};

void TellAll(GameServer& server, const std::string& text)
{
    for (const auto& client : server.Clients())
        if (client->IsInWorld())
            Players::Tell(*client, text);
}

void ComeOver(GameServer& server)
{
    enum Kind : u16 { Crab = 1, IronCrab = 5 };
    const auto town = server.Get<Town>().maps.find(Town::kName);
    if (town == server.Get<Town>().maps.end())
        return;
    LivingMap& life = *(server.Get<Bridge>().town = town->second.get());
    life.Invite({.kind = Crab, .ground = kOnBridge.ground, .rests = 80, .count = 8});
    life.Invite({.kind = IronCrab, .ground = kOnBridge.ground, .rests = 400, .count = 2});
    TellAll(server, "巡夜人吹哨了：桥头来客，一桥都是蟹！点右上角的小旗“参加”，动过手的人人有份。");
}

// Whoever strikes at something there has helped.
void Help(Client& client, u64 target)
{
    Bridge& bridge = client.Server().Get<Bridge>();
    if (bridge.town && bridge.town == MapOf(client) && bridge.town->KindOf(target) &&
        client.Get<Visitor>().look.dst_y + 2 >= kOnBridge.ground.from.y) {
        for (GameServer* const server : client.Server().OfWorld()) // one share, where he has struck last
            server->Get<Bridge>().helpers.erase(client.session->role);
        bridge.helpers.insert(client.session->role);
    }
}
void OnSpellGrid(Client& client, const SpellGrid& request)
{
    Help(client, request.ref_target);
}
void OnSpellTarget(Client& client, const SpellTarget& request)
{
    Help(client, request.target);
}

void Clear(GameServer& server)
{
    Bridge& bridge = server.Get<Bridge>();
    std::exchange(bridge.town, nullptr)->SendAway();
    bridge.awarded.merge(std::exchange(bridge.helpers, {}));
}

// Whoever has left before the end gets his share when he is back.
void Award(GameServer& server, const Campaign& one)
{
    std::erase_if(server.Get<Bridge>().awarded, [&](u64 role) {
        Client* const client = Players::Find(server, role);
        if (!client)
            return false;
        Note(*client, one);
        Players::Tell(*client,
                      fmt::format("{}：{}得到{}，东西在信箱里。", one.name, one.deed, AwardOf(one, LevelOf(*client))));
        Letter::Send(*client, {one.person, one.deed, 0, 0, {Belongings::Make(*client, one.award, one.amount)}});
        Growth::Gain(*client, one.experience * int(LevelOf(*client)));
        return true;
    });
}

void OnLives(GameServer& server)
{
    for (const Campaign& one : kCampaigns)
        if (const int turn = Turn(server, one), begins = one.begins + turn * one.again;
            begins > 0 && Minutes(server) >= begins &&
            std::exchange(server.Get<Running>().told[one.id], turn + 1) != turn + 1) {
            server.SendAll(CampaignRunNtf{one.id});
            if (one.id == kBridge)
                ComeOver(server);
        }
    const Campaign& bridge = *Find(kBridge);
    if (server.Get<Bridge>().town && StateOf(server, bridge) != Runs)
        Clear(server);
    Award(server, bridge);
}

const Enter s_campaigns{
    {.inWorld = {On(OnList), On(OnDetail), On(OnJoin), On(OnSpellGrid), On(OnSpellTarget)}, .lives = OnLives}};

} // namespace
} // namespace sample
