#include "game/player/auto_fight.h"

#include "game/data/language_texts.h"
#include "game/data/map_tables.h"
#include "game/lua/game_gui_data_bridge.h"
#include "game/net/net_cloud_session.h"
#include "game/net/net_manager.h"
#include "game/net/net_module.h"
#include "game/player/around_player.h"
#include "game/player/player_self.h"
#include "game/roles/role_data_manager.h"
#include "game/session/cloud_config.h"
#include "game/session/cloud_mode.h"
#include "game/session/game_status.h"
#include "game/settings/auto_battle_config.h"
#include "game/settings/basic_setting.h"
#include "game/settings/battle_setting.h"
#include "game/settings/game_setting_parse.h"
#include "game/settings/setting_data_ext.h"
#include "game/stores/prompts.h"

#include "ClientGS.pb.h"

#include <algorithm>

using namespace around;
using namespace protocol;

namespace {

constexpr uint32_t kDelay = 500; // milliseconds of a delayed start

const bool s_tellsController = NetCloudSession::IsFighting.Fill([] {
    const PlayerSelf* const self = PlayerSelf::Get();
    return self && self->Auto.IsAutoAttac();
});

void Report(int state, const char* text)
{
    Managers::Net()->CloudReport(state, text);
}

} // namespace

// ---- The fight without the player

// A cloud device fights only where its owner has sent it. Says why not.
bool AutoFight::MayStartHere() const
{
    const MapDB* const map = CloudMode::CloudClient ? MapDBMgr::Instance().GetByKeyName(World().MapName) : nullptr;
    if (!map)
        return true;
    const CloudGameConfig* const config = CloudConfig::Instance().GetCloudConfigPtr();
    const std::string chosen = config ? config->GlobalVar.CurrentMapKeyName : "";
    std::string fault;
    if (map->ForbidCloud)
        fault = fmt::format("Forbid AFK in map(key:{} name:{})", map->KeyName, map->Name);
    else if (!GameStatus::Instance().m_CloudClientContinueFight && chosen != map->KeyName)
        fault = fmt::format("Stop AFK in different current({}) and start({})", map->KeyName, chosen);
    else if (!config || !config->GlobalVar.IsAutoAttac)
        fault = fmt::format("Stop AFK in map(key:{} name:{}) before Starting", map->KeyName, map->Name);
    else
        return true;
    Managers::Net()->CloudLog("PlayerSelfCL:SetAutoAttac " + fault);
    return false;
}

void AutoFight::SetAutoAttac(bool on, bool delay)
{
    m_CurMapKeyNameWhenSetAutoAttac = World().MapName;
    on = on && MayStartHere();
    if (on && delay) {
        m_DelayAttack = Now();
        return;
    }
    m_DelayAttack.reset();
    if (on != m_IsAutoAttac) {
        m_IsAutoAttac = on;
        GameGUIDataBridge::Instance().OnGameLuaEvent(on ? LUA_EVENT_AUTOFIGHTSTART : LUA_EVENT_AUTOFIGHTEND);
        SendAutoAttacStatus(on);
        if (CloudMode::CloudClient)
            on ? Report(10400, "F(PlayerSelfCL:SetAutoAttac) game afk turn on")
               : Report(10402, "F(PlayerSelfCL:SetAutoAttac) game afk turn off");
    }
    if (!on) {
        m_Self.ForgetAutoMove();
        m_Self.StopMove(false);
    }
    ChangeSkillPrepareState();
    m_Self.SetAssistant(on);
    if (!on) {
        m_Self.Commands.StopCommand();
        if (m_Self.GetCurStatus() == STATE_ATTACK)
            m_Self.CancelAttack();
    }
}

void AutoFight::SendAutoAttacStatus(bool on)
{
    pb::ClientGS::AutoRunStatusRpt status;
    status.set_status(on);
    if (NetModule* const net = Modules::Net(); net && net->IsConnected())
        net->SendProtobufMsg(status);
}

void AutoFight::OnAppear()
{
    constexpr int kStopped = 54;
    const std::string& map = World().MapName;
    if (!m_IsAutoAttac || map == m_CurMapKeyNameWhenSetAutoAttac)
        return;
    if (CloudMode::CloudClient) {
        Managers::Net()->CloudLog(fmt::format("PlayerSelfCL:OnPlayerAppear Stop AFK in different new({0}) and old({1})",
                                              map, m_CurMapKeyNameWhenSetAutoAttac));
        Report(10404, "F(PlayerSelfCL:OnPlayerAppear) game afk turn off for player appear in new map");
    }
    m_CurMapKeyNameWhenSetAutoAttac = map;
    Prompts::AddSysMsg(MultiLanguageManager::Instance().GetText(kStopped));
    GameGUIDataBridge::Instance().OnGameLuaEvent(LUA_EVENT_AUTOATTACSTOP);
    m_IsAutoAttac = false;
    SendAutoAttacStatus(false);
    m_Self.SetAssistant(false);
}

void AutoFight::UpdateStart()
{
    if (m_DelayAttack && Now() - *m_DelayAttack >= kDelay)
        SetAutoAttac(true);
}

void AutoFight::Reset()
{
    m_IsAutoAttac = false;
    m_DelayAttack.reset();
    m_AutoSkillList.clear();
    m_AutoUseSkillLinkID.clear();
    m_SkillSwitch = {};
    m_GongShaCount = 0;
    AutoLockSkillId = 0;
    AutoLockSkillEnable = false;
}

// ---- Skills that fire by themselves

bool AutoFight::AutoUseSkill(uint16_t skill, bool atOwnPlace, Role* target)
{
    return skill && m_Self.MayFightNow() && !m_Self.GetInStallState() && !m_Self.m_ReadyToStall &&
           !m_Self.Spells.HasMoveEndSpell() && m_Self.Spells.UseSkill(skill, atOwnPlace, target, OrderedBy::Itself);
}

bool AutoFight::AutoUseKaiTianSkill(Role* given)
{
    Role* const target = given ? given : m_Self.AttackObject().Who();
    if (!target || !m_Self.m_EnableAttack || m_Self.GetCurStatus() == STATE_DIGMINE)
        return false;
    for (size_t i = 0; i < m_AutoUseSkillLinkID.size(); ++i) { // scripts may change the list
        const SkillDB* const skill = Row(m_Self.GetSkillIDByLinkID(uint16_t(m_AutoUseSkillLinkID[i])));
        if (!skill)
            continue;
        const bool isInReach = given ? m_Self.Reach.TestSkillAttacLengthNew(target, *skill)
                                     : m_Self.Reach.TestSkillAttacLength(target, *skill);
        if (isInReach && m_Self.Spells.UseSkill(skill->Id, false, target, OrderedBy::Itself))
            return true;
    }
    return false;
}

void AutoFight::AddAutoSkillLinkID(int link)
{
    if (std::ranges::find(m_AutoUseSkillLinkID, link) == m_AutoUseSkillLinkID.end())
        m_AutoUseSkillLinkID.push_back(link);
}

void AutoFight::AddAutoSkillInterval(uint16_t skill, int interval)
{
    std::optional<AutoSkillData>& data = m_AutoSkillList[skill];
    if (!data)
        data.emplace();
    data->Interval = interval;
}

void AutoFight::FireTimedSkills()
{
    std::vector<uint16_t> skills;
    for (const auto& [skill, data] : m_AutoSkillList)
        skills.push_back(skill);
    for (const uint16_t skill : skills) { // scripts may change the list
        const auto entry = m_AutoSkillList.find(skill);
        if (entry == m_AutoSkillList.end() || m_Self.Spells.CheckSkillInCD(skill))
            continue;
        if (std::optional<AutoSkillData>& data = entry->second) {
            if (data->Timer && Now() - *data->Timer < uint32_t(std::max(data->Interval, 0)))
                continue;
            data->Timer = Now();
        }
        AutoUseSkill(skill);
    }
}

void AutoFight::OnSkillWanted(uint16_t skill)
{
    const GameBattleSettingData* const battle = GameSettingParse::Instance().GetGameBattleSettingData();
    if (battle && std::ranges::count(battle->m_AutoLockSKillList, skill))
        AutoLockSkillId = skill;
}

bool AutoFight::HealsOnlySelf() const
{
    const GameSettingDataExt* const settings = GameSettingParse::Instance().GetGameSettingDataExt();
    return settings && !settings->m_BattleSettingData.SettingList.empty() &&
           settings->m_BattleSettingData.SettingList[0];
}

void AutoFight::KeepUp()
{
    constexpr uint32_t kFireInterval = 1000, kFireRest = 1500; // milliseconds
    const GameBattleSettingData* const battle = GameSettingParse::Instance().GetGameBattleSettingData();
    if (!battle)
        return;
    const auto isOn = [battle](AutoSetting option) { return battle->m_BattleSettingData[size_t(option)]; };
    const auto keep = [&](AutoSetting option, uint16_t link, auto isThere, bool onSelf = false) {
        if (isOn(option) && !isThere())
            if (const uint16_t skill = m_Self.GetSkillIDByLinkID(link); skill && !m_Self.Spells.CheckSkillInCD(skill))
                AutoUseSkill(skill, onSelf);
    };
    keep(KEEP_CURSE, TAOSKILL1_SKILLLINK, [this] { return m_Self.HasTaoSkill1(); }, true);
    keep(KEEP_PROTECTION, TAOSKILL2_SKILLLINK, [this] { return m_Self.HasTaoSkill2(); }, true);
    keep(AUTO_PURIFY, TAOSKILL3_SKILLLINK, [] { return false; });
    keep(KEEP_SHIELD, MAGICSHIELD_SKILLLINK,
         [this] { return m_Self.Spells.WalksIntoRange() || m_Self.IsMagicShieldOnRole(); });
    const bool waits = m_LastUseFireTick && Now() - *m_LastUseFireTick <= kFireInterval;
    if (isOn(AUTO_FIRE) && !waits && !m_Self.Charges.FireAttackIsReady() &&
        m_Self.Charges.IsFireSpentFor(Now(), kFireRest))
        if (const uint16_t skill = m_Self.GetSkillIDByLinkID(FIRE_SKILLLINK)) {
            m_LastUseFireTick = Now();
            AutoUseSkill(skill);
        }
}

void AutoFight::Update()
{
    FireTimedSkills();
    if (AutoLockSkillEnable && AutoLockSkillId && !m_Self.IsMoving() && !m_Self.Pointer.IsHeld() &&
        m_Self.GetCurStatus() != STATE_ATTACK && Roles().GetCurSelect() &&
        !m_Self.Spells.CheckSkillInCD(AutoLockSkillId))
        m_Self.Spells.UseSkill(AutoLockSkillId, false, nullptr, OrderedBy::Itself);
}

// ---- Strikes that are switched

void AutoFight::UpdataSwitchSkillStatus()
{
    constexpr std::pair<uint16_t, int> kSwitches[] = {{CHISHA_SKILLLINK, CHISHA_INDEX},
                                                      {GONGSHA_SKILLLINK, GONGSHA_INDEX},
                                                      {BANYUE_SKILLLINK, BANYUE_INDEX},
                                                      {POJI_SKILLLINK, POJI_INDEX},
                                                      {PODUN_SKILLLINK, PODUN_INDEX}};
    for (const auto& [link, index] : kSwitches) {
        const auto skill = std::ranges::find(m_Self.m_PlayerSkillList, link, &PlayerSkillInfo::LinkID);
        m_SkillSwitch[size_t(index)] = skill == m_Self.m_PlayerSkillList.end() ? uint8_t(0) : skill->Active;
    }
}

void AutoFight::SetSwitchSkillState(int index, uint8_t on)
{
    if (index >= 0 && index < SwitchCount)
        m_SkillSwitch[size_t(index)] = on;
}

// ---- The thrust from two tiles away

const SkillDB* AutoFight::Thrust() const
{
    return m_SkillSwitch[CHISHA_INDEX] ? Row(m_Self.GetSkillIDByLinkID(CHISHA_SKILLLINK)) : nullptr;
}

bool AutoFight::GetWarriorAutoSkillEnable() const
{
    const GameStatus& status = GameStatus::Instance();
    const SkillDB* const thrust = Thrust();
    Role* const target = m_Self.AttackObject().Who();
    if (!m_WarriorAutoSkill || (m_IsAutoAttac && !status.m_UseSmartCiSha) || !thrust || !IsOn(GEWEICISHA) || !target ||
        !target->IsAlive() || m_Self.Costs.SkillForbidInCurMap(thrust->Id, false))
        return false;
    const ::Tile here = m_Self.GetCurGridPos(), there = target->GetServerPos();
    if (target->Tile == here)
        return false;
    const ::Tile step = Direction8::GetDirectionOffset(Direction8::GetDirectionByOffset(target->Tile - here));
    const ::Tile second = here + step + step;
    const bool stands = (status.m_UseSmartChase ? there : target->Tile) == second ||
                        (Managers::Scene()->IsReposition && there == second);
    const int distance = here.Distance(there);
    return stands && Roles().GetAliveRoleOnServerGrid(second) && thrust->MinCastDistance <= distance &&
           distance <= thrust->MaxCastDistance;
}

bool AutoFight::GetWarriorAutoSkill() const
{
    if (!GetWarriorAutoSkillEnable())
        return false;
    Role* const target = m_Self.AttackObject().Who();
    const ::Tile way = target->Tile - m_Self.Tile;
    if (way == ::Tile::zero)
        return false;
    const ::Tile step = Direction8::GetDirectionOffset(Direction8::GetDirectionByOffset(way));
    const int distance = m_Self.Tile.Distance(target->GetServerPos());
    const SkillDB& thrust = *Thrust();
    return Roles().GetAliveRoleOnServerGrid(m_Self.Tile + step + step) && thrust.MinCastDistance <= distance &&
           distance <= thrust.MaxCastDistance;
}

bool AutoFight::CheckWarriorMoveSkill()
{
    if (!m_Self.Commands.IsAttacking() || m_Self.Job() != job_warrior || !GetWarriorAutoSkillEnable() ||
        !m_Self.IsSettled())
        return false;
    m_Self.StrikeFromHere(2);
    return true;
}

// Steps back from a target beside him, so that the thrust passes through it.
bool AutoFight::CheckSmartCiSha(Role& target)
{
    const SkillDB* const thrust = Thrust();
    const BasicSetting option = target.IsMonster() ? ZHOUWEICISHAM : ZHOUWEICISHAP;
    if (!GameStatus::Instance().m_UseSmartCiSha || !thrust || (!target.IsMonster() && !target.IsPlayer()) ||
        !IsOn(option) || !m_Self.Costs.CheckCostEnough(*thrust, false) || !target.IsAlive() ||
        m_Self.GetServerPos().Distance(target.GetServerPos()) > 1)
        return false;
    const bool isCharged = m_Self.Charges.FireAttackIsReady() || (m_GongShaCount > 0 && m_SkillSwitch[GONGSHA_INDEX]);
    const ::Tile there = target.GetServerPos();
    return (!isCharged || m_Self.Targets.IsForced()) && DoPlayCiShaMove(there.x, there.z);
}

bool AutoFight::DoPlayCiShaMove(int x, int z)
{
    static constexpr ::Tile m_CiShaOffset[] = {{2, 0}, {0, 2}, {-2, 0}, {0, -2}, {2, 2}, {-2, 2}, {2, -2}, {-2, -2}};
    int nearest = 20;
    ::Tile best = ::Tile::invalid;
    for (const ::Tile offset : m_CiShaOffset) {
        const ::Tile stand{x + offset.x, z + offset.z};
        const int distance = stand.Distance(m_Self.GetServerPos());
        if (!World().IsForbid(stand) && distance < nearest) {
            nearest = distance;
            best = stand;
        }
    }
    return best != ::Tile::invalid && m_Self.AutoMoveTo(best);
}

// ---- Questions about the surroundings

bool AutoFight::AroundHasMonster(int distance) const
{
    return std::ranges::any_of(Roles().GetAllMonsters(), [&](Monster* monster) {
        return monster->IsAlive() && (m_Self.Settings.SERVANTISMONSTER || !monster->IsMyServant()) &&
               monster->GetServerPos().Distance(m_Self.GetServerPos()) <= distance;
    });
}

int AutoFight::AroundSpaceGridCount(int distance) const
{
    const ::Tile here = m_Self.GetServerPos();
    int count = 0;
    for (int z = here.z - distance; z <= here.z + distance; ++z)
        for (int x = here.x - distance; x <= here.x + distance; ++x)
            count += World().IsNotForbid({x, z}); // nor outside the map
    return count;
}

bool AutoFight::CheckCostEnoughForAnySkill()
{
    if (GameStatus::Instance().m_ToggleAutoBattleLogic) {
        const CustomAutoBattleConfiguration& own = CustomAutoBattleConfiguration::Own();
        for (const auto* const skills : {&own.aoe_skills, &own.normal_skills})
            for (const int32_t link : *skills) {
                const uint16_t skill = link > 0 ? m_Self.GetSkillIDByLinkID(uint16_t(link)) : uint16_t(0);
                if (skill && m_Self.Costs.CheckSkillCanEnableAndCostEnough(skill) &&
                    !m_Self.Spells.CheckSkillInCD(skill))
                    return true;
            }
        return false;
    }
    static constexpr uint16_t kMage[] = {3, 5, 6, 53, 77};
    static constexpr uint16_t kWarlock[] = {HUOFU_SKILLLINK, DRUG_SKILLLINK, HUICHUN_SKILLLINK, MULTIDRUG_SKILLLINK};
    const auto canPay = [this](uint16_t link) {
        const uint16_t skill = m_Self.GetSkillIDByLinkID(link);
        const bool needsThing =
            m_Self.Settings.CHECKDRUG_AUTOATTC && (link == HUOFU_SKILLLINK || link == DRUG_SKILLLINK);
        return skill && m_Self.Costs.CheckEnough(skill) &&
               (!needsThing || m_Self.Costs.HasJuJu(link == HUOFU_SKILLLINK ? juju_juju : juju_poison));
    };
    return m_Self.Job() == job_mage  ? std::ranges::any_of(kMage, canPay)
           : m_Self.Job() == job_tao ? std::ranges::any_of(kWarlock, canPay)
                                     : false;
}
