#include "game/player/player_self.h"

#include "game/data/item_tables.h"
#include "game/data/map_tables.h"
#include "game/framework/managers.h"
#include "game/lua/lua_manager.h"
#include "game/net/net_module.h"
#include "game/player/around_player.h"
#include "game/player/assistant_ai.h"
#include "game/player/game_manager.h"
#include "game/player/skill_links.h"
#include "game/protocol/combat_messages.h"
#include "game/protocol/map_messages.h"
#include "game/roles/role_data_manager.h"
#include "game/session/cloud_config.h"
#include "game/session/cloud_mode.h"
#include "game/session/game_status.h"
#include "game/settings/graphics_setting.h"
#include "game/stores/auto_quest.h"
#include "game/stores/game_data_obsever.h"
#include "game/stores/gui_data_manager.h"
#include "game/stores/quest_data.h"
#include "game/util/controller_mgr.h"
#include "game/util/dir_cfg.h"

#include "engine/audio/audio_listener.h"
#include "engine/core/clock.h"
#include "engine/core/device.h"
#include "engine/core/input.h"

#include <algorithm>
#include <utility>

using namespace protocol;

namespace {

uint32_t StepTime()
{
    const PlayerSelf* const self = PlayerSelf::Get();
    return self ? uint32_t(self->GetProperty(role_move_speed)) : 0;
}

const bool s_fillsMakePlayerSelf =
    RoleManager::MakePlayerSelf.Fill([]() -> NodeRef<Player> { return Node::Make<PlayerSelf>(); }) &&
    NetModule::MoveSpeed.Fill(StepTime) &&
    DirCfg::PlayerDBID.Fill([] { return PlayerSelf::Get() ? PlayerSelf::Get()->GetID() : 0; });

} // namespace

PlayerSelf* PlayerSelf::Get()
{
    const RoleManager* const roles = Managers::Role();
    auto* const self = static_cast<PlayerSelf*>(roles ? roles->GetPlayerSelf() : nullptr);
    return self && self->DBID ? self : nullptr;
}

// ---- Life

PlayerSelf::PlayerSelf()
    : m_AssistantAI(std::make_unique<AssistantAI>(*this)), m_MoveRequests([this](const MoveRequests::Request& request) {
          if (const auto* const blow = std::get_if<SpellGrid>(&request))
              return Spells.SendSpellGridReq(*blow);
          SendPkg(std::get<MoveReq>(request));
          return true;
      })
{
}

PlayerSelf::~PlayerSelf()
{
    if (ItemOwner::Player == this)
        ItemOwner::Player = nullptr;
}

// On a cloud device the role fights as it did where it came from.
static void TakeChoicesOfPhone(PlayerSelf& player)
{
    const CloudGameConfig* const config = CloudConfig::Instance().GetCloudConfigPtr();
    if (!config)
        return;
    const GlobalVarConfig& given = config->GlobalVar;
    for (const int link : given.AutoUseSkillLinkID.value_or(std::vector<int32_t>()))
        player.Auto.AddAutoSkillLinkID(link);
    for (const int skill : given.ForbidSkills.value_or(std::vector<int32_t>()))
        player.Costs.SetForbidSkill(uint16_t(skill), true);
    if (given.ForbidUseNormalAttack)
        player.Targets.SetForbidAttackRoleIdSkillId((*given.ForbidUseNormalAttack)[0],
                                                    (*given.ForbidUseNormalAttack)[1]);
    player.Targets.m_CounterAttackSkillLinkId = given.CounterAttackSkillLinkID;
    RoleDataManager::Instance().CounterAttackType = given.CounterAttackType;
    player.Assistant().m_AOEAroundCount = given.AOEAroundCount;
    player.Hero.OnChangeHeroState(given.CurHeroState);
    RoleManager& roles = *Managers::Role();
    roles.m_EnableCustomFilterMethods = given.EnableCustomFilterMethods;
    if (given.AutoAttackSearchPlayer) {
        roles.m_SearchPlayer = (*given.AutoAttackSearchPlayer)[0] != 0;
        roles.m_SearchPlayerDistance = (*given.AutoAttackSearchPlayer)[1];
    }
    GameStatus& status = GameStatus::Instance();
    status.m_NoPickUpWhenMonstersAround = given.NoPickUpWhenMonstersAround;
    status.m_CustomMonsterDistance = given.CustomMonsterDistance;
    status.m_PickUpAllItem = given.PickUpAllItem;
    status.m_DisallowRemoteAutoPick = given.DisallowRemoteAutoPick;
    status.m_MobilePracticeSkillID = given.MobilePracticeSkillID;
}

void PlayerSelf::Init(uint64_t id)
{
    ::Player::Init(id);
    const bool isOther = std::exchange(m_Character, id) != id;
    if (isOther) { // nothing of the last one reaches him
        m_PlayerSkillList.clear();
        m_SkillCDs = m_ItemCDs = {};
        m_KillerName.clear();
        Auto.Reset();
        Costs.Reset();
        Charges = {};
    }
    Settings.ReadAtStart();
    m_BackOn.clear();
    m_MoveRequests.Reset();
    m_MoveFailedTick.reset();
    m_CurMovePathTile = m_TargetTile = m_LastClickTile = m_DigMineTile = ::Tile::invalid;
    m_DisableControllerMove = false;
    Commands.StopCommand();
    Spells.Reset();
    First.Reset();
    Reach.Reset();
    Loot.Reset();
    Charges.ClearFire();
    ClearAttacObj();
    Targets.Begin();
    Pointer.Reset();
    m_AssistantAI->Begin();
    if (!IsPlayerSelf()) // the rest is the player's alone
        return;
    SkillCoolDowns::ForgetLasting();
    ItemOwner::Player = this;
    EnterScene();
    Listen(true);
    TakeChoicesOfPhone(*this);
}

void PlayerSelf::OnDestroy()
{
    m_AssistantAI->SetEnable(false);
    if (ItemOwner::Player == this) {
        ItemOwner::Player = nullptr;
        LeaveScene();
        Listen(false);
        DestroyClickMoveEffect();
    }
    ::Player::OnDestroy();
}

// The world is heard from where he stands: the camera is too far away for most of it.
void PlayerSelf::Listen(bool on)
{
    if (on && go())
        go()->Add<engine::AudioListener>(); // goes with the object
    if (MainCamera::Current())
        MainCamera::Current()->EnableAudioListener(!on);
}

void PlayerSelf::OnPlayerAppear()
{
    m_MoveRequests.Reset();
    ClearAttacObj();
    Targets.Reset();
    Auto.OnAppear();
    Settings.ReadOnMap();
    if (NetModule* const net = Modules::Net())
        net->m_ReconnetType = CloudMode::CloudClient ? 0 : LuaManager::Instance().GetLuaGlobal("ReconnetType", 0);
    Potions.LoadProtectSettingData();
    if (m_QuestAction.m_questID > 0)
        AutoQuest::Instance().ChangeStatus(AutoQuest::ClickLeftTask);
    if (std::exchange(GameStatus::Instance().m_IsRefreshData, false))
        Managers::Role()->ClearSceneObj();
}

void PlayerSelf::OnJumpMap()
{
    const bool goesOn = std::exchange(m_BackOn, {}) == World().MapName;
    ClearAttacObj();
    Pointer.MouseMoveOut();
    if (m_InRushState || m_InAttackBackState) {
        m_InRushState = m_InAttackBackState = false;
        m_EnableRun = m_EnableWalk = m_EnableAttack = m_EnableTurnDir = true;
    }
    SetCurStatus(STATE_IDLE);
    Spells.Reset();
    Targets.SetForceAttacFlag(false);
    ClearBuff();
    if (!goesOn) {
        ForgetAutoMove();
        m_AutoMoveNpcID = -1;
    }
    StopAllAnimation();
    StopMove(true);
    Commands.StopCommand();
    if (!goesOn)
        AutoFindMove();
    else if (!HasAutoMove() && !Auto.IsAutoAttac()) // who hunts has given up that way
        GoToGate();                                 // his last step through it may be lost
    m_AssistantAI->OnJumpMap();
}

void PlayerSelf::OnReConnect()
{
    m_BackOn = World().MapName;
    StopMove(false);
    m_MoveRequests.Reset();
    Spells.Reset();
    if (GetCurStatus() != STATE_DIE)
        SetCurStatus(STATE_IDLE);
}

void PlayerSelf::OnRoleDie()
{
    Targets.Reset();
    ClearAttacObj();
    Commands.StopCommand();
    Spells.Reset();
    ::Player::OnRoleDie();
}

// ---- The frame

void PlayerSelf::Update()
{
    if (UpdateRequests())
        ActByItself();
    FollowQuest();
    Targets.Update();
    First.CheckMageTaoUseFirstSkill();
    Auto.Update();
    ::Player::Update(); // steps along his way, then what his state does
    UpdateController();
    Commands.UpdateCommand();
    SavePower();
    UpdateAI();
    Pointer.Update();
    if (CloudMode::CloudUnRenderImages)
        return;
    if (MainCamera::Current())
        MainCamera::Current()->SetGray(IsDead);
    ShowHighEffect();
}

// Whether the server's answers come in time. He does nothing new until they do.
bool PlayerSelf::UpdateRequests()
{
    if (GetCurStatus() == STATE_IDLE)
        UseFlyShoe();
    Auto.UpdateStart();
    Spells.Update();
    World().RolesBlock = !m_IsGhost && !m_InRushState;
    m_MoveRequests.Update(Now(), Pace());
    if (m_MoveRequests.HasWaitedTooLong(Now())) {
        StopAllAnimation();
        if (m_Moving)
            StopMove(false);
    }
    m_PlayerOverWeight = GetProperty(role_max_weight) < GetProperty(role_weight);
    return m_MoveRequests.ServerAckSucess();
}

void PlayerSelf::ActByItself()
{
    Potions.Update();
    Auto.KeepUp();
    Loot.Update();
}

void PlayerSelf::UpdateController()
{
    const bool isSteered = ControllerMgr::Instance().IsActive() && !m_DisableControllerMove;
    if (isSteered && GetCurStatus() != STATE_SKILL && !Spells.HasMoveEndSpell() && !Spells.IsStiff())
        UpdateMovebyController();
    else if (!isSteered && m_ControllerMove)
        Commands.StopMoveCommand();
    m_ControllerMove = isSteered;
    if (isSteered)
        LastTarget = 0;
    UpdateFollow();
}

// Who rests or fights by himself for a while needs fewer frames, and time to clean up.
void PlayerSelf::SavePower()
{
    constexpr double kUntilSlow = 10, kUntilClean = 60; // seconds
    constexpr int kSlow = 30;
    const double now = engine::Clock::GameTime();
    const bool isIdle = GetCurStatus() == STATE_IDLE;
    if (World().IsLoading() || (!isIdle && !Auto.IsAutoAttac()) || (isIdle && !engine::Input::Touches().empty())) {
        m_UpdateGCTimer = now;
    } else if (isIdle && now - m_UpdateGCTimer > kUntilClean) {
        Managers::Game()->GC();
        m_UpdateGCTimer = now;
    }
    if (!isIdle && !Auto.IsAutoAttac())
        engine::Screen::targetFrameRate = SystemSetting::FrameRate;
    else if (now - m_UpdateGCTimer > kUntilSlow && engine::Screen::targetFrameRate > kSlow)
        engine::Screen::targetFrameRate = kSlow;
}

void PlayerSelf::UpdateAI()
{
    if (m_AssistantAI->IsEnabled() && !World().IsLoading() && Modules::Net() && Modules::Net()->IsConnected())
        m_AssistantAI->Update();
}

void PlayerSelf::SetAssistant(bool on)
{
    m_AssistantAI->SetEnable(on);
    if (on) {
        Managers::Role()->ClearDirtyItemMap(); // what he couldn't take then he may take now
        m_AutoMoveNpcID = -1;
    }
}

void PlayerSelf::SendPkg(const Layout& layout, const void* message)
{
    Modules::Net()->Send(layout, message);
}

// ---- Skills

PlayerSkillInfo* PlayerSelf::FindSkill(uint16_t id)
{
    const auto found = std::ranges::find(m_PlayerSkillList, id, &PlayerSkillInfo::ID);
    return found == m_PlayerSkillList.end() ? nullptr : &*found;
}

uint16_t PlayerSelf::GetSkillIDByLinkID(uint16_t link) const
{
    const auto found = std::ranges::find(m_PlayerSkillList, link, &PlayerSkillInfo::LinkID);
    return found == m_PlayerSkillList.end() ? uint16_t(0) : found->ID;
}

std::optional<ItemOwner::CoolDown> PlayerSelf::GetSkillCD(uint16_t skill) const
{
    const auto rest = m_SkillCDs.Get(skill);
    return rest ? std::optional(CoolDown{rest->start, rest->length}) : std::nullopt;
}

std::vector<uint16_t> PlayerSelf::LearnedSkills() const
{
    std::vector<uint16_t> learned;
    for (const PlayerSkillInfo& one : m_PlayerSkillList)
        learned.push_back(one.ID);
    return learned;
}

void PlayerSelf::SkillOnCD(uint16_t skill)
{
    m_SkillCDs.Begin(skill, Faster(), LearnedSkills());
    GameDataObsever::Instance().CDTimeNotify(skill, 0);
}

void PlayerSelf::ClearSkillCD(uint16_t skill)
{
    constexpr uint32_t kOver = 1u << 30; // milliseconds: more than any rest
    for (SkillCoolDowns* const clock : {&m_SkillCDs, &m_ItemCDs})
        clock->Clear(skill, Faster(), LearnedSkills());
    GameDataObsever::Instance().CDTimeNotify(skill, kOver);
}

void PlayerSelf::InitSkillCD(uint16_t skill, uint32_t left)
{
    const SkillDB* const row = SkillDBMgr::Instance().Get(skill);
    if (!row || left == 0)
        return;
    m_SkillCDs.Init(skill, Faster(), left);
    GameDataObsever::Instance().CDTimeNotify(skill, GetClientSkillCD(*row) - left);
}
