// Ways that the player's role goes by itself: to a place on the map, to a person, over several maps, and after someone.
#include "game/data/language_texts.h"
#include "game/data/map_tables.h"
#include "game/lua/game_gui_data_bridge.h"
#include "game/net/submit_form.h"
#include "game/player/around_player.h"
#include "game/player/player_self.h"
#include "game/protocol/dialog_messages.h"
#include "game/protocol/protocol_tools.h"
#include "game/roles/role_data_manager.h"
#include "game/scene/auto_find_path.h"
#include "game/settings/game_setting_parse.h"
#include "game/settings/init_setting.h"
#include "game/skills/magic_manager.h"
#include "game/stores/chat_data.h"

using namespace protocol;

// ---- To a place

void PlayerSelf::SetAutoMove(int npc, int x, int z, const QuestAction* quest)
{
    constexpr int kCannotWalk = 55, kCarriesTooMuch = 56;
    if (HasAutoMove())
        return;
    if (GetCurStatus() == STATE_DIGMINE)
        SetCurStatus(STATE_IDLE);
    Commands.StopCommand();
    const bool onlyWalks = RoleDataManager::Instance().ONLY_USEWALK;
    if (!m_EnableWalk || (!onlyWalks && !EnableRun())) {
        if (!onlyWalks)
            ChatDataMgr::Instance().AddSystemInfo(
                MultiLanguageManager::Instance().GetText(m_PlayerOverWeight ? kCarriesTooMuch : kCannotWalk));
        return;
    }
    StopMove(false);
    Loot.Reset();
    m_AutoMovePos = {x, z};
    m_AutoMoveNpcID = npc;
    if (IsGoalTaken() && !IsAtGate(m_AutoMovePos)) // beside a gate nobody leaves the map
        GoBeside();
    if (npc < 1)
        PlayClickMoveEffect(m_AutoMovePos);
    else
        DestroyClickMoveEffect();
    Spells.m_SkillAttacRole = {};
    ClearAttacObj();
    if (quest && quest->m_questID >= 1 && (onlyWalks || quest->m_hasMonsterTarget))
        m_QuestAction = *quest;
}

// The server may still have him at his goal: that doesn't close it to him.
bool PlayerSelf::IsGoalTaken()
{
    return m_AutoMoveNpcID < 1 && m_AutoMovePos != GetServerPos() && World().IsForbid(m_AutoMovePos);
}

// Somebody stands at his goal. False when there is no place beside it.
bool PlayerSelf::GoBeside()
{
    const ::Tile beside =
        World().IsTerrainForbid(m_AutoMovePos) ? ::Tile::invalid : World().FindNearest(m_AutoMovePos, 1);
    if (beside == ::Tile::invalid)
        return false;
    m_AutoMovePos = beside;
    return true;
}

bool PlayerSelf::IsAtGate(::Tile tile) const
{
    return AutoFindPathObject::Instance().IsGate(tile, World());
}

void PlayerSelf::SetGoal(::Tile tile)
{
    m_AutoMovePos = tile;
    m_AutoMoveNpcID = -1;
    PlayClickMoveEffect(tile);
}

bool PlayerSelf::AutoMoveTo(::Tile tile)
{
    m_AutoMovePos = tile == GetCurGridPos() ? ::Tile::invalid : tile; // where he stands is no way, and no arrival
    m_AutoMoveNpcID = -1;
    return DoAutoMove();
}

bool PlayerSelf::DoAutoMove()
{
    const MapData* const map = World().Data();
    if (!map || m_Moving || !map->m_LogicData.CheckXZ(m_AutoMovePos.x, m_AutoMovePos.z) ||
        m_AutoMovePos == GetCurGridPos() || !CanMove())
        return false;
    const int npc = std::exchange(m_AutoMoveNpcID, -1);
    if (npc > 0)
        MoveTo(m_AutoMovePos, GetMoveType(), 1, eMoveToAction::PathfindToTalk, uint64_t(npc));
    else
        MoveTo(m_AutoMovePos, GetMoveType(), 0, eMoveToAction::None, 0);
    return m_Moving;
}

bool PlayerSelf::ProcessAutoMove()
{
    if (m_Moving)
        return true;
    if (!HasAutoMove())
        return false;
    const bool isSettledThere =
        m_AutoMovePos == GetServerPos() && m_MoveRequests.MoveCount == 0 && m_CurMovePathTile == ::Tile::invalid;
    if (isSettledThere && m_AutoMovePos != RoleStep::Tile) // a step was taken after he was put back
        SetPositionTile(m_AutoMovePos.x, m_AutoMovePos.z, true, false);
    if (m_AutoMovePos == RoleStep::Tile) { // an arrival without a step
        EndAutoMove();
        GameGUIDataBridge::Instance().OnGameLuaEvent(LUA_EVENT_AUTOMOVEEND);
        return false;
    }
    if (!CanMove())
        return false;
    if (IsGoalTaken()) {
        if (!IsAtGate(m_AutoMovePos)) {
            if (GoBeside()) // he has come there meanwhile
                return true;
            DestroyClickMoveEffect();
            ForgetAutoMove();
            return false;
        }
        if (!ChooseGate())
            return false; // until somebody goes through
    }
    if (m_AutoMoveNpcID > 0)
        MoveTo(m_AutoMovePos, GetMoveType(), 1, eMoveToAction::PathfindToTalk, uint64_t(m_AutoMoveNpcID));
    else
        MoveTo(m_AutoMovePos, GetMoveType(), 0, eMoveToAction::None, 0);
    return m_Moving || IsStayMove(); // who finds no way stands
}

void PlayerSelf::ClearAutoMoveData()
{
    AutoFindPathObject::Instance().ClearFindPathData();
    ForgetAutoMove();
}

// He has come to his goal. Behind a gate the way goes on, when the server has let him through.
void PlayerSelf::EndAutoMove()
{
    DestroyClickMoveEffect();
    IsAtGate(RoleStep::Tile) ? ForgetAutoMove() : ClearAutoMoveData();
}

bool PlayerSelf::ChooseGate()
{
    AutoFindPathObject& route = AutoFindPathObject::Instance();
    const bool isOpen = route.ChooseGateTile(World());
    m_AutoMovePos = World().ToClient({int32_t(route.GetTop().from_left), int32_t(route.GetTop().from_top)});
    return isOpen;
}

void PlayerSelf::GoToGate()
{
    const AutoFindPathObject& route = AutoFindPathObject::Instance();
    if (route.IsEmpty() || route.GetTop().from_map != World().MapName)
        return;
    const ::Tile gate = World().ToClient({int32_t(route.GetTop().from_left), int32_t(route.GetTop().from_top)});
    SetAutoMove(0, gate.x, gate.z);
}

// He has come to the next map of his way, or to another one.
void PlayerSelf::AutoFindMove()
{
    AutoFindPathObject& route = AutoFindPathObject::Instance();
    const ::Map& map = World();
    const bool isOnWay =
        !route.IsEmpty() && (route.GetTop().to_map == map.MapName || route.GetTargetMapName() == map.MapName);
    if (!isOnWay) {
        route.ClearFindPathData();
        return ResetAutoQuestState();
    }
    route.Pop();
    if (!route.IsEmpty())
        return route.GetTop().from_map == map.MapName ? GoToGate() : route.ClearFindPathData();
    if (route.GetTargetMapName() == map.MapName) {
        const ::Tile goal = map.ToClient({route.GetTargetPos().x, route.GetTargetPos().y});
        SetAutoMove(route.GetTargetNPCID(), goal.x, goal.z);
    }
    route.ClearFindPathData();
}

// ---- After someone

void PlayerSelf::Follow(uint64_t role)
{
    FollowTarget = role;
    m_FollowTargeTile = ::Tile::invalid;
    UpdateFollow();
}

void PlayerSelf::UpdateFollow()
{
    constexpr int kNear = 3;
    if (!IsFollowing())
        return;
    const Role* const leader = Managers::Role()->FindRole(FollowTarget);
    if (!IsAlive() || !leader || !leader->IsAlive())
        return StopFollow();
    if (leader->Tile == m_FollowTargeTile)
        return;
    m_FollowTargeTile = leader->Tile;
    if (m_Moving || m_FollowTargeTile.Distance(RoleStep::Tile) >= kNear)
        Commands.PushMoveCommand(m_FollowTargeTile, 1);
}

// ---- To a person

void PlayerSelf::TalkByTemplateID(uint64_t kind)
{
    for (Npc* const person : Managers::Role()->GetNpcList())
        if (person->NpcId() == kind)
            return SelectNPC(*person);
}

// ---- By the server

void PlayerSelf::SetFlyShoePos(int x, int y, std::string map)
{
    m_FlyShoe = {x, y, std::move(map)};
    if (!m_Moving)
        UseFlyShoe();
}

void PlayerSelf::FlyToAutoMoveEnd()
{
    const AutoFindPathObject& route = AutoFindPathObject::Instance();
    if (!route.IsEmpty())
        return SetFlyShoePos(route.GetTargetPos().x, route.GetTargetPos().y, route.GetTargetMapName());
    if (!HasAutoMove())
        return;
    const ServerTile goal = World().ToServer(m_AutoMovePos);
    SetFlyShoePos(goal.x, goal.y, World().MapName);
}

void PlayerSelf::UseFlyShoe()
{
    if (m_FlyShoe.x == -1 || m_FlyShoe.y == -1)
        return;
    SubmitForm form;
    form.script_name = "FlyShoesForm";
    form.function_name = "main";
    form.info = {ProtocolTools::GetParmInfo(m_FlyShoe.map), ProtocolTools::GetParmInfo(std::to_string(m_FlyShoe.x)),
                 ProtocolTools::GetParmInfo(std::to_string(m_FlyShoe.y))};
    SendSubmitForm(std::move(form));
    m_FlyShoe = {};
    m_UseFlyShoeMove =
        m_QuestAction.m_questID > 0 && m_QuestAction.m_hasMonsterTarget && !m_QuestAction.TargetMapKeyName.empty();
}

// ---- The mark on the ground

// One at a time. It may have gone with all effects meanwhile; its number is nobody else's.
void PlayerSelf::ShowGoal(std::optional<glm::vec3> place)
{
    static uint64_t s_mark = 0;
    MagicManager& effects = *Managers::Magic();
    effects.DestroyMagic(std::exchange(s_mark, 0));
    if (place)
        s_mark = effects.AddMagicToPoint(GameSettingParse::Instance().GetGameInitSetting().ClickMoveMagicId, *place);
}

void PlayerSelf::PlayClickMoveEffect(::Tile tile)
{
    constexpr float kAbove = 0.1f;
    ShowGoal(World().TileToWorld(tile, true) + glm::vec3(0, kAbove, 0));
}

void PlayerSelf::DestroyClickMoveEffect()
{
    ShowGoal(std::nullopt);
}

// ---- Quests that lead to monsters

void PlayerSelf::FollowQuest()
{
    constexpr int kNear = 2;
    if (m_QuestAction.m_questID <= 0 || !m_QuestAction.m_hasMonsterTarget ||
        World().MapName != m_QuestAction.TargetMapKeyName)
        return;
    const ServerTile here = World().ToServer(RoleStep::Tile), goal = m_QuestAction.m_questPos;
    if (std::abs(here.x - goal.x) > kNear || std::abs(here.y - goal.y) > kNear)
        return;
    ResetAutoQuestState();
    if (Settings.m_TouchTaskWndAutoAttack)
        Auto.SetAutoAttac(true, m_UseFlyShoeMove);
    m_UseFlyShoeMove = false;
}
