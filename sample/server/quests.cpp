#include "sample/server/quests.h"

#include "game/data/item_tables.h"
#include "game/data/quest_tables.h"
#include "game/data/quest_template.h"
#include "game/protocol/error_codes.h"
#include "game/protocol/game_codes.h"
#include "sample/server/feature.h"
#include "sample/server/growth.h"
#include "sample/server/players.h"
#include "sample/server/things.h"

#include <algorithm>
#include <map>
#include <random>
#include <utility>

#include "game/protocol/tables.h"

namespace protocol {
RECORD(SampleQuest, (u16, id)(u8, isReady)(u16, huntnum)(u16, hunted, huntnum)(u8, hasMet))
RECORD(SampleQuests, (u16, num)(SampleQuest, list, num)(u16, donenum)(u16, done, donenum))
} // namespace protocol

namespace sample {
namespace {

using namespace protocol;

constexpr i32 kHuntings = 2, kItems = 5; // kinds of counters

SampleQuests& KeptOf(Client& client)
{
    return client.OfRole<SampleQuests>();
}

const QuestHolder& Template(int quest)
{
    return QuestTemplate::Instance().Get_config(quest);
}

SampleQuest* Find(Client& client, u16 quest)
{
    auto& list = KeptOf(client).list;
    const auto found = std::ranges::find(list, quest, &SampleQuest::id);
    return found == list.end() ? nullptr : &*found;
}

bool IsDone(Client& client, u16 quest)
{
    return std::ranges::find(KeptOf(client).done, quest) != KeptOf(client).done.end();
}

// The level doesn't matter in this small world.
bool MayTake(Client& client, const QuestHolder& quest)
{
    if (quest.id == 0 || Find(client, quest.id) || (IsDone(client, quest.id) && !quest.requirements.repeat_enable))
        return false;
    const auto before = std::ranges::find(QuestTemplate::Instance().Get_all(), quest.id,
                                          [](const auto& entry) { return entry.second.nextid; });
    return before == QuestTemplate::Instance().Get_all().end() || IsDone(client, before->first);
}

void TellOffers(Client& client)
{
    QuestQueryCanAcceptNtf offers;
    for (const auto& [id, quest] : QuestTemplate::Instance().Get_all())
        if (MayTake(client, quest))
            offers.quests.push_back(id);
    client.Send(offers);
}

void Tell(Client& client, const SampleQuest& own)
{
    const QuestHolder& quest = Template(own.id);
    QuestAddNtf ntf;
    ntf.quest_id = quest.id;
    ntf.quest_name = quest.name;
    ntf.quest_type = u8(quest.type);
    ntf.track_enabled = 1;
    for (size_t i = 0; i < quest.achievements.huntings.size(); ++i)
        ntf.huntings.push_back({quest.achievements.huntings[i].id, i < own.hunted.size() ? own.hunted[i] : u16(),
                                u16(quest.achievements.huntings[i].n)});
    for (const QuestIdValuePair& item : quest.achievements.items)
        ntf.collect_items.push_back({item.id, u16(std::min(Belongings::Count(client, item.id), item.n)), u16(item.n)});
    for (size_t i = 0; i < quest.achievements.npcs.size(); ++i)
        ntf.npcs.push_back({u16(i), own.hasMet});
    ntf.progressing = quest.progressing;
    ntf.accomplishing = quest.accomplishing;
    client.Send(ntf);
    if (own.isReady)
        client.Send(QuestReadyNtf{quest.id});
}

// Counters of things follow the bag. A quest that was ready stays so.
void Count(Client& client)
{
    struct Told {
        std::map<std::pair<u16, int>, int> counts;
    };
    auto& told = client.Get<Told>().counts;
    for (SampleQuest& own : KeptOf(client).list) {
        const QuestHolder& quest = Template(own.id);
        // Whoever only has to go to the one who takes it back is ready from the start.
        const std::string& receiver = NpcQuestBindingDBMgr::Instance().Receiver(quest.id);
        bool isReady = own.hasMet || std::ranges::all_of(quest.achievements.npcs,
                                                         [&](const auto& person) { return person == receiver; });
        for (size_t i = 0; i < quest.achievements.items.size(); ++i) {
            const QuestIdValuePair& item = quest.achievements.items[i];
            const int count = std::min(Belongings::Count(client, item.id), item.n);
            isReady &= count == item.n;
            if (std::exchange(told[{own.id, int(i)}], count) != count)
                client.Send(QuestUpdateNtf{own.id, kItems, i32(i), count});
        }
        for (size_t i = 0; i < quest.achievements.huntings.size(); ++i)
            isReady &= i < own.hunted.size() && own.hunted[i] >= quest.achievements.huntings[i].n;
        if (isReady && !own.isReady) {
            own.isReady = 1;
            client.Send(QuestReadyNtf{own.id});
        }
    }
}

void OnAccept(Client& client, const QuestAccept& request)
{
    const QuestHolder& quest = Template(request.quest_id);
    if (!MayTake(client, quest))
        return;
    SampleQuest own;
    own.id = quest.id;
    own.hunted.resize(quest.achievements.huntings.size());
    KeptOf(client).list.push_back(own);
    Tell(client, own);
    TellOffers(client);
}

// Takes some things for others. False, and he has what he had, when there is no room for all of these.
bool Change(Client& client, std::span<const QuestIdValuePair> taken, std::span<const QuestIdValuePair> given)
{
    for (const QuestIdValuePair& one : taken)
        Belongings::Take(client, one.id, one.n);
    for (size_t i = 0; i < given.size(); ++i) {
        if (Belongings::Give(client, given[i].id, given[i].n))
            continue;
        for (const QuestIdValuePair& one : given.first(i))
            Belongings::Take(client, one.id, one.n);
        for (const QuestIdValuePair& one : taken)
            Belongings::Give(client, one.id, one.n);
        return false;
    }
    return true;
}

std::string NameOf(u16 thing, int amount)
{
    const ItemDB* const row = ItemDBMgr::Instance().Get(thing);
    const std::string name = row ? row->Name : std::string();
    return amount == 1 ? name : fmt::format("{}×{}", name, amount);
}

void OnAccomplish(Client& client, const QuestAccomplish& request)
{
    const SampleQuest* const own = Find(client, request.quest_id);
    if (!own || !own->isReady)
        return;
    const QuestHolder& quest = Template(request.quest_id);
    std::vector<QuestIdValuePair> rewards(quest.rewards.awards.begin(), quest.rewards.awards.end());
    if (request.select_index < quest.rewards.optionals.size())
        rewards.push_back(quest.rewards.optionals[request.select_index]);
    if (!Change(client, quest.achievements.items, rewards))
        return client.Refuse(ERR_ITEM_SPACE_FULL);
    std::vector<std::string> got;
    for (const QuestRewardsAttrExt& reward : quest.rewards.attr_exts)
        if (reward.att == role_exp) {
            Growth::Gain(client, reward.n);
            got.push_back(fmt::format("{}经验", reward.n));
        } else if (reward.n != 0 && reward.att <= role_bind_gold) {
            Belongings::GiveMoney(client, reward.att, reward.n);
            got.push_back(fmt::format("{}{}", reward.n, reward.att <= role_bind_ingot ? "元宝" : "金币"));
        }
    for (const QuestIdValuePair& reward : rewards)
        got.push_back(NameOf(reward.id, reward.n));
    if (!got.empty())
        Players::Tell(client, fmt::format("{}：得到{}。", quest.name, fmt::join(got, "、")));
    SampleQuests& kept = KeptOf(client);
    std::erase_if(kept.list, [&](const SampleQuest& one) { return one.id == quest.id; });
    kept.done.push_back(quest.id);
    client.Send(QuestAccomplish{quest.id, request.select_index});
    client.Send(QuestCompleteNtf{quest.id});
    TellOffers(client);
}

// What a quest wants from its prey goes straight into the bag.
void Search(Client& client, const QuestHolder& quest, u16 monster)
{
    static std::mt19937 s_random{2026};
    for (const QuestProcessTrophy& trophy : quest.trophies) {
        const int missing = trophy.limit - Belongings::Count(client, trophy.item_id);
        if (trophy.monster_id == monster && missing > 0 && int(s_random() % 10000) < trophy.chance)
            Belongings::Give(client, trophy.item_id, std::min(missing, trophy.max_num));
    }
}

void OnDropped(Client& client, const QuestDrop& request)
{
    if (std::erase_if(KeptOf(client).list, [&](const SampleQuest& one) { return one.id == request.quest_id; }))
        client.Send(QuestDropNtf{request.quest_id});
}

void OnQuery(Client& client, const QuestQueryCanAccept&)
{
    TellOffers(client);
}

// For whoever comes for the first time, once he sees the world.
struct Advice {
    int64_t isDueAt = 0;
};

void OnEnters(Client& client)
{
    if (QuestTemplate::Instance().Get_all().empty())
        return;
    const SampleQuests& kept = KeptOf(client);
    for (const SampleQuest& own : kept.list)
        Tell(client, own);
    TellOffers(client);
    if (kept.list.empty() && kept.done.empty())
        client.Get<Advice>().isDueAt = Now() + 3000;
}

void OnLives(GameServer& server)
{
    static int64_t s_next = 0;
    if (Now() < s_next)
        return;
    s_next = Now() + 500;
    for (const auto& client : server.Clients()) {
        if (!client->IsInWorld())
            continue;
        if (!KeptOf(*client).list.empty())
            Count(*client);
        int64_t& advice = client->Get<Advice>().isDueAt;
        if (advice != 0 && Now() >= advice) {
            advice = 0;
            Players::Tell(*client, "点左上的任务就出发。");
        }
    }
}

const Enter s_quests{{
    .inWorld = {On(OnAccept), On(OnAccomplish), On(OnDropped), On(OnQuery)},
    .enters = OnEnters,
    .lives = OnLives,
}};

} // namespace

std::vector<QUEST_STATE_ITEM> Quests::Of(Client& client, std::string_view person)
{
    const NpcQuestBindingDBMgr& people = NpcQuestBindingDBMgr::Instance();
    std::vector<QUEST_STATE_ITEM> quests;
    for (const auto& [id, quest] : QuestTemplate::Instance().Get_all())
        if (const SampleQuest* const own = Find(client, id); own && people.Receiver(id) == person)
            quests.push_back({quest.name, id, u8(own->isReady ? 1 : 3)});
        else if (people.Giver(id) == person && MayTake(client, quest))
            quests.push_back({quest.name, id, 2});
    return quests;
}

void Quests::Met(Client& client, std::string_view person)
{
    for (SampleQuest& own : KeptOf(client).list) {
        const auto& people = Template(own.id).achievements.npcs;
        if (std::ranges::find(people, person) != people.end())
            own.hasMet = 1;
    }
    Count(client);
}

void Quests::Killed(Client& client, u16 monster)
{
    for (SampleQuest& own : KeptOf(client).list) {
        Search(client, Template(own.id), monster);
        const auto& prey = Template(own.id).achievements.huntings;
        for (size_t i = 0; i < std::min(prey.size(), own.hunted.size()); ++i)
            if (prey[i].id == monster && own.hunted[i] < prey[i].n)
                client.Send(QuestUpdateNtf{own.id, kHuntings, i32(i), ++own.hunted[i]});
    }
}

} // namespace sample
