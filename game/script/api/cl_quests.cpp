// CL and UI: talk with people, their rows, the player's quests, and forms of the server.
#include "game/data/creature_tables.h"
#include "game/framework/modules.h"
#include "game/gui/gui_form_manager.h"
#include "game/net/net_module.h"
#include "game/roles/role_manager.h"
#include "game/script/api/gui_public_api.h"
#include "game/script/api/guid_argument.h"
#include "game/script/api/window_arguments.h"
#include "game/stores/npc_talks.h"
#include "game/stores/quest_data.h"

#include <algorithm>

namespace {

QuestData& Quests()
{
    return QuestData::Instance();
}

bool SetTalkInfo(TextOrNil text, int width, int height)
{
    NpcTalks::Show({.width = width, .height = height, .text = std::string(text)});
    return true;
}

bool IsUnderWay(int quest)
{
    return Quests().FindTrace(uint32_t(quest)) != nullptr;
}

int CountQuests()
{
    const bool withOffers = LuaManager::Instance().GetLuaGlobal("TaskWindow_AutoQueryTask", false);
    return int(Quests().GetQuestTraceData().size() + (withOffers ? Quests().GetCanAcceptQuestTraceData().size() : 0));
}

// Name, type, what its giver says now, then the amounts that it brings.
bool GetQuest(uint32_t id)
{
    const QuestHolder& quest = QuestTemplate::Instance().Get_config(uint16_t(id));
    LuaTable table =
        LuaTable::Of(quest.name, int(quest.type), Quests().IsQuestReady(id) ? quest.dialog_finish : quest.desc);
    int key = 3;
    for (const QuestRewardsAttrExt& reward : quest.rewards.attr_exts)
        if (reward.n != 0)
            table.Set(++key, LuaTable::Of(int(reward.att), reward.n));
    return Return(table);
}

bool GetAwards(int id)
{
    const auto& awards = QuestTemplate::Instance().Get_config(uint16_t(id)).rewards.awards;
    LuaTable table = LuaTable::New();
    for (size_t i = 0; i < awards.size(); ++i)
        if (awards[i].n != 0)
            table.Set(int(i) + 1, LuaTable::Of(int(awards[i].id), awards[i].n, int(awards[i].require)));
    return Return(table);
}

bool GetPerson(TextOrNil keyName)
{
    const NpcDB* const row = NpcDBMgr::Instance().GetByKeyName(std::string_view(keyName));
    return row && ReturnTable(row->Name, row->Subname, row->PicId, row->HalfBody, row->NameImage,
                              std::to_string(row->NameColor), int(row->Id), int(row->Model));
}

// What stands over the person's head.
bool GetQuestState(ScriptGuid person)
{
    const Npc* const npc = Managers::Role()->GetNPC(person);
    return npc && Return(npc->m_QuestStatus);
}

const ClMembers s_talk = {
    Member("SetTalkInfo", [](TextOrNil text, int width, int height) { SetTalkInfo(text, width, height); }),
    Member("GetNpcTemplateInfo", GetPerson),
    Member("GetNpcQuestStateByID", GetQuestState),
    Member("DoSubmitForm", [](TextOrNil script, TextOrNil function,
                              TextOrNil fields) { return SubmitScriptForm(script, function, fields); }),
};

const ClMembers s_quests = {
    Member("TaskQueryAccepted", IsUnderWay),
    Member("TaskQueryReady", [](int quest) { return Quests().IsQuestReady(uint32_t(quest)); }),
    Member("GetQuestNum", [] { return Return(CountQuests()); }),
    Member("SubmitQuestByID",
           [](int quest) {
               Modules::Net()->Send(protocol::QuestAccomplish{.quest_id = uint16_t(quest)});
               return true;
           }),
    Member("DropQuestByID",
           [](int quest) {
               Modules::Net()->Send(protocol::QuestDrop{uint16_t(quest)});
               return false;
           }),
    Member("GetQuestDataByID", GetQuest),
    Member("GetQuestAwardByID", GetAwards),
};

const UiMembers s_ui = {
    Member("Lua_SetTalkInfo", SetTalkInfo),
    Member("Lua_TaskQueryAccepted", [](int quest) { return Return(IsUnderWay(quest)), true; }),
    Member("Lua_TaskQueryReady", [](int quest) { return Return(Quests().IsQuestReady(uint32_t(quest))), true; }),
};

} // namespace
