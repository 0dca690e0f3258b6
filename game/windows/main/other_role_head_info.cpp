#include "game/windows/main/other_role_head_info.h"

#include "game/base/debug.h"
#include "game/base/not_built.h"
#include "game/data/creature_tables.h"
#include "game/data/language_texts.h"
#include "game/data/look_tables.h"
#include "game/data/skill_tables.h"
#include "game/framework/managers.h"
#include "game/gui/app_delegate.h"
#include "game/gui/hud.h"
#include "game/gui/rd_canvas.h"
#include "game/gui/ui_manager.h"
#include "game/lua/game_gui_data_bridge.h"
#include "game/lua/lua_manager.h"
#include "game/lua/script_words.h"
#include "game/net/net_module.h"
#include "game/player/player_self.h"
#include "game/player/tools.h"
#include "game/protocol/role_messages.h"
#include "game/roles/role_data_manager.h"
#include "game/roles/role_manager.h"
#include "game/stores/chat_data.h"
#include "game/stores/chat_sending.h"
#include "game/stores/family_data.h"
#include "game/stores/friend_data.h"
#include "game/stores/player_requests.h"
#include "game/stores/team_data.h"
#include "game/util/guid_utility.h"

#include "engine/core/device.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>

namespace {

constexpr int64_t kUnknown = 1899100900; // a face in the dark

// ---- What one can do with a player

struct Deed {
    int text;
    bool alsoWithDummies;
    void (*run)(const Role& player);
};

constexpr int kText = MultiLanguageManager::U8TEXT;

const Deed kDeeds[] = {
    {kText + 280, true,
     [](const Role& player) {
         CDebug::Log("发送查看任务装备");
         protocol::PlayerQueryEx request;
         request.player_guid = player.GetID();
         Modules::Net()->Send(request);
     }},
    {kText + 297, false, [](const Role& player) { ChatSending::StartPrivateChat(player.m_RoleProperty.roleName); }},
    {kText + 296, false, [](const Role& player) { PlayerRequests::Trade(player.GetID()); }},
    {kText + 279, false,
     [](const Role& player) { TeamDataMgr::Instance().TeamCatchReq(player.m_RoleProperty.roleName); }},
    {kText + 295, true,
     [](const Role& player) {
         if (Player* self = PlayerSelf::Get())
             self->SetFollowPlayerID(player.GetID(), false);
     }},
    {kText + 294, false, [](const Role& player) { FriendDataMgr::ReqForAddFriend(player.m_RoleProperty.roleName); }},
    {kText + 278, false,
     [](const Role& player) { FamilyDataMgr::Instance().FamilyInviteReqSend(player.m_RoleProperty.roleName); }},
    {kText + 293, false, [](const Role& player) { FriendDataMgr::ReqForAddBlackList(player.m_RoleProperty.roleName); }},
    {kText + 277, true,
     [](const Role& player) {
         engine::Device::SetClipboard(player.m_RoleProperty.roleName);
         ChatDataMgr::Instance().AddSystemInfo(LanguageText(kText + 40));
     }},
};

} // namespace

OtherHeaderMenu::OtherHeaderMenu(const std::string& ID, RDWndBase* parent) : PopupMenu(ID, parent)
{
    int item = 0;
    for (const Deed& deed : kDeeds)
        AddItem(item++, LanguageText(deed.text), 0, -1, kItemPicture);
    SetOnPopupMenuClick([this](EventDataD& data) { OnMenuItemClick(int(data.lParam)); });
}

OtherHeaderMenu& OtherHeaderMenu::Shared()
{
    static RefTo<OtherHeaderMenu> menu;
    if (!menu.Get())
        menu = new OtherHeaderMenu("OtherHeaderMenu", UIManager::The().GetDeskTopM());
    return *menu.Get();
}

void OtherHeaderMenu::ShowFor(const Role& role)
{
    m_HeaderGUID = role.GetID();
    const bool isDummy = GUIDUtility::IS_DUMMY_GUID(m_HeaderGUID);
    int item = 0;
    for (const Deed& deed : kDeeds)
        SetItemVisiable(item++, !isDummy || deed.alsoWithDummies);
    ShowPopupMenu(true);
}

void OtherHeaderMenu::OnMenuItemClick(int item) const
{
    const Role* player = Managers::Role()->FindRole(m_HeaderGUID);
    if (player && player->IsPlayer() && item >= 0 && item < int(std::size(kDeeds)))
        kDeeds[item].run(*player);
}

// ---- HealthBars

int HealthBars::IndexOf(int64_t health) const
{
    const int count = Count();
    return health > (count - 1) * single ? count - 1 : int(std::max<int64_t>((health + single - 1) / single, 1)) - 1;
}

float HealthBars::FillOf(int64_t health) const
{
    const int64_t below = IndexOf(health) * single;
    const bool isHighest = IndexOf(health) == Count() - 1;
    return ShareOf(health - below, isHighest ? most - below : single);
}

// ---- OtherRoleHeadInfo

OtherRoleHeadInfo::OtherRoleHeadInfo(const std::string& ID, RDWndBase* parent)
    : HudWindow(ID, parent), m_bShowBuff(ScriptGlobal("ShowOtherInfoBuff", true)),
      m_OtherRoleHeadInfoClickUseSize(ScriptGlobal("OtherRoleHeadInfoClickUseSize", false)),
      m_firstDigit(ScriptGlobal<int64_t>("MultiHPZeroImageID", 1857010023))
{
    Build("OtherRoleHeadInfo");
    MakeLabel("Level");
    MakeLabel("RoleName");
    for (const char* name : {"HeaderImage", "RoleHP", "GUI_2", "RoleInnerForce"})
        if (RDWndBase* control = Part(name))
            control->SetCanRevMsg(false);
    if (auto* portrait = Part<RDWndImage>("HeaderImage")) {
        portrait->SetCheckTexturePoint(0);
        portrait->SetFitSize(true);
    }
    BuffRow::HidePlaces(*this);
    SetOnRButtonUp([this](EventDataD&) { OnHeaderRBtn(); });
    SetOnLButtonClick([this](EventDataD&) { OnHeaderRBtn(); });
    CalSize();
    RectifyPos();
}

void OtherRoleHeadInfo::RectifyPos()
{
    SetPosM((int(AppDelegate::GetVisibleSize().x) - GetSizeM().cx) / 2, 0);
}

void OtherRoleHeadInfo::SetRoleGUID(uint64_t id)
{
    if (id == m_RoleGUID)
        return;
    m_RealTimeHP = m_RealTimeInnerForce = -1;
    m_RoleGUID = id;
    TellScripts(id);
}

void OtherRoleHeadInfo::TellScripts(uint64_t id)
{
    GameGUIDataBridge& scripts = GameGUIDataBridge::Instance();
    const std::string text = std::to_string(id);
    if (GUIDUtility::IS_PLAYER_GUID(id))
        scripts.OnGameLuaEvent(LUA_EVENT_CHOOSEPLAYER, int(E_OBJ_PLAYER), text, 0);
    else if (GUIDUtility::IS_DUMMY_GUID(id))
        scripts.OnGameLuaEvent(LUA_EVENT_CHOOSEPLAYER, int(E_OBJ_DUMMY), text, 0);
    else if (const auto* monster = dynamic_cast<const Monster*>(Managers::Role()->FindRole(id)))
        if (const MonsterDB* row = GUIDUtility::IS_MONSTER_GUID(id) ? monster->GetMonsterDB() : nullptr)
            scripts.OnGameLuaEvent(LUA_EVENT_CHOOSEPLAYER, int(E_OBJ_MONSTER), text, int(row->Type), row->KeyName);
}

bool OtherRoleHeadInfo::PtInWindowM(int x, int y)
{
    const RDRect kPortrait(8, 3, 56, 48);
    return m_OtherRoleHeadInfoClickUseSize ? RDWndBase::PtInWindowM(x, y) : kPortrait.PtInRect(x, y);
}

void OtherRoleHeadInfo::CloseM()
{
    OtherHeaderMenu::Shared().SetVisibleM(false);
    RDWndBase::CloseM();
}

void OtherRoleHeadInfo::OnHeaderRBtn()
{
    const Role* role = Managers::Role()->FindRole(m_RoleGUID);
    if (!role || !GUIDUtility::IS_CLIENT_PLAYER_GUID(m_RoleGUID))
        return;
    const AvatarDB* look = TurnedInto(*role);
    if (!look || look->RightClikMenuShow)
        OtherHeaderMenu::Shared().ShowFor(*role);
}

void OtherRoleHeadInfo::UpDatedataM()
{
    const Role* role = m_RoleGUID ? Managers::Role()->FindRole(m_RoleGUID) : nullptr;
    if (!role || !role->IsAliveOrAllowSelectCorpse()) {
        if (GetVisibleM())
            GameGUIDataBridge::Instance().OnGameLuaEvent(LUA_EVENT_HIDECHOOSEPLAYER);
        SetVisibleM(false);
        SetRoleGUID(0);
        return RDWndBase::UpDatedataM();
    }
    const Head head = HeadOf(*role);
    SetChildText("RoleName", head.name);
    SetChildText("Level", std::to_string(head.level));
    if (auto* portrait = Part<RDWndImage>("HeaderImage"); portrait && head.portrait) {
        portrait->SetImageID(head.portrait);
        PlacePortrait(role->IsMonster());
    }
    m_buffs.Show(*this, m_bShowBuff && !TurnedInto(*role) ? role : nullptr);
    ShowHealth(*role, head.singleBar);
    RDWndBase::UpDatedataM();
}

OtherRoleHeadInfo::Head OtherRoleHeadInfo::HeadOf(const Role& role) const
{
    const AvatarDB* look = TurnedInto(role);
    if (role.RoleType() == eRoleType::Monster)
        return HeadOfMonster(static_cast<const Monster&>(role), look);
    return role.IsPlayer() ? HeadOfPlayer(static_cast<const Player&>(role), look) : Head();
}

OtherRoleHeadInfo::Head OtherRoleHeadInfo::HeadOfMonster(const Monster& monster, const AvatarDB* look)
{
    const MonsterDB* row = monster.GetMonsterDB();
    if (!row)
        return {};
    Head head;
    head.singleBar = row->MultiHPSingleValue;
    head.level = monster.GetMonsterLevel();
    head.name = monster.m_CustomMonsterName.empty() ? row->Name : monster.m_CustomMonsterName;
    if (look)
        head.name = !look->NameShow ? std::string() : look->ModifyName ? look->Name : head.name;
    head.name = WithBreaksAs(head.name, "");
    head.portrait = look && look->ModifyHead ? look->Head : row->Head;
    if (!UIManager::IsTextureExist(head.portrait))
        head.portrait = kUnknown;
    return head;
}

OtherRoleHeadInfo::Head OtherRoleHeadInfo::HeadOfPlayer(const Player& player, const AvatarDB* look) const
{
    Head head;
    head.name = player.m_RoleProperty.roleName;
    if (look)
        head.name = !look->NameShow ? std::string() : look->ModifyName ? look->Name : head.name;
    head.level = look && look->ChangeLevel ? look->ChangeLevel : player.m_RoleProperty.Property[protocol::role_level];
    const int job = player.Job(), gender = player.Gender();
    if (look && look->ModifyHead)
        head.portrait = look->Head;
    else if (LuaManager::FunctionExist("GetClientTeamHeaderImageID"))
        head.portrait = Tools::GetTeamHeaderImageID(int32_t(player.m_RoleProperty.Header), gender);
    else
        head.portrait = PortraitOf(job, gender);
    return head;
}

// Layouts may keep portraits of their own in the health bar's user data.
int64_t OtherRoleHeadInfo::PortraitOf(int job, int gender) const
{
    constexpr int64_t kFirstOfMen = 1800500231, kFirstOfWomen = 1800500234; // by job
    if (job < 1 || job > 4 || (gender != 1 && gender != 2))
        return 0;
    const RDWndBase* bar = Part("RoleHP");
    const int64_t own = bar ? bar->GetUserData(2 * (job - 1) + gender - 1) : 0;
    if (own || job == 4) // archers have none but the layout's
        return own ? own : kUnknown;
    return (gender == 1 ? kFirstOfMen : kFirstOfWomen) + job - 1;
}

// Its own user data says where: the first four values for monsters, the next four for others.
void OtherRoleHeadInfo::PlacePortrait(bool isMonster) const
{
    RDWndBase& portrait = *Part("HeaderImage");
    const int first = isMonster ? 0 : 4;
    const auto value = [&](int i) { return int(portrait.GetUserData(first + i)); };
    if (value(2) <= 0 || value(3) <= 0)
        return; // the layout's place is good for both
    portrait.SetPosM(value(0), value(1));
    portrait.SetSizeM(value(2), value(3));
}

void OtherRoleHeadInfo::ShowHealth(const Role& role, int64_t singleBar)
{
    using namespace protocol;
    const auto& values = role.m_RoleProperty.Property;
    const int64_t health = values[role_hp], most = values[role_max_hp];
    const bool hasBars = singleBar > 0;
    ShowChild("RoleHP", !hasBars);
    for (const char* name : {"MultiBackHP", "MultiDecreaseHP"})
        ShowChild(name, hasBars);
    if (hasBars) {
        ShowBars({singleBar, most}, health);
    } else {
        FillBar("RoleHP", ShareOf(int64_t(GlideTo(m_RealTimeHP, health, 0.08f)), most));
        ShowChild("MultiFrontHP", false);
        ShowBarCount(0);
    }
    WritePair("HPEdit", health, most);
    const int64_t force = values[role_inner_force], mostForce = values[role_max_inner_force];
    FillBar("RoleInnerForce", ShareOf(int64_t(GlideTo(m_RealTimeInnerForce, force, 0.008f)), mostForce));
    WritePair("InnerForceEdit", force, mostForce);
}

void OtherRoleHeadInfo::ShowBars(HealthBars bars, int64_t health)
{
    const int index = bars.IndexOf(health);
    // Of a bar, and of what is being lost.
    if (const auto& colours = RoleDataManager::Instance().m_MultiHPColors; !colours.empty()) {
        const auto paint = [&](const char* name, uint32_t colour) {
            if (auto* picture = Part<RDWndImage>(name))
                picture->SetImageColor(colour);
        };
        const auto& [bar, lost] = colours[size_t(index) % colours.size()];
        paint("MultiFrontHP", bar);
        paint("MultiDecreaseHP", lost);
        paint("MultiBackHP", index == 0 ? 0xff000000 : colours[size_t(index - 1) % colours.size()].first);
    }
    ShowChild("MultiFrontHP", true);
    FillBar("MultiFrontHP", bars.FillOf(health));
    FillBar("MultiDecreaseHP", bars.FillOf(health));
    ShowBarCount(index + 1);
}

// 0 shows no number.
void OtherRoleHeadInfo::ShowBarCount(int count)
{
    const std::string digits = count > 0 ? std::to_string(std::min(count, 9999)) : std::string();
    size_t next = 0;
    for (int i = 1; i <= MAX_BLOOD_NUM; ++i) {
        auto* picture = Part<RDWndImage>(fmt::format("BloodNum{}", i));
        if (!picture)
            continue;
        const bool isUsed = next < digits.size();
        if (isUsed)
            picture->SetImageID(m_firstDigit + digits[next++] - '0');
        picture->SetVisibleM(isUsed);
    }
}
