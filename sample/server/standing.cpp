// How roles stand among each other: the titles that they wear, what they have achieved, the top lists, and what one
// sees who looks at another.
#include "sample/server/standing.h"

#include "game/data/creature_tables.h"
#include "game/data/item_tables.h"
#include "game/data/quest_tables.h"
#include "game/protocol/dialog_messages.h"
#include "game/protocol/error_codes.h"
#include "game/protocol/game_codes.h"
#include "game/protocol/ranking_messages.h"
#include "game/protocol/role_messages.h"
#include "game/util/guid_utility.h"
#include "sample/server/accounts.h"
#include "sample/server/families.h"
#include "sample/server/growth.h"
#include "sample/server/heroes.h"
#include "sample/server/players.h"
#include "sample/server/things.h"
#include "sample/server/town.h"

#include <algorithm>
#include <tuple>

#include "game/protocol/tables.h" // behind all others

namespace protocol {
RECORD(SampleStanding, (u16, title)(u16, num)(u16, claimed, num))
RECORD(SampleDeeds, (u8, hasLeftTown)(u16, crabs)(u16, turtles)(u16, num)(u16, met, num))
} // namespace protocol

namespace sample {
namespace {

using namespace protocol;

constexpr u16 kLampKeeper = 1, kBellListener = 2; // titles: everybody has the first, who has met the turtle the other

bool HasTitle(Client& client, u16 title)
{
    return title == kLampKeeper || (title == kBellListener && client.OfRole<SampleDeeds>().turtles > 0);
}

// ---- Titles

void TellTitle(Client& client)
{
    const u16 title = client.OfRole<SampleStanding>().title;
    RoleAttrNtf64 change;
    change.role_guid = client.session->role;
    change.attr_name = {role_title};
    change.attr_value = {title};
    client.Get<Visitor>().look.title = title;
    TellHere(client, change);
}

void OnTitle(Client& client, const TitleApply& request)
{
    if (request.title_id != 0 && !HasTitle(client, request.title_id))
        return;
    client.OfRole<SampleStanding>().title = request.title_id;
    TellTitle(client);
}

void OnEnters(Client& client)
{
    TitleAddAck titles;
    for (const u16 title : {kLampKeeper, kBellListener})
        if (HasTitle(client, title))
            titles.titles.push_back({title, 0});
    client.Send(titles);
}

// ---- Achievements

enum : u8 { kClaimed = 0, kUnfinished = 1, kFinished = 2 };

bool HasMetAll(Client& client, std::string_view map)
{
    const std::vector<u16>& met = client.OfRole<SampleDeeds>().met;
    return std::ranges::all_of(NpcGenDBMgr::Instance().Data(), [&](const NpcGenDB* place) {
        const NpcDB* const person = NpcDBMgr::Instance().GetByKeyName(place->KeyName);
        return !person || place->map_name != map || std::ranges::count(met, person->Id);
    });
}

bool HasDone(Client& client, u32 achievement)
{
    enum : u32 { kAtTheGate = 1, kKnowsAll, kHundredCrabs, kTurtle };
    const SampleDeeds& deeds = client.OfRole<SampleDeeds>();
    switch (achievement) {
    case kAtTheGate:
        return deeds.hasLeftTown; // there is no other way out
    case kKnowsAll:
        return HasMetAll(client, Town::kName);
    case kHundredCrabs:
        return deeds.crabs >= 100;
    case kTurtle:
        return deeds.turtles > 0;
    }
    return false;
}

u8 StateOf(Client& client, u32 id)
{
    const std::vector<u16>& claimed = client.OfRole<SampleStanding>().claimed;
    return std::ranges::count(claimed, u16(id)) ? kClaimed : HasDone(client, id) ? kFinished : kUnfinished;
}

void OnAchievements(Client& client, const GloryStateQuery&)
{
    GloryStateAck states;
    for (const auto& [id, row] : AchievementDBMgr::Instance().Data())
        states.glories.push_back({u16(id), StateOf(client, id)});
    client.Send(states);
}

void OnClaim(Client& client, const GloryAwardGet& request)
{
    const AchievementDB* const row = AchievementDBMgr::Instance().Get(request.id);
    if (!row || StateOf(client, request.id) != kFinished)
        return;
    std::vector<ITEM_INFO_64> things;
    const std::tuple<const std::string&, int, u8> awards[] = {{row->ItemAward1, row->ItemAward1Num, row->Bind1},
                                                              {row->ItemAward2, row->ItemAward2Num, row->Bind2},
                                                              {row->ItemAward3, row->ItemAward3Num, row->Bind3},
                                                              {row->ItemAward4, row->ItemAward4Num, row->Bind4}};
    for (const auto& [name, amount, isBound] : awards)
        if (const ItemDB* const kind = amount > 0 ? ItemDBMgr::Instance().GetByKeyName(name) : nullptr) {
            things.push_back(Belongings::Make(client, kind->Id, amount));
            things.back().is_bound = isBound;
        }
    if (Belongings::FreeCells(client) < int(things.size()))
        return client.Refuse(ERR_ITEM_SPACE_FULL);
    for (ITEM_INFO_64& thing : things)
        Belongings::PutIn(client, std::move(thing));
    client.OfRole<SampleStanding>().claimed.push_back(request.id);
    Players::Tell(client, fmt::format("成就《{}》：{}", row->Name, row->AchDes));
    Belongings::GiveGold(client, row->GoldAward);
    Belongings::GiveMoney(client, role_bind_gold, row->bindGoldAward);
    Growth::Gain(client, row->ExpAward);
    OnAchievements(client, {});
}

void OnLives(GameServer& server)
{
    for (const auto& client : server.Clients())
        if (client->IsInWorld() && client->Get<Visitor>().map != Town::kName)
            client->OfRole<SampleDeeds>().hasLeftTown = 1;
}

// ---- Top lists

void OnRanks(Client& client, const ToplistReq& request)
{
    constexpr u32 kLasts = 60'000; // milliseconds
    constexpr std::pair<const char*, const char*> kGuests[] = {{"小棠", "5"}, {"老白", "1"},   {"闻溪", "6"},
                                                               {"桨声", "2"}, {"夜渡人", "3"}, {"芦花", "4"}};
    enum Type : u8 { All, Charm = 4, CharmOfWomen = 6, Archers };                 // between them other jobs, and men
    const bool isOfCharm = request.type >= Charm && request.type <= CharmOfWomen; // which only guests have
    const u8 job = request.type == Archers ? u8(job_archer) : request.type;
    ToplistAck ack;
    ack.type = request.type;
    ack.time = kLasts;
    client.Server().Kept().ForEach<SampleAccount>([&](const std::string&, const SampleAccount& account) {
        for (const ROLE_BRIEF_INFO& role : account.roles) {
            TOPLIST_INFO one;
            one.player_name = role.name;
            one.level = u32(role.level);
            one.job = u8(role.job);
            one.gender = u8(role.gender);
            one.ext1 = Families::NameFor(client.Server(), role.guid);
            ack.info.push_back(std::move(one));
        }
    });
    u32 level = 38;
    for (const auto& [name, charm] : kGuests) {
        TOPLIST_INFO guest;
        guest.player_name = name;
        guest.level = level -= 3;
        if (std::ranges::find(ack.info, guest.player_name, &TOPLIST_INFO::player_name) != ack.info.end())
            continue; // somebody plays under that name
        guest.job = u8(1 + level / 3 % 4);
        guest.gender = u8(1 + level % 2);
        guest.ext1 = level % 2 ? "守灯人" : "晚归船";
        guest.ext2 = charm;
        ack.info.push_back(std::move(guest));
    }
    std::erase_if(ack.info, [&](const TOPLIST_INFO& one) {
        const bool isOther = isOfCharm
                                 ? one.ext2.empty() || (request.type > Charm && one.gender != request.type - Charm)
                                 : job != All && one.job != job;
        return isOther || request.type > Archers;
    });
    std::ranges::stable_sort(ack.info, std::greater(), &TOPLIST_INFO::level);
    if (isOfCharm)
        std::ranges::sort(ack.info, std::greater(), &TOPLIST_INFO::ext2);
    ack.info.resize(std::min<size_t>(ack.info.size(), 20));
    client.Send(ack);
}

// ---- Looking at someone

// Guests of the market have nothing but what is seen.
std::vector<ITEM_INFO_64> ClothesOf(const PlayerAppearNtf64& look)
{
    std::vector<ITEM_INFO_64> worn;
    for (const auto& [site, id] : {std::pair(site_weapon, look.weapon), std::pair(site_armor, look.body)})
        if (const ItemDB* const row = ItemDBMgr::Instance().Get(id)) {
            ITEM_INFO_64& thing = worn.emplace_back();
            thing.guid = LivingMap::Id(E_OBJ_ITEM, look.player_guid << 8 | u64(site));
            thing.id = id;
            thing.name = row->Name;
            thing.role = look.player_guid;
            thing.site = u16(site);
            thing.amount = 1;
            thing.durability = thing.max_durability = row->Durability;
        }
    return worn;
}

template <class Test>
void Look(Client& client, Test test)
{
    PlayerQueryNtf64 seen;
    const auto tell = [&](const PlayerAppearNtf64& look, std::vector<ITEM_INFO_64> worn) {
        seen.player_guid = look.player_guid;
        seen.name = look.name;
        seen.gender = look.gender;
        seen.job = look.job;
        seen.level = u32(look.level);
        seen.family_name = look.family_name;
        seen.family_title = look.family_title;
        seen.item_info = std::move(worn);
        client.Send(seen);
    };
    KeptRecords& kept = client.Server().Kept();
    for (const auto& other : client.Server().Clients()) {
        if (!other->IsInWorld())
            continue;
        for (const PlayerAppearNtf64* const look :
             std::initializer_list<const PlayerAppearNtf64*>{&other->Get<Visitor>().look, Heroes::Out(*other)})
            if (look && test(*look))
                return tell(*look, Belongings::Worn(kept, look->player_guid));
    }
    const LivingMap* const life = MapOf(client);
    if (const PlayerAppearNtf64* const guest = life ? life->FindGuest(test) : nullptr)
        tell(*guest, ClothesOf(*guest));
}

void OnLook(Client& client, const PlayerQueryEx& request)
{
    Look(client, [&](const PlayerAppearNtf64& look) { return look.player_guid == request.player_guid; });
}

void OnLookByName(Client& client, const PlayerQuery& request)
{
    Look(client, [&](const PlayerAppearNtf64& look) { return look.name == request.player_name; });
}

const Enter s_standing{{
    .inWorld = {On(OnTitle), On(OnAchievements), On(OnClaim), On(OnRanks), On(OnLook), On(OnLookByName)},
    .enters = OnEnters,
    .lives = OnLives,
}};

} // namespace

void Deeds::Met(Client& client, u16 person)
{
    SampleDeeds& deeds = client.OfRole<SampleDeeds>();
    if (!std::ranges::count(deeds.met, person))
        deeds.met.push_back(person);
    SetCounts(deeds);
}

void Deeds::Killed(Client& client, u16 monster)
{
    SampleDeeds& deeds = client.OfRole<SampleDeeds>();
    if (const MonsterDB* const row = MonsterDBMgr::Instance().Get(monster)) {
        deeds.crabs = u16(deeds.crabs + (row->KeyName == "mud_crab"));
        if (row->KeyName == "bell_turtle" && ++deeds.turtles == 1) {
            TitleAddAck title;
            title.titles.push_back({kBellListener, 0});
            client.Send(title);
            Players::Tell(client, "你得到了称号“听钟”，在角色的“称号”里戴上。");
        }
    }
}

uint16_t WornTitle(Client& client)
{
    return client.OfRole<SampleStanding>().title;
}

} // namespace sample
