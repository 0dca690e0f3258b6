// What the rooms of talk and quests want to know of the people in sight, and what a tap on one of them begins.
#include "game/data/creature_tables.h"
#include "game/gui/gui_form_manager.h"
#include "game/player/player_self.h"
#include "game/protocol/dialog_messages.h"
#include "game/roles/role_manager.h"
#include "game/session/game_status.h"
#include "game/stores/npc_talks.h"
#include "game/stores/quest_data.h"

namespace {

const NpcDB* RowOf(uint64_t guid)
{
    const RoleManager* const roles = Managers::Role();
    const Npc* const person = roles ? roles->GetNPC(guid) : nullptr;
    return person ? person->GetNpcDB() : nullptr;
}

void SetQuestMark(uint16_t npc, int state)
{
    if (RoleManager* const roles = Managers::Role())
        roles->SetNPCQuestStatus(npc, state);
}

bool IsNear(PlayerSelf& player, Role& person)
{
    return uint32_t(player.GetServerPos().Distance(person.GetServerPos())) < GameStatus::Instance().m_NPCTalkDistance;
}

// Whom he talked to last is still there, and so is he.
bool CheckShowNPCWndForm()
{
    PlayerSelf* const player = PlayerSelf::Get();
    if (!player || !player->IsAlive() || player->m_SelectNpcID == 0)
        return false;
    Role* const person = Managers::Role()->FindRole(player->m_SelectNpcID);
    if (!person)
        player->m_SelectNpcID = 0;
    return person && IsNear(*player, *person);
}

void Select(uint16_t npc)
{
    PlayerSelf* const player = PlayerSelf::Get();
    if (!player)
        return;
    for (Npc* const person : Managers::Role()->GetNpcList())
        if (person->NpcId() == npc)
            return player->SelectNPC(*person);
}

const bool s_fillsRowOf = NpcTalks::RowOf.Fill(RowOf) && NpcTalks::SetQuestMark.Fill(SetQuestMark) &&
                          NpcTalks::CheckShowNPCWndForm.Fill(CheckShowNPCWndForm) && NpcTalks::Select.Fill(Select);

// The quest that the player came for opens at once: to be handed in, under way, or offered.
bool OpenQuestOf(const Npc& person)
{
    QuestData& quests = QuestData::Instance();
    const QuestNextAutoMoveData next = quests.m_NextAutoMoveData;
    const NpcDB* const row = person.GetNpcDB();
    const bool isOnHisWay = next.AutoMoveType == NEXT_AUTO_OPEN_QUEST || next.AutoMoveType == NEXT_AUTO_FIND_ROUTE;
    if (!isOnHisWay || !row || row->KeyName != NpcTalks::PersonOf(next.NextNPC))
        return false;
    const QuestHolder& quest = QuestTemplate::Instance().Get_config(int(next.NextQuestID));
    const uint8_t state = quests.IsQuestReady(quest.id) ? 1 : quests.FindTrace(quest.id) ? 3 : 2;
    if (state == 2 && !quests.IsQuestAcceptable(quest.id))
        return false; // not yet
    quests.ClearNextAutoMoveData();
    if (state == 2 && !quest.visible)
        return false;
    NpcTalks::ShowQuest({quest.name, quest.id, state}, person.DBID);
    return true;
}

} // namespace

void PlayerSelf::SelectNPC(Role& person)
{
    const GUIFormManager& windows = GUIFormManager::Instance();
    if (!IsNear(*this, person) || windows.GetByName("ItemExchange"))
        return;
    if (const RDWndBase* const talk = windows.GetByName("NpcTalk"); talk && talk->IsSought())
        windows.ShowByName("NpcTalk"); // the answer only changes what it says
    TurnDirToAttacObj(&person);
    const NpcDB* const row = person.IsNpc() ? static_cast<const Npc&>(person).GetNpcDB() : nullptr;
    if (row && !row->FixDirection)
        person.LookAtRole(*this, false);
    m_AutoMoveNpcID = -1;
    m_SelectNpcID = person.DBID;
    if (person.IsNpc() && OpenQuestOf(static_cast<const Npc&>(person)))
        return;
    protocol::NpcSelect request;
    request.npc_guid = person.DBID;
    SendPkg(request);
}
