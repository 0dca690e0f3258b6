#include "game/handlers/quest_handlers.h"

#include "game/data/creature_tables.h"
#include "game/data/quest_tables.h"
#include "game/framework/managers.h"
#include "game/framework/modules.h"
#include "game/lua/game_gui_data_bridge.h"
#include "game/lua/script_words.h"
#include "game/net/net_module.h"
#include "game/protocol/handlers.h"
#include "game/scene/sound_manager.h"
#include "game/stores/auto_quest.h"
#include "game/stores/npc_talks.h"
#include "game/stores/quest_data.h"

#include <fmt/format.h>

namespace {

using namespace protocol;

QuestData& Quests()
{
    return QuestData::Instance();
}

// Who gives it, if it is someone of the table.
const NpcDB* GiverOf(int quest)
{
    const std::string& name = NpcQuestBindingDBMgr::Instance().Giver(quest);
    return name.empty() ? nullptr : NpcDBMgr::Instance().GetByKeyName(name);
}

// The trace goes on with it when the player follows it.
void Follow(u16 quest)
{
    Quests().m_TaskWindowQuestID = quest;
    Quests().m_TaskWindowNextQuestID = QuestTemplate::Instance().Get_config(quest).nextid;
    AutoQuest::Instance().ChangeStatus(AutoQuest::ClickLeftTask);
}

void OnRecv_QuestAddNtf(QuestAddNtf& ntf)
{
    Quests().Add(ntf);
    if (ntf.track_enabled &&
        (Quests().m_TaskWindowNextQuestID == ntf.quest_id || Quests().m_TaskWindowQuestID == ntf.quest_id))
        Follow(ntf.quest_id);
    TellScripts(LUA_EVENT_GETNEWQUEST, ntf.quest_id);
}

// The same under another number.
void OnRecv_QuestAddNtf2(QuestAddNtf2& ntf)
{
    QuestAddNtf same;
    same.quest_id = ntf.quest_id;
    same.quest_name = std::move(ntf.quest_name);
    same.group_huntings = std::move(ntf.group_huntings);
    same.huntings = std::move(ntf.huntings);
    same.huntlevels = std::move(ntf.huntlevels);
    same.group_items = std::move(ntf.group_items);
    same.collect_items = std::move(ntf.collect_items);
    same.apply_items = std::move(ntf.apply_items);
    same.npcs = std::move(ntf.npcs);
    same.track_enabled = ntf.track_enabled;
    OnRecv_QuestAddNtf(same);
}

void OnRecv_QuestReadyNtf(QuestReadyNtf& ntf)
{
    Quests().OnQuestReady(ntf.quest_id);
    if (Quests().m_TaskWindowQuestID == ntf.quest_id && QuestTemplate::Instance().Get_config(ntf.quest_id).autosubmit)
        Follow(ntf.quest_id);
    TellScripts(LUA_EVENT_READYQUEST, ntf.quest_id);
}

void OnRecv_QuestCompleteNtf(QuestCompleteNtf& ntf)
{
    const int next = QuestTemplate::Instance().Get_config(ntf.quest_id).nextid;
    Quests().Remove(ntf.quest_id);
    TellScripts(LUA_EVENT_FINISHQUEST, ntf.quest_id);
    if (next && Quests().m_NextAutoMoveData.NextQuestID == uint32_t(next) &&
        Quests().m_NextAutoMoveData.AutoMoveType == NEXT_AUTO_ACCEPT_QUEST) {
        Modules::Net()->Send(QuestQueryCanAccept()); // the answer offers it where this one was handed in
        return;
    }
    const NpcDB* const giver = next ? GiverOf(next) : nullptr;
    Quests().ClearNextAutoMoveData();
    if (next)
        Quests().m_NextAutoMoveData = {uint32_t(next),
                                       fmt::format("#NPCLINK<NPCKEYNAME:{}, QUESTID : {}, STR : {}>#",
                                                   giver ? giver->KeyName : "", next, giver ? giver->Name : ""),
                                       NEXT_AUTO_OPEN_QUEST};
    if (giver)
        NpcTalks::Select(giver->Id);
}

void OnRecv_QuestDropNtf(QuestDropNtf& ntf)
{
    Quests().Remove(ntf.quest_id);
    Modules::Net()->Send(QuestQueryCanAccept()); // it may be among them again
    TellScripts(LUA_EVENT_DROPQUEST, ntf.quest_id);
}

// The quest that follows the last one can be taken now: from who stands there already, or after a walk.
void GoOn()
{
    const QuestNextAutoMoveData next = Quests().m_NextAutoMoveData;
    if (next.AutoMoveType == NEXT_NO_AUTO_MOVE || Quests().FindTrace(next.NextQuestID))
        return; // or he is on his way with one that he has
    if (!Quests().IsQuestAcceptable(next.NextQuestID))
        return Quests().ClearNextAutoMoveData();
    if (next.AutoMoveType == NEXT_AUTO_FIND_ROUTE)
        return NpcTalks::GoTo(next.NextNPC);
    if (next.AutoMoveType != NEXT_AUTO_ACCEPT_QUEST)
        return;
    Quests().ClearNextAutoMoveData();
    constexpr u8 kCanBeTaken = 2;
    const QuestHolder& quest = QuestTemplate::Instance().Get_config(int(next.NextQuestID));
    if (quest.visible)
        NpcTalks::ShowQuest({quest.name, quest.id, kCanBeTaken}, 0);
}

void OnRecv_QuestQueryCanAcceptNtf(QuestQueryCanAcceptNtf& ntf)
{
    constexpr int kHasQuest = 2;
    Quests().SetAcceptable(ntf.quests);
    for (const u16 quest : ntf.quests)
        if (const NpcDB* const giver = GiverOf(quest))
            NpcTalks::SetQuestMark(giver->Id, kHasQuest);
    GoOn();
}

} // namespace

void HandleQuestMessages()
{
    Handlers::On<QuestAddNtf>(OnRecv_QuestAddNtf);
    Handlers::On<QuestAddNtf2>(OnRecv_QuestAddNtf2);
    Handlers::On<QuestReadyNtf>(OnRecv_QuestReadyNtf);
    Handlers::On<QuestUpdateNtf>([](QuestUpdateNtf& ntf) { Quests().Update(ntf); });
    Handlers::On<QuestCompleteNtf>(OnRecv_QuestCompleteNtf);
    Handlers::On<QuestDropNtf>(OnRecv_QuestDropNtf);
    Handlers::On<QuestQueryCanAcceptNtf>(OnRecv_QuestQueryCanAcceptNtf);
    Handlers::On<QuestNpcStateNtf>([](QuestNpcStateNtf& ntf) { NpcTalks::SetQuestMark(ntf.npc_id, ntf.state); });
    Handlers::On<QuestAccomplish>([](QuestAccomplish&) {
        if (SoundManager* const sounds = Managers::Sound())
            sounds->Play2D("Sound/Events/renwuwancheng", SOUNDEFFECTTYPE_2D_EVT);
    });
}
