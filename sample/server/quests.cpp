#include "sample/server/quests.h"

#include "game/data/creature_tables.h"
#include "game/data/item_tables.h"
#include "game/data/quest_tables.h"
#include "game/data/quest_template.h"
#include "game/data/skill_tables.h"
#include "game/protocol/dialog_messages.h"
#include "game/protocol/error_codes.h"
#include "game/protocol/game_codes.h"
#include "sample/server/feature.h"
#include "sample/server/growth.h"
#include "sample/server/players.h"
#include "sample/server/things.h"
#include "sample/server/town.h"
#include "sample/server/world_time.h"

#include <algorithm>
#include <map>
#include <random>
#include <utility>

#include "game/protocol/tables.h"

namespace protocol {
RECORD(SampleQuest, (u16, id)(u8, isReady)(u16, huntnum)(u16, hunted, huntnum)(u8, hasMet))
RECORD(SampleQuests, (u16, num)(SampleQuest, list, num)(u16, donenum)(u16, done, donenum))
RECORD(SampleDay, (u32, day)(u16, num)(u16, done, num))
RECORD(SampleLessons, (u16, num)(u16, learned, num))
} // namespace protocol

namespace sample {
namespace {

using namespace protocol;

constexpr i32 kHuntings = 2, kItems = 5; // kinds of counters

// What the tables can't ask for.
constexpr std::pair<u16, Quests::Lesson> kLessons[] = {
    {3011, Quests::Refining},    {3013, Quests::Points}, {3014, Quests::Campaign},  {3015, Quests::Market},
    {3016, Quests::Family},      {3018, Quests::Riding}, {3043, Quests::Companion}, {3044, Quests::Stall},
    {3045, Quests::Identifying}, {3048, Quests::Honing},
};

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

bool HasLearned(Client& client, u16 quest)
{
    const auto lesson = std::ranges::find(kLessons, quest, &std::pair<u16, Quests::Lesson>::first);
    return lesson == std::end(kLessons) ||
           std::ranges::count(client.OfRole<SampleLessons>().learned, u16(lesson->second)) > 0;
}

// What the role has done since midnight; some quests can be done again, but not without end.
std::vector<u16>& DoneToday(Client& client)
{
    SampleDay& today = client.OfRole<SampleDay>();
    if (const u32 day = client.Server().Today(); std::exchange(today.day, day) != day)
        today.done.clear();
    return today.done;
}

int LevelOf(Client& client)
{
    return int(client.Get<Visitor>().look.level);
}

bool MayTake(Client& client, const QuestHolder& quest, int level)
{
    const auto& needs = quest.requirements;
    if (quest.id == 0 || Find(client, quest.id) ||
        (IsDone(client, quest.id) &&
         (!needs.repeat_enable || std::ranges::count(DoneToday(client), quest.id) >= needs.times)) ||
        (needs.level_enabled && (level < needs.min_level || level > needs.max_level)))
        return false;
    const auto isDone = [&](u16 other) { return IsDone(client, other); };
    if (!std::ranges::all_of(needs.prologues, [&](const auto& group) { return std::ranges::any_of(group, isDone); }))
        return false;
    const auto before = std::ranges::find(QuestTemplate::Instance().Get_all(), quest.id,
                                          [](const auto& entry) { return entry.second.nextid; });
    return before == QuestTemplate::Instance().Get_all().end() || IsDone(client, before->first);
}

bool MayTake(Client& client, const QuestHolder& quest)
{
    return MayTake(client, quest, LevelOf(client));
}

// What everybody sees over people's heads, who has something to do with a quest or had.
void TellMarks(Client& client)
{
    std::map<std::string, u8> marks;
    for (const NpcQuestBindingDB* const row : NpcQuestBindingDBMgr::Instance().Data())
        marks.try_emplace(row->NpcKeyName, u8());
    for (auto& [name, mark] : marks) {
        for (const QUEST_STATE_ITEM& quest : Quests::Of(client, name))
            mark = mark == 0 ? quest.state : std::min(mark, quest.state);
        if (const NpcDB* const person = NpcDBMgr::Instance().GetByKeyName(name))
            client.Send(QuestNpcStateNtf{person->Id, mark});
    }
}

void TellOffers(Client& client)
{
    QuestQueryCanAcceptNtf offers;
    for (const auto& [id, quest] : QuestTemplate::Instance().Get_all())
        if (MayTake(client, quest))
            offers.quests.push_back(id);
    client.Send(offers);
    TellMarks(client); // the client gives one to all who offer something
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
        isReady &= HasLearned(client, quest.id);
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
            TellMarks(client);
        }
    }
}

void Begin(Client& client, const QuestHolder& quest)
{
    SampleQuest own;
    own.id = quest.id;
    own.hunted.resize(quest.achievements.huntings.size());
    KeptOf(client).list.push_back(own);
    Tell(client, own);
    TellOffers(client);
}

std::string WhyNot(Client& client, const QuestHolder& quest)
{
    const auto& needs = quest.requirements;
    if (quest.id == 0)
        return "没有这个任务。";
    if (needs.level_enabled && LevelOf(client) < needs.min_level)
        return fmt::format("《{}》要 {} 级才能接，你是 {} 级。", quest.name, needs.min_level, LevelOf(client));
    if (needs.level_enabled && LevelOf(client) > needs.max_level)
        return fmt::format("《{}》只给 {} 级以下的人。", quest.name, needs.max_level + 1);
    if (IsDone(client, quest.id))
        return needs.repeat_enable ? fmt::format("《{}》今天已经做过 {} 次，明天再来。", quest.name, needs.times)
                                   : fmt::format("《{}》你已经做完了。", quest.name);
    return fmt::format("《{}》前面还有别的任务没做完。", quest.name);
}

void OnAccept(Client& client, const QuestAccept& request)
{
    const QuestHolder& quest = Template(request.quest_id);
    if (MayTake(client, quest))
        Begin(client, quest);
    else if (!Find(client, request.quest_id)) // else he has what he asks for
        Players::Tell(client, WhyNot(client, quest));
}

struct Offered {
    int level = 0;            // when he was last told
    std::vector<u16> dropped; // isn't asked for again today
    u32 restsOn = 0;          // the day on which he has heard that there is nothing left
    int storyWaits = -1;      // as he was last told: until that level, or 0 when it is over
};

// The story has nothing for him now: when it goes on, and with whom.
void TellWhatComes(Client& client)
{
    const QuestHolder* next = nullptr;
    for (const auto& [id, quest] : QuestTemplate::Instance().Get_all())
        if (const int level = quest.requirements.min_level;
            quest.type == quest_type_main && level > LevelOf(client) && MayTake(client, quest, level))
            next = &quest;
    const int level = next ? next->requirements.min_level : 0;
    if (std::exchange(client.Get<Offered>().storyWaits, level) == level)
        return;
    if (!next)
        return Players::Tell(client,
                             "河灯的故事讲完了，灯还亮着。镇上每天有新活，桥头的客人每个钟头来一回，看右上角的小旗。");
    const NpcDB* const giver = NpcDBMgr::Instance().GetByKeyName(NpcQuestBindingDBMgr::Instance().Giver(next->id));
    Players::Tell(client, fmt::format("故事在这里歇口气。到 {} 级，{}有话跟你说：《{}》。", level,
                                      giver ? giver->Name : "镇上", next->name));
}

// While the story waits for the role to grow, people send word that they need a hand.
void OfferWork(Client& client)
{
    constexpr size_t kMost = 3; // that the list on the screen shows
    const auto isMain = [](const QuestHolder& quest) { return quest.type == quest_type_main; };
    const auto& all = QuestTemplate::Instance().Get_all();
    const auto& own = KeptOf(client).list;
    if (all.empty() || std::ranges::any_of(own, [&](const auto& one) { return isMain(Template(one.id)); }) ||
        std::ranges::any_of(all, [&](const auto& one) { return isMain(one.second) && MayTake(client, one.second); }))
        return;
    for (const auto& [id, quest] : all)
        if (quest.autoaccept && own.size() < kMost && MayTake(client, quest) &&
            std::ranges::count(client.Get<Offered>().dropped, id) == 0) {
            const NpcDB* const giver = NpcDBMgr::Instance().GetByKeyName(NpcQuestBindingDBMgr::Instance().Giver(id));
            Players::Tell(client, fmt::format("{}托人捎话：{}", giver ? giver->Name : "镇上", quest.dialog_brief));
            Begin(client, quest);
        }
    TellWhatComes(client);
    if (own.empty() && !DoneToday(client).empty()) {
        const u32 today = client.OfRole<SampleDay>().day;
        if (std::exchange(client.Get<Offered>().restsOn, today) != today)
            Players::Tell(client, "今天的活都干完了。河上还放着灯，明天再来。");
    }
}

std::string NameOf(u16 thing, int amount)
{
    const ItemDB* const row = ItemDBMgr::Instance().Get(thing);
    const std::string name = row ? row->Name : std::string();
    return amount == 1 ? name : fmt::format("{}×{}", name, amount);
}

// What he had for it lies somewhere else now: he looks for it again.
void GoBack(Client& client, SampleQuest& own)
{
    own.isReady = 0;
    client.Send(QuestDropNtf{own.id}); // clients know no other way back
    Tell(client, own);
    TellMarks(client);
}

void OnAccomplish(Client& client, const QuestAccomplish& request)
{
    const QuestHolder& quest = Template(request.quest_id);
    SampleQuest* const own = Find(client, request.quest_id);
    if (!own || !own->isReady)
        return Players::Tell(client, own ? fmt::format("《{}》还没做完。", quest.name)
                                         : fmt::format("你没有接《{}》，不用交。", quest.name));
    Belongings::Kinds taken, rewards;
    std::vector<std::string> missing;
    for (const QuestIdValuePair& item : quest.achievements.items) {
        taken.emplace_back(item.id, item.n);
        if (const int count = Belongings::Count(client, item.id); count < item.n)
            missing.push_back(NameOf(item.id, item.n - count));
    }
    if (!missing.empty()) {
        Players::Tell(client, fmt::format("《{}》还差{}，要带在背包里。", quest.name, fmt::join(missing, "、")));
        return GoBack(client, *own);
    }
    const auto& choices = quest.rewards.optionals;
    if (!choices.empty() && request.select_index >= choices.size())
        return Players::Tell(client, "先点一样想要的奖励，再交任务。");
    for (const QuestIdValuePair& award : quest.rewards.awards)
        rewards.emplace_back(award.id, award.n);
    if (!choices.empty())
        rewards.emplace_back(choices[request.select_index].id, choices[request.select_index].n);
    if (!Belongings::Exchange(client, taken, rewards))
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
    for (const auto& [thing, amount] : rewards)
        got.push_back(NameOf(thing, amount));
    for (const QuestRewardsBuff& reward : quest.rewards.buffs)
        if (const BuffDB* const state = BuffDBMgr::Instance().Get(reward.buff_id)) {
            PutInState(client, *state, reward.manual_time);
            got.push_back(fmt::format("{}秒{}", reward.manual_time, state->Name));
        }
    if (!got.empty())
        Players::Tell(client, fmt::format("{}：得到{}。", quest.name, fmt::join(got, "、")));
    SampleQuests& kept = KeptOf(client);
    std::erase_if(kept.list, [&](const SampleQuest& one) { return one.id == quest.id; });
    if (!IsDone(client, quest.id))
        kept.done.push_back(quest.id);
    DoneToday(client).push_back(quest.id);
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
    if (std::erase_if(KeptOf(client).list, [&](const SampleQuest& one) { return one.id == request.quest_id; })) {
        client.Get<Offered>().dropped.push_back(request.quest_id);
        client.Send(QuestDropNtf{request.quest_id});
    }
}

void OnQuery(Client& client, const QuestQueryCanAccept&)
{
    TellOffers(client);
}

// For whoever comes for the first time, once he sees the world.
struct Advice {
    u64 role = 0; // that has come; again when its line was cut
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
    Advice& advice = client.Get<Advice>();
    if (std::exchange(advice.role, client.session->role) != client.session->role && kept.list.empty() &&
        kept.done.empty())
        advice.isDueAt = Now() + 3000;
}

struct Rounds {
    int64_t nextAt = 0;
};

void OnLives(GameServer& server)
{
    int64_t& nextAt = server.Get<Rounds>().nextAt;
    if (Now() < nextAt)
        return;
    nextAt = Now() + 500;
    for (const auto& client : server.Clients()) {
        if (!client->IsInWorld())
            continue;
        if (!KeptOf(*client).list.empty())
            Count(*client);
        if (std::exchange(client->Get<Offered>().level, LevelOf(*client)) != LevelOf(*client))
            TellOffers(*client); // there is more to do for him
        OfferWork(*client);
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

void Quests::Learned(Client& client, Lesson lesson)
{
    auto& learned = client.OfRole<SampleLessons>().learned;
    if (std::ranges::count(learned, u16(lesson)) == 0)
        learned.push_back(lesson);
}

void Quests::Killed(Client& client, u16 monster)
{
    for (SampleQuest& own : KeptOf(client).list) {
        Search(client, Template(own.id), monster);
        const auto& prey = Template(own.id).achievements.huntings;
        bool isDone = false, hasMore = false;
        for (size_t i = 0; i < std::min(prey.size(), own.hunted.size()); ++i) {
            if (prey[i].id == monster && own.hunted[i] < prey[i].n) {
                client.Send(QuestUpdateNtf{own.id, kHuntings, i32(i), ++own.hunted[i]});
                isDone = own.hunted[i] == prey[i].n;
            }
            hasMore |= own.hunted[i] < prey[i].n;
        }
        if (isDone && hasMore) { // told anew, it leads whoever follows it to its next hunt
            client.Send(RunClientScriptNtf{.lua_func = "Fight.LeadOn"});
            Tell(client, own);
        }
    }
}

} // namespace sample
