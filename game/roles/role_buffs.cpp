// What buffs do to roles: what they forbid, how they colour and change who has them, and the effects that they show.
#include "game/data/look_tables.h"
#include "game/data/skill_tables.h"
#include "game/models/after_image_manager.h"
#include "game/roles/role.h"
#include "game/roles/role_data_manager.h"
#include "game/roles/role_effects.h"
#include "game/roles/role_manager.h"

#include <algorithm>

using namespace protocol;

namespace {

constexpr uint16_t kMoveBuff = 71;  // a spell moved it; the role itself forgets it
constexpr uint32_t kMoveEnds = 200; // milliseconds
constexpr uint8_t kStone = 255;     // BuffDB::ChangeColor

enum : uint8_t { kMorphs, kIsTitle, kOnEquipment }; // BuffDB::Type

// Calls `use` with each attribute of the buff and its value.
template <class Use>
void ForAttributes(const BuffDB& row, Use use)
{
#define USE(i) use(row.Att##i, row.AttValue##i);
    USE(1)
    USE(2)
    USE(3)
    USE(4)
    USE(5)
    USE(6)
    USE(7)
    USE(8)
    USE(9)
    USE(10)
    USE(11)
    USE(12)
    USE(13)
    USE(14)
    USE(15)
    USE(16)
    USE(17)
    USE(18)
    USE(19)
    USE(20)
    USE(21)
    USE(22)
    USE(23)
    USE(24)
    USE(25)
#undef USE
}

bool Has(const BuffDB& row, uint16_t attribute)
{
    bool has = false;
    ForAttributes(row, [&](uint16_t name, int64_t value) { has |= name == attribute && value == 1; });
    return has;
}

BuffDB* RowOf(uint16_t buff)
{
    return BuffDBMgr::Instance().Get(buff);
}

bool GivesShape(const BuffDB& row)
{
    return row.Avatar || row.Att1 == role_avatar;
}

template <class Test>
bool Any(const std::vector<RoleBuffState>& buffs, Test test)
{
    return std::ranges::any_of(buffs, [&](const RoleBuffState& buff) {
        const BuffDB* const row = RowOf(buff.BuffID);
        return row && test(*row);
    });
}

} // namespace

// ---- They come

void Role::AddBuffState(RoleBuffState buff)
{
    m_Pace = Busy;
    buff.BuffStartTime = Now();
    OnAddMessageBuffState(buff);
    std::erase_if(m_DelayDestoryBuff, [&](const auto& ending) { return ending.BuffID == buff.BuffID; });
    BuffDB* const row = RowOf(buff.BuffID);
    if (row && row->Att1 == role_avatar)
        row->AttValue1 = int16_t(buff.HostID); // scripts read it there
    const auto known = std::ranges::find(m_RoleBuffInfo, buff.BuffID, &RoleBuffState::BuffID);
    const bool isNew = known == m_RoleBuffInfo.end();
    if (isNew) {
        buff.NameColor = row ? row->NameColor : 0;
        m_RoleBuffInfo.push_back(buff);
    } else {
        buff.NameColor = known->NameColor;
        buff.BuffTipDesc = std::move(known->BuffTipDesc);
        *known = buff;
    }
    if (!row)
        return;
    if (GivesShape(*row)) {
        m_NeedMorph = row->Type == kMorphs;
        m_AvatarEnableRideHorse = row->OnRidingCanUse;
        RefreshBuffShape();
    }
    if (isNew) {
        CheckBuffState(*row, true);
        if (Has(*row, role_has_repelled)) {
            if (const Role* const caster = Managers::Role()->FindRole(buff.HostID); caster && caster->Tile != Tile)
                TurnDir(Direction8::GetDirectionByOffset(caster->Tile - Tile));
            SetAttackBackState();
        }
        if (Has(*row, role_has_collide) || Has(*row, role_has_shift)) {
            m_InRushState = true;
            SetCurStatus(STATE_RUSH);
            SetRushState();
        }
        RefreshBuffLook();
    }
    ShowBuffEffect(*row);
}

// ---- And go

void Role::EndBuffState(uint16_t buff)
{
    m_Pace = Busy;
    const BuffDB* const row = RowOf(buff);
    for (const uint16_t moves : {role_has_repelled, role_has_collide, role_has_shift})
        if (row && Has(*row, moves)) {
            m_DelayDestoryBuff.push_back({buff, moves, Now()});
            return;
        }
    if (buff == kMoveBuff)
        m_EnableRun = m_EnableWalk = true;
    else
        DoDestoryBuff(buff);
}

void Role::UpdataDelayDestoryBuff()
{
    for (size_t i = m_DelayDestoryBuff.size(); i-- > 0;) {
        const DelayDestoryBuffer ending = m_DelayDestoryBuff[i];
        if (Now() - ending.EndTime <= kMoveEnds)
            continue;
        m_DelayDestoryBuff.erase(m_DelayDestoryBuff.begin() + ptrdiff_t(i));
        DoDestoryBuff(ending.BuffID, ending.BuffType);
    }
}

void Role::DoDestoryBuff(uint16_t buff, uint16_t type)
{
    if (type) {
        m_EnableTurnDir = m_EnableRun = m_EnableWalk = m_EnableAttack = true;
        m_CurrentMoveType = move_run;
        if (type == role_has_repelled) {
            m_InAttackBackState = false;
        } else {
            m_InRushState = false;
            AfterImageManager::Instance().RemoveImage(*this);
        }
        if (type == role_has_shift)
            m_ShiftMoveSpeed = 0;
    }
    OnDestoryMessageBuffState(buff);
    const bool had = std::erase_if(m_RoleBuffInfo, [buff](const auto& state) { return state.BuffID == buff; });
    const BuffDB* const row = had ? RowOf(buff) : nullptr;
    if (!row)
        return;
    CheckBuffState(*row, false);
    RemoveBuffEffect(buff);
    if (row->Type == kOnEquipment)
        m_EquipMagic.Remove(row->AvatarType, row->MagicEffect);
    if (row->DisappearEffect)
        RoleEffects::Add(*this, row->DisappearEffect, false);
    if (row->ImmShield)
        OnShieldEnd();
    // What the others forbid holds.
    for (const RoleBuffState& other : m_RoleBuffInfo)
        if (const BuffDB* const remains = RowOf(other.BuffID))
            CheckBuffState(*remains, true);
    RefreshBuffLook();
    if (GivesShape(*row))
        RefreshBuffShape();
}

void Role::ClearBuff()
{
    for (const RoleBuffEffect& effect : std::exchange(m_BuffEffects, {}))
        RoleEffects::Remove(effect.Handle);
    for (const RoleBuffState& buff : std::exchange(m_RoleBuffInfo, {}))
        if (const BuffDB* const row = RowOf(buff.BuffID); row && row->Type == kOnEquipment)
            m_EquipMagic.Remove(row->AvatarType, row->MagicEffect);
}

// ---- What they change

void Role::CheckBuffState(const BuffDB& row, bool adding)
{
    ForAttributes(row, [&](uint16_t name, int64_t value) {
        if (value != -1)
            return;
        switch (name) {
        case role_can_walk:
            m_EnableWalk = !adding;
            break;
        case role_can_run:
            m_EnableRun = !adding;
            break;
        case role_can_turn:
            m_EnableTurnDir = !adding;
            break;
        case role_can_phy_atk:
            m_EnableAttack = !adding;
            break;
        case role_can_use_skill:
            m_EnableUseSkill = !adding;
            break;
        default:
            break;
        }
    });
}

// Ghosts, the hidden, stones and the coloured, as all buffs together want it; the last colour counts.
void Role::RefreshBuffLook()
{
    const RoleDataManager& settings = RoleDataManager::Instance();
    m_IsGhost = m_InInvisiableState = m_IsStone = false;
    m_AvatarRenderColor = engine::Color::White();
    for (const RoleBuffState& buff : m_RoleBuffInfo) {
        const BuffDB* const row = RowOf(buff.BuffID);
        if (!row)
            continue;
        m_IsGhost |= Has(*row, role_is_ghost);
        m_InInvisiableState |= Has(*row, role_is_stealth);
        if (row->ChangeColor == kStone) {
            m_IsStone = true;
            m_AvatarRenderColor = {0.45f, 0.45f, 0.5f, 1};
        } else if (row->ChangeColor) {
            m_AvatarRenderColor = row->ChangeColor < settings.ROLE_BUFF_COLOR.size()
                                      ? settings.ROLE_BUFF_COLOR[row->ChangeColor]
                                      : settings.ROLE_BUFF_COLOR_SETTING[row->ChangeColor];
        }
    }
}

// The last buff that gives a shape decides.
void Role::RefreshBuffShape()
{
    uint32_t model = 0;
    for (const RoleBuffState& buff : m_RoleBuffInfo)
        if (const BuffDB* const row = RowOf(buff.BuffID); row && GivesShape(*row))
            model = row->Avatar ? row->Avatar : uint16_t(buff.HostID);
    if (std::exchange(m_AvatarModuleID, model) != model)
        UpdateAvatarBuffProperty();
}

const AvatarDB* Role::GetAvatarData() const
{
    return m_AvatarModuleID ? AvatarDBMgr::Instance().Get(m_AvatarModuleID) : nullptr;
}

void Role::ShowBuffEffect(const BuffDB& row)
{
    if (!row.MagicEffect || (row.OtherHide && !IsPlayerSelf()))
        return;
    RemoveBuffEffect(row.Id);
    if (IsHiddenModel)
        return;
    if (row.Type == kOnEquipment)
        return SetEquipMagic(row.AvatarType, row.MagicEffect);
    if (const uint64_t effect = RoleEffects::Add(*this, row.MagicEffect, true)) {
        m_BuffEffects.push_back({row.Id, row.MagicEffect, effect, row.Type});
        if (!Managers::Role()->m_BuffMagicVisible && row.Type != kIsTitle)
            RoleEffects::SetActive(effect, false);
    }
    RefreshHeight();
}

void Role::RemoveBuffEffect(uint16_t buff)
{
    std::erase_if(m_BuffEffects, [buff](const RoleBuffEffect& effect) {
        if (effect.BuffID != buff)
            return false;
        RoleEffects::Remove(effect.Handle);
        return true;
    });
}

void Role::ShowTitleTypeBuff(bool show)
{
    for (const RoleBuffEffect& effect : m_BuffEffects)
        if (effect.Type == kIsTitle)
            RoleEffects::SetActive(effect.Handle, show);
}

void Role::ShowBuffMagic(bool show)
{
    for (const RoleBuffEffect& effect : m_BuffEffects)
        if (effect.Type != kIsTitle)
            RoleEffects::SetActive(effect.Handle, show);
}

// ---- Movements that they force

void Role::SetAttackBackState()
{
    if (IsAlive()) {
        m_EnableTurnDir = m_EnableRun = m_EnableWalk = m_EnableAttack = false;
        m_InAttackBackState = true;
    }
}

void Role::DoRoleBack(::Tile tile)
{
    SetCurStatus(STATE_BACK);
    const ::Tile from = Tile;
    StopMove(true);
    m_CurrentMoveType = move_rush;
    MoveTo(tile, move_rush);
    if (from != tile)
        SetDir(Direction8::GetDirectionByOffset(from - tile));
}

// ---- What others ask

const RoleBuffState* Role::FindBuff(uint16_t buff) const
{
    const auto found = std::ranges::find(m_RoleBuffInfo, buff, &RoleBuffState::BuffID);
    return found == m_RoleBuffInfo.end() ? nullptr : &*found;
}

bool Role::IsBuffGroupOnRole(uint8_t group) const
{
    return Any(m_RoleBuffInfo, [group](const BuffDB& row) { return row.Group == group; });
}

bool Role::IsMagicShieldOnRole() const
{
    return Any(m_RoleBuffInfo, [](const BuffDB& row) { return row.ImmShield != 0; });
}

bool Role::IsBuffWuDiOnRole() const
{
    return Any(m_RoleBuffInfo,
               [](const BuffDB& row) { return Has(row, role_is_phy_imm) && Has(row, role_is_mag_imm); });
}

bool Role::HasTaoSkill1() const
{
    const std::vector<int32_t>& more = Managers::Role()->m_TaoCustomDefenseMagicBuffID;
    return std::ranges::any_of(m_RoleBuffInfo, [&](const RoleBuffState& buff) {
        return (buff.BuffID >= 33 && buff.BuffID <= 35) || buff.BuffID == 102 ||
               std::ranges::find(more, int32_t(buff.BuffID)) != more.end();
    });
}

bool Role::HasTaoSkill2() const
{
    const std::vector<int32_t>& more = Managers::Role()->m_TaoCustomDefensePhysicBuffID;
    return std::ranges::any_of(m_RoleBuffInfo, [&](const RoleBuffState& buff) {
        return (buff.BuffID >= 36 && buff.BuffID <= 38) || buff.BuffID == 103 ||
               std::ranges::find(more, int32_t(buff.BuffID)) != more.end();
    });
}

uint32_t Role::GetBuffLeftTime(uint16_t buff) const
{
    const RoleBuffState* const state = FindBuff(buff);
    const BuffDB* const row = state ? RowOf(buff) : nullptr;
    if (!row || !row->TimeLimit)
        return 0;
    const uint32_t passed = (Now() - state->BuffStartTime) / 1000;
    return state->BuffLife > passed ? state->BuffLife - passed : 0;
}

void Role::SetBuffTips(uint16_t buff, std::string text)
{
    for (RoleBuffState& state : m_RoleBuffInfo)
        if (state.BuffID == buff) {
            state.BuffTipDesc = std::move(text);
            return;
        }
}
