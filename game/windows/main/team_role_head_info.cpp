#include "game/windows/main/team_role_head_info.h"

#include "game/base/timer_manager.h"
#include "game/data/language_texts.h"
#include "game/data/look_tables.h"
#include "game/data/quest_tables.h"
#include "game/data/skill_tables.h"
#include "game/framework/managers.h"
#include "game/gui/gui_tip.h"
#include "game/gui/ui_manager.h"
#include "game/lua/game_base_bridge.h"
#include "game/player/tools.h"
#include "game/roles/role_manager.h"
#include "game/stores/prompts.h"
#include "game/stores/team_data.h"
#include "game/windows/main/other_role_head_info.h"

#include <fmt/format.h>

#include <algorithm>

using namespace protocol;

namespace {

constexpr const char* kPortrait = "HeaderImage";

bool AreSame(const std::vector<RoleBuffState>& one, const std::vector<RoleBuffState>& other)
{
    return std::ranges::equal(one, other, [](const RoleBuffState& a, const RoleBuffState& b) {
        return a.BuffID == b.BuffID && a.Stack == b.Stack && a.BuffStartTime == b.BuffStartTime &&
               a.BuffLife == b.BuffLife;
    });
}

} // namespace

TeamRoleHeadInfo::TeamRoleHeadInfo(const std::string& ID, RDWndBase* parent) : HudWindow(ID, parent)
{
    if (!Build("TeamRoleHeadInfo"))
        LoadLayOut("TeamRoleHeadInfo");
    CalSize();
    for (const char* const name : {"GUI_2", "Level", "RoleName", "RoleHP", "Buff0", "Buff1", "Buff2", "Buff3", "Buff4"})
        if (RDWndBase* const control = Part(name))
            control->SetCanRevMsg(false);
    if (RDWndBase* const level = Part("Level"))
        level->AddFlagsM(flg_dlgEdit_textInCenter);
    SetOnLButtonClick([this](EventDataD&) { OfferDeeds(); });
    // Presses go through it, and still its tip opens.
    if (auto* const before = Part<RDWndImage>(kPortrait)) {
        const RDPoint at = before->GetPosM();
        const RDSize size = before->GetSizeM();
        auto* const portrait =
            new BuffInfoImage(kPortrait, this, before->GetImageID(), RDColor(0xffffffff), at.x, at.y, size.cx, size.cy);
        ChangeChildWnd(*portrait, *before);
        portrait->SetCheckTexturePoint(0);
        portrait->SetFitSize(true);
        portrait->SetSizeM(size.cx, size.cy); // it has taken the picture's
        portrait->SetTipFunction("tipLayoutFunctionTeamHead");
        portrait->SetOnInitTip([this](EventDataD& data) {
            if (auto* const tip = dynamic_cast<GUITip*>(UIManager::The().GetWndHandle(int(data.lParam))))
                tip->AddParam("ROLEGUID", m_RoleGUID);
        });
    }
}

// Nothing of the last one stays.
void TeamRoleHeadInfo::SetRoleGUID(uint64_t guid)
{
    if (std::exchange(m_RoleGUID, guid) == guid)
        return;
    m_face = {};
    m_cachedHealth = {-1, -1};
    m_states.clear();
    HideBuffs(0);
    if (const TeamMemberInfo* const info = TeamDataMgr::Instance().GetMemberInfo(guid)) {
        ShowCached(info->member_cache);
        Look();
    }
}

void TeamRoleHeadInfo::UpDatedataM()
{
    constexpr uint32_t kOften = 100; // milliseconds: more than that nobody sees in such a small bar
    const uint32_t now = TimerManager::Instance().g_curTime;
    if (m_RoleGUID != 0 && now - m_lookedAt >= kOften) {
        m_lookedAt = now;
        Look();
    }
    RDWndBase::UpDatedataM();
}

void TeamRoleHeadInfo::Look()
{
    const TeamMemberInfo* const info = TeamDataMgr::Instance().GetMemberInfo(m_RoleGUID);
    const Role* const role = Managers::Role()->FindRole(m_RoleGUID);
    if (role) {
        const auto& values = role->m_RoleProperty.Property;
        const AvatarDB* const look = TurnedInto(*role);
        TeamDataMgr::Instance().UpdateMemberLevel(m_RoleGUID, uint32_t(values[role_level]));
        ShowName(values[role_level],
                 look && look->NameShow && look->ModifyName ? look->Name : role->m_RoleProperty.roleName);
        ShowPortrait({role->m_RoleProperty.Header, values[role_gender], values[role_job]}, look);
        if (values[role_max_hp] != 0)
            ShowHealth(values[role_hp], values[role_max_hp]);
        ShowBuffs(*role);
    } else if (info) {
        const TEAM_MEMBER& member = info->member;
        ShowName(member.level, member.name);
        ShowPortrait({member.head, member.gender, member.job}, nullptr);
        ShowCached(info->member_cache);
    }
}

void TeamRoleHeadInfo::OfferDeeds() const
{
    if (const Role* const role = Managers::Role()->FindRole(m_RoleGUID))
        return OtherHeaderMenu::Shared().ShowFor(*role);
    if (const TeamMemberInfo* const info = TeamDataMgr::Instance().GetMemberInfo(m_RoleGUID))
        Prompts::Show(PromptKind::SystemMessage, info->member.name + "不在附近，走近了再点。");
}

void TeamRoleHeadInfo::ShowName(int64_t level, const std::string& name)
{
    if (std::exchange(m_level, level) != level)
        SetChildText("Level", std::to_string(level));
    if (m_name != name)
        SetChildText("RoleName", m_name = name);
}

// Chosen once for each face, by the scripts if they like; their -1 leaves what there is.
void TeamRoleHeadInfo::ShowPortrait(const Face& face, const AvatarDB* look)
{
    if (m_face != face) {
        m_face = face;
        m_picture = GameBaseBridge::Hook("GetPlayerHeader", int64_t(0), std::to_string(m_RoleGUID), face.header,
                                         face.gender, face.job);
        m_isUsualPicture = m_picture == 0;
        if (m_isUsualPicture)
            m_picture = Tools::GetTeamHeaderImageID(int32_t(face.header), int(face.gender));
    }
    const int64_t picture = look && look->ModifyHead && m_isUsualPicture ? int64_t(look->Head) : m_picture;
    if (picture == -1 || picture == m_shownPicture)
        return;
    m_shownPicture = picture;
    if (auto* const portrait = Part<RDWndImage>(kPortrait))
        portrait->SetImageID(picture);
}

void TeamRoleHeadInfo::ShowHealth(int64_t health, int64_t most)
{
    auto* const bar = Part<RDWndImage>("RoleHP");
    if (!bar || (health == m_LastUpdateRoleHp && most == m_LastUpdateRoleMaxHp))
        return;
    m_LastUpdateRoleHp = health;
    m_LastUpdateRoleMaxHp = most;
    bar->SetHint(fmt::format("{}{}/{}", LanguageText(MultiLanguageManager::SPRINTF_TEXT + 71), health, most));
    bar->SetDrawRect(0, ShareOf(health, most, 1), 0, 1);
}

// What was seen of him stays until the team hears something new.
void TeamRoleHeadInfo::ShowCached(const TeamMemberCache& cache)
{
    const std::pair now(cache.Hp, cache.MaxHp);
    if (std::exchange(m_cachedHealth, now) != now)
        ShowHealth(cache.Hp, cache.MaxHp);
}

// Their times are in seconds.
void TeamRoleHeadInfo::ShowBuffs(const Role& role)
{
    const uint32_t now = TimerManager::Instance().g_curTime;
    if (AreSame(role.m_RoleBuffInfo, m_states) && (m_states.empty() || now - m_statesAt < 1000))
        return;
    m_states = role.m_RoleBuffInfo;
    m_statesAt = now;
    size_t shown = 0;
    ForEachShownBuff(role, [&](const RoleBuffState& state, const BuffDB&) {
        const RDWndBase* const place = shown < MAX_BUFF_NUM ? Part(fmt::format("Buff{}", shown)) : nullptr;
        if (!place)
            return;
        RefTo<BuffInfo>& slot = m_BuffInfoList[shown];
        if (!slot.Get()) {
            slot = new BuffInfo(fmt::format("BuffInfo{}", shown), this);
            slot.Get()->SetPosM(place->GetPosM().x, place->GetPosM().y);
            slot.Get()->SetIconSize(Part("Buff0")->GetSizeM());
            slot.Get()->SetEnableClear(false);
        }
        slot.Get()->SetVisibleM(true);
        slot.Get()->UpdataByBuffState(state);
        ++shown;
    });
    HideBuffs(shown);
}

void TeamRoleHeadInfo::HideBuffs(size_t first)
{
    for (; first < MAX_BUFF_NUM; ++first)
        if (BuffInfo* const slot = m_BuffInfoList[first].Get())
            slot->SetVisibleM(false);
}
