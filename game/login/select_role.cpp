#include "game/login/select_role.h"

#include "game/base/debug.h"
#include "game/base/now.h"
#include "game/data/language_texts.h"
#include "game/framework/managers.h"
#include "game/gui/controls/message_box.h"
#include "game/gui/controls/wnd_button.h"
#include "game/gui/gui_form_manager.h"
#include "game/login/age_limit.h"
#include "game/login/auto_login_handle.h"
#include "game/login/create_role.h"
#include "game/login/leave_game.h"
#include "game/login/role_dialogs.h"
#include "game/login/select_role_scene.h"
#include "game/lua/game_gui_data_bridge.h"
#include "game/net/net_manager.h"
#include "game/net/net_module.h"
#include "game/protocol/game_codes.h"
#include "game/protocol/login_messages.h"
#include "game/protocol/session_messages.h"
#include "game/session/game_status.h"

#include <algorithm>

namespace {

uint32_t s_enterGameTime = 0; // as the player sees it: he may look away; 0 while nothing is asked for

template <class Roles>
auto Find(Roles& roles, uint64_t guid)
{
    return std::ranges::find(roles, guid, [](const SelectRole::Role& role) { return role.guid; });
}

} // namespace

SelectRole::SelectRole(const std::string& ID) : LoginWindow(ID)
{
    SetVisibleM(false); // until the scene behind it is there
    SelectRoleSceneManager::Instance().SetShowIdle(true);
    GameStatus::Instance().m_WaitEnterGame = false;
    GUIFormManager::Instance().CloseClass<AgeLimit>();
    OpenScript("SelectRole");
    if (LuaManager::Instance().GetLuaGlobal("SelectRole_AutoGetList", 1) != 0) {
        AutoLoginHandle::Instance().HandleLogin();
        CDebug::Log("select role 请求角色列表");
    }
    for (int place = 0; place < SELECTR_ROLE_COUNT; ++place) {
        const std::string number = std::to_string(place);
        OnChildClick("RoleCreateButton" + number, [this] { OnLButCreateRole(); });
        OnChildClick("RoleButton" + number, [this, place] { OnSelect(place); });
        OnChildClick("DeleteRole" + number, [this, place] { OnDeletRole(place); });
        ShowRole(place);
    }
    OnChildClick("Back", [this] { Back_OnLButtonUp(); });
    OnChildClick("EnterGame", [this] { OnLButEnterGame(); });
    OnChildClick("ResetRole", [this] { ResetRole_OnLButtonUp(); });
}

void SelectRole::ClearRole()
{
    m_isListed = true;
    m_SelectRoleList.clear();
    m_RecoverRoleList.clear();
    m_SelecltIndex = -1;
    for (int place = 0; place < SELECTR_ROLE_COUNT; ++place)
        ShowRole(place);
}

void SelectRole::AddSelectRole(const Role& role)
{
    GameStatus& status = GameStatus::Instance();
    m_SelectRoleList.push_back(role);
    const int place = int(m_SelectRoleList.size()) - 1;
    ShowRole(place);
    if (!status.m_CharName.empty() && status.m_CharName == role.name) { // the launcher has chosen it
        status.m_CharName.clear();
        OnSelect(place, true);
        return OnLButEnterGame();
    }
    const bool isThere = size_t(status.m_SelectRoleIdx) < m_SelectRoleList.size(); // the last one played
    OnSelect(isThere ? status.m_SelectRoleIdx : 0, true);
}

// The place's role, or the button that makes one.
void SelectRole::ShowRole(int place)
{
    const std::string number = std::to_string(place);
    const Role* const role = size_t(place) < m_SelectRoleList.size() ? &m_SelectRoleList[size_t(place)] : nullptr;
    for (const char* const control : {"RoleButton", "NameBack", "DeleteRole", "PlayerName", "PlayerLevel"})
        ShowChild(control + number, role);
    ShowChild("RoleCreateButton" + number, !role && m_isListed);
    auto* const card = Part<RDWndButton>("RoleButton" + number);
    if (const int64_t pictures = card ? card->GetUserData(0) : 0; role && pictures) {
        constexpr int kJobs = 4, kStates = 4; // men come first
        card->SetImageID(pictures + kStates * (role->job - 1 + (role->gender == protocol::gender_female ? kJobs : 0)));
    }
    if (auto* const enter = Part<RDWndButton>("EnterGame")) // it still says what is missing
        enter->SetIsShowDisableBtn(m_SelectRoleList.empty());
    SetChildText("PlayerName" + number, role ? role->name : "");
    SetChildText("PlayerLevel" + number, role ? std::to_string(role->level) : "");
}

void SelectRole::SetSelectRoleGUID(uint64_t guid)
{
    if (const auto role = Find(m_SelectRoleList, guid); role != m_SelectRoleList.end())
        OnSelect(int(role - m_SelectRoleList.begin()));
}

void SelectRole::OnSelect(int index, bool keepsScene)
{
    m_SelecltIndex = index >= 0 && size_t(index) < m_SelectRoleList.size() ? index : -1;
    for (int place = 0; place < SELECTR_ROLE_COUNT; ++place)
        if (auto* const card = Part<RDWndButton>("RoleButton" + std::to_string(place)))
            card->SetIsActivePageBtn(place == m_SelecltIndex);
    if (m_SelecltIndex == -1 || keepsScene || !IsLiveM()) // a finger may be lifted when the world is entered
        return;
    const Role& role = m_SelectRoleList[size_t(index)];
    SelectRoleSceneManager::Instance().SetRole(role.job, role.gender);
}

void SelectRole::OnLButEnterGame()
{
    if (m_SelecltIndex == -1) {
        if (m_SelectRoleList.empty() && m_isListed)
            MessageBox::Tell(LanguageText(105));
        return;
    }
    const Role role = m_SelectRoleList[size_t(m_SelecltIndex)]; // the scripts may change the list
    GameGUIDataBridge::Instance().OnGameLuaEvent(LUA_EVENT_ENTERGAME_ROLE, role.guid, role.name, int(role.status));
    if (role.status == 6 && GetChildM("CancelroleWnd"))
        return CDebug::Log("角色 {0} 上架中", role.name);
    EnterGame(role);
}

void SelectRole::EnterGame(const Role& role)
{
    GameStatus::Instance().m_SelectRoleIdx = m_SelecltIndex;
    if (role.status == 5)
        return MessageBox::Tell("当前角色跨服中");
    GameStatus::Instance().m_PlayerSelfName = role.name;
    EnterRequest::Send(role.guid);
}

void SelectRole::OnLButCreateRole()
{
    if (m_SelectRoleList.size() >= SELECTR_ROLE_COUNT)
        return;
    const int count = int(m_SelectRoleList.size());
    Client::Instance().FSM.Transition(GameState::CreateRole); // closes this window
    if (CreateRole* const create = GUIFormManager::Instance().GetClass<CreateRole>())
        create->m_RoleNum = count;
}

void SelectRole::OnDeletRole(int index)
{
    OnSelect(index);
    if (m_SelecltIndex == -1)
        return;
    const Role& role = m_SelectRoleList[size_t(index)];
    if (role.guid != 0 && !role.name.empty())
        new DeleteRoleWnd("DeleteRoleWnd", *this, role.guid, role.name);
}

void SelectRole::DeleteRole(uint64_t guid)
{
    const auto found = Find(m_SelectRoleList, guid);
    if (found == m_SelectRoleList.end())
        return;
    const int place = int(found - m_SelectRoleList.begin());
    if (Find(m_RecoverRoleList, guid) == m_RecoverRoleList.end())
        m_RecoverRoleList.emplace_back(*found).status = 2;
    if (auto* const list = Part<RecoverRoleList>("RecoverRoleList"))
        list->UpdateRoleList(m_RecoverRoleList);
    m_SelectRoleList.erase(found);
    for (int later = place + 1; later < SELECTR_ROLE_COUNT; ++later) { // the pictures follow their roles
        const RDWndBase* const from = GetChildM("RoleButton" + std::to_string(later));
        RDWndBase* const to = GetChildM("RoleButton" + std::to_string(later - 1));
        if (from && to)
            to->SetImageID(from->GetImageID());
    }
    for (int i = 0; i < SELECTR_ROLE_COUNT; ++i)
        ShowRole(i);
    OnSelect(size_t(place) < m_SelectRoleList.size() ? place : 0);
    TellScripts();
}

void SelectRole::TellScripts() const
{
    LuaTable rows = LuaTable::New();
    for (size_t i = 0; i < m_SelectRoleList.size(); ++i) {
        const Role& role = m_SelectRoleList[i];
        rows.Set(int(i) + 1, LuaTable::Of(role.name, role.level, int(role.job), int(role.gender),
                                          int(i) == m_SelecltIndex ? 1 : 0, role.status == 5));
    }
    LuaManager::Instance().Call(LuaScriptCallbackTag::SELECTROLELIST, rows);
}

void SelectRole::ResetRole_OnLButtonUp()
{
    auto* list = Part<RecoverRoleList>("RecoverRoleList");
    if (!list || !list->IsLiveM())
        list = new RecoverRoleList("RecoverRoleList", *this);
    list->UpdateRoleList(m_RecoverRoleList);
}

void SelectRole::OnReconverRole(uint64_t guid)
{
    const auto found = Find(m_RecoverRoleList, guid);
    if (found == m_RecoverRoleList.end())
        return;
    Role role = *found;
    m_RecoverRoleList.erase(found);
    if (m_SelectRoleList.size() < SELECTR_ROLE_COUNT) {
        role.status = 0;
        AddSelectRole(role);
        SetSelectRoleGUID(guid);
    }
    if (auto* const list = Part<RecoverRoleList>("RecoverRoleList"))
        list->UpdateRoleList(m_RecoverRoleList);
}

void SelectRole::Back_OnLButtonUp()
{
    LeaveGame::BackFromRoles();
}

void SelectRole::UpDatedataM()
{
    GameStatus& status = GameStatus::Instance();
    if (m_SelecltIndex != -1 && std::exchange(status.SelectRoleAuotReconnect, false))
        EnterGame(m_SelectRoleList[size_t(m_SelecltIndex)]);
    EnterRequest::Watch(10504, "F(SelectRole:UpDatedataM) game net disconnected for SelectRole timeout");
    EnableChild("EnterGame", !status.m_WaitEnterGame);
    LoginWindow::UpDatedataM();
}

void SelectRole::CloseM()
{
    LoginWindow::CloseM();
    SelectRoleSceneManager::Instance().Close();
}

void EnterRequest::Send(uint64_t role)
{
    if (std::exchange(GameStatus::Instance().m_WaitEnterGame, true))
        return;
    s_enterGameTime = std::max(SeenTime(), 1u);
    protocol::EnterGSReqEx request;
    request.roleguid = role;
    request.clienttype = protocol::CLIENT_TYPE_3D_MOBILE;
    Modules::Net()->Send(request);
}

void EnterRequest::Watch(int cloudReport, const char* cloudText)
{
    constexpr uint32_t kPatience = 10000; // milliseconds
    GameStatus& status = GameStatus::Instance();
    if (!status.m_WaitEnterGame)
        s_enterGameTime = 0;
    if (s_enterGameTime == 0 || SeenTime() - s_enterGameTime <= kPatience)
        return;
    s_enterGameTime = 0;
    status.m_WaitEnterGame = status.m_IsEnterMap = status.m_TryReConnectGate = false;
    Managers::Net()->Disconnect();
    Managers::Net()->CloudReport(cloudReport, cloudText);
    MessageBox::Tell(LanguageText(106), KICKOFF_FROMSERVER);
}
