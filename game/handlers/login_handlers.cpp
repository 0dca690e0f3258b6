#include "game/handlers/login_handlers.h"

#include "common/encoding.h"
#include "common/json.h"
#include "game/base/debug.h"
#include "game/base/owner.h"
#include "game/data/language_texts.h"
#include "game/data/name_lists.h"
#include "game/framework/managers.h"
#include "game/gui/controls/message_box.h"
#include "game/gui/controls/progress_bar.h"
#include "game/gui/gui_form_manager.h"
#include "game/login/account_window.h"
#include "game/login/auto_login_handle.h"
#include "game/login/channel.h"
#include "game/login/create_role.h"
#include "game/login/id_card_verify.h"
#include "game/login/leave_game.h"
#include "game/login/login_gui.h"
#include "game/login/platform_server.h"
#include "game/login/queue_rank.h"
#include "game/login/select_role.h"
#include "game/lua/lua_manager.h"
#include "game/net/net_manager.h"
#include "game/net/net_module.h"
#include "game/platform/game_report.h"
#include "game/platform/sdk_delegate.h"
#include "game/player/player_self.h"
#include "game/protocol/error_codes.h"
#include "game/protocol/handlers.h"
#include "game/protocol/login_messages.h"
#include "game/protocol/protocol_tools.h"
#include "game/protocol/session_messages.h"
#include "game/protocol/trade_messages.h"
#include "game/protocol/treasure_house_messages.h"
#include "game/protocol/tunnel.h"
#include "game/roles/role_manager.h"
#include "game/session/account_setting.h"
#include "game/session/cloud_config.h"
#include "game/session/cloud_mode.h"
#include "game/session/game_data_manager.h"
#include "game/session/game_status.h"
#include "game/stores/forge_forms.h"
#include "game/stores/game_item_data.h"
#include "game/stores/prompts.h"

#include "ClientDB.pb.h"

#include <algorithm>

namespace {

using namespace protocol;

GlobalFSM& States()
{
    return Client::Instance().FSM;
}

template <class Window>
Window* Open()
{
    return GUIFormManager::Instance().GetClass<Window>();
}

// To the controller of a cloud device, who reads the texts; elsewhere it is nothing.
void Report(int state, std::string_view what)
{
    Managers::Net()->CloudReport(state, fmt::format("F(ClientDBImpl:{}", what));
}

void Report(int state, std::string_view what, i32 errcode, const std::string& errmsg)
{
    Report(state,
           fmt::format("{}, errcode:{}, errmsg:{}, errdesc:{}", what, errcode, errmsg, CErrInfo::GetErrDesc(errcode)));
}

std::string TextOf(i32 errcode, const std::string& errmsg)
{
    return errmsg.empty() ? std::string(CErrInfo::GetErrDesc(errcode)) : errmsg;
}

// ---- The way in

void OnRecv_RandKeyNtf(RandKeyNtf& ntf)
{
    GameDataManager::Instance().RandKey = std::move(ntf.code);
    AutoLoginHandle& login = AutoLoginHandle::Instance();
    if (login.m_DOJumpServer) {
        login.HandleConnectServer();
    } else if (login.m_DoAutoReLogin != ReLogin::No) {
        if (login.m_DoAutoReLogin == ReLogin::FromLogin)
            login.m_DoAutoReLogin = ReLogin::No;
        login.HandleConnectServer();
    } else if (!GameStatus::Instance().m_IsEnterGame && !login.m_RegisterAndLogin &&
               States().CurrentStateID() != GlobalAction::Login) {
        AccountWindow::CloseAll();
        States().Transition(GameState::Login);
    }
    if (std::exchange(login.m_RegisterAndLogin, false)) {
        AccountWindow::CloseAll();
        login.Login();
    }
}

void SaveAccount()
{
    if (AccountSettingDataPool::Instance().GetAccountSetting().m_LastLoginAccoutType == LOGIN_ACCOUT)
        AutoLoginHandle::Instance().SaveAccount();
}

void SetUser(u32 user)
{
    GameStatus::Instance().m_UserID = user;
}

void ConnectAnew()
{
    GameStatus::Instance().m_TryReConnectGate = false;
    Managers::Net()->Disconnect();
    Managers::Net()->NetInit();
    Managers::Net()->ConnectToServer();
}

void LogInSucceeded(const LoginAck& ack)
{
    CDebug::Log("登录成功 OBJID = {0}", ack.dbobjid);
    GameStatus& status = GameStatus::Instance();
    AutoLoginHandle& login = AutoLoginHandle::Instance();
    if (std::exchange(status.m_LoginAdditionInfoStatus, 0) == 4)
        MessageBox::Tell(LanguageText(555));
    SaveAccount();
    SetUser(ack.dbobjid);
    status.m_UnionID = login.GetUnionID();
    if (login.m_DOJumpServer) {
        login.HandleLogin();
    } else if (login.m_DoAutoReLogin == ReLogin::FromLogin) {
        login.m_DoAutoReLogin = ReLogin::No;
        if (LoginGUI* const window = Open<LoginGUI>())
            window->LoginSucess();
        status.m_ShowSelectRole = true;
        States().Transition(GameState::SelectRole);
    } else if (login.m_DoAutoReLogin == ReLogin::InGame) {
        GUIFormManager::Instance().CloseAllSenceGUI();
        login.HandleLogin();
    }
    GameReport::Instance().SetUserId(ack.dbobjid);
    GameReport::Instance().ReportLogin();
    if (status.m_OemPlatform.empty())
        SDKDelegate::Instance().ReportLoginData(std::to_string(ack.dbobjid));
    status.m_CurLoginUserID = ack.dbobjid; // else the notice of the real name leads on
    PlatformServer::Instance().OnLogin();
}

void OnAlreadyOnline()
{
    Managers::Net()->NetInit();
    Managers::Net()->Disconnect();
    AutoLoginHandle& login = AutoLoginHandle::Instance();
    if (login.m_DoAutoReLogin == ReLogin::InGame)
        return login.DoReLogin();
    if (LoginGUI* const window = Open<LoginGUI>())
        return window->SetLoginError(ERR_ALREADYONLINE);
    LeaveGame::DoQuiteToLogin();
    States().Transition(GameState::SelectServer);
    GameStatus::Instance().m_TryReConnectGate = false;
    login.HandleError();
}

void LogInFailed(const LoginAck& ack, bool isManual)
{
    if (!isManual && ack.errcode != ERR_LOGIN_WRONG_USER && OpenOwnLogin()) {
        if (ack.errcode != ERR_LOGIN_WRONG_PASSWORD) // else the token has run out
            MessageBox::Tell(TextOf(ack.errcode, ack.errmsg));
        return;
    }
    if ((ack.errcode == ERR_LOGIN_WRONG_PASSWORD && isManual) || ack.errcode == ERR_LOGIN_WRONG_USER) {
        MessageBox::Tell(ack.errcode == ERR_LOGIN_WRONG_PASSWORD ? LanguageText(360) : TextOf(ack.errcode, ack.errmsg));
        ConnectAnew(); // the key has served
        if (LoginGUI* const window = Open<LoginGUI>())
            window->showLogin();
    } else {
        const std::string text = ack.errcode == ERR_LOGIN_WRONG_PASSWORD ? "账号验证失败，请退出后重新登录"
                                                                         : TextOf(ack.errcode, ack.errmsg);
        CDebug::Log("OnRecv_LoginAck errmsg = {0}", text);
        GameStatus::Instance().m_TryReConnectGate = false;
        Managers::Net()->Disconnect();
        if (!isManual)
            GUIFormManager::Instance().CloseAllSenceGUI();
        States().Transition(GameState::SelectServer);
        MessageBox::Tell(text);
    }
    AutoLoginHandle::Instance().HandleError();
}

void LogInOnCloud(const LoginAck& ack)
{
    static bool s_tryOnce = true;
    AutoLoginHandle& login = AutoLoginHandle::Instance();
    Managers::Net()->CloudLog(fmt::format("ClientDBImpl:handleCloudLogin user_id:{} errcode:{} errmsg:{}", ack.dbobjid,
                                          ack.errcode, ack.errmsg));
    if (ack.errcode != ERR_OK)
        return Report(10106, fmt::format("handleCloudLogin) game login failed. user_id:{} errcode:{} errmsg:{}",
                                         ack.dbobjid, ack.errcode, ack.errmsg));
    GameStatus::Instance().m_CurLoginUserID = ack.dbobjid;
    GameReport::Instance().SetUserId(ack.dbobjid);
    switch (login.m_cloudLoginStatus) {
    case eInvalid:
        CDebug::Log(s_tryOnce ? "云客户端Invalid" : "再次尝试云客户端还是Invalid");
        if (std::exchange(s_tryOnce, false))
            login.CloudLogin();
        break;
    case eOffline:
    case eSelect:
        login.HandleLogin();
        break;
    case eOnline: // the role is still in the world
        Modules::Net()->Send(ReloginRefreshReq());
        break;
    default:
        break;
    }
}

void OnRecv_LoginAck(LoginAck& ack)
{
    CDebug::Log("OnRecv_LoginAck = {0}", ack.errcode);
    Leave(Owner::Account); // whoever it was before, or the same one anew
    IdCardVerify::Instance().m_AccountId = std::to_string(ack.dbobjid);
    GameStatus::Instance().m_UnHandleLoginReqCount = 0;
    if (CloudMode::CloudClient)
        return LogInOnCloud(ack);
    const LoginGUI* const window = Open<LoginGUI>();
    const bool isManual = !window || !window->AutoLogin();
    GUIFormManager::Instance().CloseClass<QueueRank>();
    if (ack.errcode == ERR_ALREADYONLINE)
        OnAlreadyOnline();
    else if (ack.errcode == ERR_OK)
        LogInSucceeded(ack);
    else
        LogInFailed(ack, isManual);
}

void OnRecv_QueueRankNtf(QueueRankNtf& ntf)
{
    CDebug::Log("[OnRecv_QueueRankNtf] rank: {0}, user_id: {1}", ntf.rank, ntf.user_id);
    if (ReLogin::m_DoAutoReLogin == ReLogin::InGame)
        GUIFormManager::Instance().CloseAllSenceGUI();
    if (States().CurrentStateID() != GlobalAction::QueueRank) {
        SaveAccount();
        SetUser(ntf.user_id);
        States().Transition(GameState::QueueRank);
    }
    if (QueueRank* const window = Open<QueueRank>())
        window->SetRank(ntf.rank);
}

void OnRecv_RealnameInfoNtf(RealnameInfoNtf& ntf)
{
    CDebug::Log("OnRecv_RealnameInfoNtf Status = {0}", ntf.realname_status);
    IdCardVerify& identity = IdCardVerify::Instance();
    identity.m_Index = ntf.realname_token;
    identity.m_RealnameStatus = int(ntf.realname_status);
    identity.CheckIdentity();
}

void OnRecv_LoginAdditionInfoNtf(LoginAdditionInfoNtf& ntf)
{
    if (!ntf.json.empty())
        Managers::Net()->CloudLog(fmt::format("ClientDBImpl:OnRecv_LoginAdditionInfoNtf data:{} ", ntf.json));
    const nlohmann::json info = nlohmann::json::parse(ntf.json, nullptr, false);
    if (!info.is_object())
        return;
    const auto take = [&](const char* key, auto& to) {
        if (const auto value = info.find(key); value != info.end() && value->is_number_integer())
            to = value->get<int>();
    };
    take("accountstatus", GameStatus::Instance().m_LoginAdditionInfoStatus);
    take("clientstatus", AutoLoginHandle::Instance().m_cloudLoginStatus);
    take("old_client_is_cloud", AutoLoginHandle::Instance().m_oldClientIsCloud);
}

// ---- The roles

// After a jump or when the line was cut: goes on as the same role. Whoever isn't there any more chooses anew.
bool EnterAgain(const GetRoleListAck& ack)
{
    AutoLoginHandle& login = AutoLoginHandle::Instance();
    const u64 wanted = login.m_SelcetRoleGUID;
    login.m_DoAutoReLogin = ReLogin::No;
    if (std::ranges::any_of(ack.rolelist, [&](const ROLE_BRIEF_INFO& role) { return role.guid == wanted; })) {
        login.HandleSelelctRole(wanted);
        return true;
    }
    CDebug::LogError("the role {0} isn't on this server", wanted);
    login.HandleError();
    GUIFormManager::Instance().CloseAllSenceGUI();
    return false;
}

void EnterOnCloud(const GetRoleListAck& ack)
{
    AutoLoginHandle& login = AutoLoginHandle::Instance();
    const u64 wanted = CloudConfig::Instance().cloud_role_guid;
    std::string roles;
    for (const ROLE_BRIEF_INFO& role : ack.rolelist)
        fmt::format_to(std::back_inserter(roles), "|{}|{}| ", role.guid, role.name);
    Managers::Net()->CloudLog(
        fmt::format("ClientDBImpl:OnRecv_GetRoleListAck cloud_role_guid:{} last_role:{} role_list:{}", wanted,
                    ack.last_role, roles));
    if (wanted != 0 && ack.rolelist.empty()) {
        Report(10104, "OnRecv_GetRoleListAck) game init failed for RoleList empty");
        login.HandleError();
    } else if (wanted != 0) {
        if (std::ranges::any_of(ack.rolelist, [&](const ROLE_BRIEF_INFO& role) { return role.guid == wanted; }))
            login.HandleSelelctRole(wanted);
        else
            Report(10103, "OnRecv_GetRoleListAck) game login failed for selected not found in list");
    } else if (ack.rolelist.empty()) {
        if (!RequestNewRole(NameManager::Instance().RandomName(1), 1, 1))
            Report(10101, "OnRecv_GetRoleListAck) game login failed for CreateRole");
    } else if (ack.last_role != 0) {
        CDebug::Log("云客户端使用上一次登录角色登录");
        login.HandleSelelctRole(ack.last_role);
    } else {
        Report(10102, "OnRecv_GetRoleListAck) game login failed for LastRole emtpy");
    }
}

void ShowRoles(const GetRoleListAck& ack, SelectRole& window)
{
    window.ClearRole();
    LuaTable rows = LuaTable::New(); // with holes for those that can't be chosen
    for (size_t i = 0; i < ack.rolelist.size(); ++i) {
        const ROLE_BRIEF_INFO& role = ack.rolelist[i];
        if (CanBeRecovered(role))
            window.AddRecoverRole(ProtocolTools::ROLE_BRIEF_INFO_to_ROLE_INFO_LOCAL(role));
        if (CanBeRecovered(role) || !IsListed(role))
            continue;
        window.AddSelectRole(ProtocolTools::ROLE_BRIEF_INFO_to_ROLE_INFO_LOCAL(role));
        rows.Set(int(i) + 1, LuaTable::Of(role.name, role.level, int(role.job), int(role.gender),
                                          role.guid == ack.last_role ? 1 : 0, role.status == 5, int(role.status),
                                          std::to_string(role.guid)));
    }
    window.SetSelectRoleGUID(ack.last_role);
    LuaManager::Instance().Call(LuaScriptCallbackTag::SELECTROLELIST, rows);
}

void OnRecv_GetRoleListAck(GetRoleListAck& ack)
{
    auto& names = Managers::Role()->m_RoleNameMap;
    names.clear();
    if (ack.errcode != ERR_OK) {
        CDebug::LogError("获取角色列表失败 = {0}", ack.errcode);
        Report(10105, "OnRecv_GetRoleListAck) game init failed for get RoleList", ack.errcode, ack.errmsg);
        if (!ack.errmsg.empty())
            MessageBox::Tell(ack.errmsg);
        return AutoLoginHandle::Instance().HandleError();
    }
    CDebug::Log("获取角色列表成功 = {0}", ack.rolenum);
    for (const ROLE_BRIEF_INFO& role : ack.rolelist)
        names[role.guid] = role.name;
    if (!ReLogin::m_DOJumpServer && CloudMode::CloudClient)
        return EnterOnCloud(ack);
    if ((ReLogin::m_DOJumpServer || ReLogin::m_DoAutoReLogin == ReLogin::InGame) && EnterAgain(ack))
        return;
    States().Transition(GameState::SelectRole);
    if (SelectRole* const window = Open<SelectRole>())
        ShowRoles(ack, *window);
}

// The answer to scripts that ask for the deleted ones.
void OnRecv_GetRoleListAck(const pb::ClientDB::GetRoleListAck& ack)
{
    if (ack.errcode() != ERR_OK)
        return MessageBox::Tell(common::CleanUtf8(ack.errmsg()));
    if (ack.client_use() != 1)
        return;
    std::vector<ROLE_INFO_LOCAL> all;
    for (const auto& role : ack.roles())
        all.push_back(ProtocolTools::ROLE_BRIEF_INFO_to_ROLE_INFO_LOCAL(role));
    SelectRole* const window = Open<SelectRole>();
    if (window)
        window->ClearRole();
    LuaTable rows = LuaTable::New();
    int count = 0;
    for (const ROLE_INFO_LOCAL& role : all) {
        if (!CanBeRecovered(role)) {
            if (window && IsListed(role))
                window->AddSelectRole(role);
            continue;
        }
        if (window)
            window->AddRecoverRole(role);
        rows.Set(++count, LuaTable::Of(std::to_string(role.guid), role.name, role.level, int(role.job),
                                       int(role.gender), role.delete_time));
    }
    if (window)
        window->SetSelectRoleGUID(ack.last_role());
    LuaManager::Instance().Call(LuaScriptCallbackTag::RECOVER_ROLE_LIST, rows);
}

void OnRecv_CreateRoleAck(CreateRoleAck& ack)
{
    CreateRole* const window = Open<CreateRole>();
    if (ack.errcode != ERR_OK) {
        if (window)
            window->m_CreateRole = false;
        CDebug::LogError("角色创建失败: {0}", ack.errmsg);
        return MessageBox::Tell(TextOf(ack.errcode, ack.errmsg));
    }
    CDebug::Log("角色创建成功");
    const ROLE_BRIEF_INFO& role = ack.newrole;
    Managers::Role()->m_RoleNameMap[role.guid] = role.name;
    SDKDelegate::Instance().CreateRole(
        {.id = role.guid, .name = role.name, .level = int(role.level), .gender = role.gender, .job = role.job},
        uint32_t(role.gssvrid));
    PlatformSDK::Call("umengCreateRole", {std::to_string(role.guid)});
    if (window && CreateRole::IsEnterGameWithCreatedRole())
        window->EnterGameWithCreatedRole(ack.newrole.guid);
    else
        States().Transition(GameState::SelectRole);
}

void OnRecv_DeleteRoleAck(DeleteRoleAck& ack)
{
    if (ack.errcode != ERR_OK) {
        MessageBox::Tell(TextOf(ack.errcode, ack.errmsg));
    } else {
        States().Transition(GameState::SelectRole);
        if (SelectRole* const window = Open<SelectRole>())
            window->DeleteRole(ack.guid);
    }
    LuaManager::Instance().Call(LuaScriptCallbackTag::DELETEROLE, ack.guid, ack.errcode, ack.errmsg);
}

void OnRecv_RecoverRoleAck(RecoverRoleAck& ack)
{
    const ROLE_BRIEF_INFO& role = ack.recoverrole;
    if (ack.errcode != ERR_OK) {
        MessageBox::Tell(TextOf(ack.errcode, ack.errmsg));
    } else {
        GUIFormManager::Instance().ShowClass<SelectRole>();
        if (SelectRole* const window = Open<SelectRole>())
            window->OnReconverRole(role.guid);
    }
    LuaManager::Instance().Call(LuaScriptCallbackTag::RECOVERROLE, ack.errcode, ack.errmsg, role.guid, role.name,
                                role.level, int(role.job), int(role.gender));
}

void OnRecv_CangBaoGeCancelSellRoleAck(CangBaoGeCancelSellRoleAck& ack)
{
    LuaManager::Instance().Call(LuaScriptCallbackTag::CANGBAOGE_CANCELSELLROLE, int(ack.result), ack.message,
                                ack.role_guid);
}

// ---- The ways out

void OnRecv_KickUserNtf(KickUserNtf& ntf)
{
    CDebug::Log("Disconect OnRecv_KickUserNtf {0}", ntf.errmsg);
    GameStatus::Instance().m_TryReConnectGate = false;
    Managers::Net()->Disconnect();
    Report(ntf.errcode == ERR_SVR_STOP ? 10517 : 10508, "OnRecv_KickUserNtf) game net disconnected for KickUserNtf",
           ntf.errcode, ntf.errmsg);
    MessageBox::Tell(LanguageText(351), KICKOFF_FROMSERVER);
}

// The servers have called it off with the line, and the partner has gone on.
void EndTrade()
{
    constexpr const char* kTrade = "ItemExchange";
    constexpr int kCancelled = 100064;
    if (!GUIFormManager::Instance().GetByName(kTrade))
        return;
    Modules::Net()->Send(TradeP2PClose()); // those that haven't hear it now
    GUIFormManager::Instance().CloseByName(kTrade);
    Prompts::Show(kCancelled);
}

// The connection is back while the role is in the world.
void OnRecv_ReLoginAck(ReLoginAck& ack)
{
    GameStatus& status = GameStatus::Instance();
    if (ack.errcode != ERR_OK) {
        CDebug::Log("ReLoginAck重连失败");
        status.m_TryReConnectGate = false;
        Managers::Net()->Disconnect();
        Report(10505, "OnRecv_ReLoginAck) game net disconnected for ReLogin failed", ack.errcode, ack.errmsg);
        return MessageBox::Tell(LanguageText(359), MESSAGE_RELOGIN);
    }
    CDebug::Log("ReLoginAck重连成功");
    Managers::Net()->ForgetCut();
    if (CloudMode::CloudClient || LuaManager::Instance().GetLuaGlobal("RefreshData", false)) {
        Modules::Net()->Send(ReloginRefreshReq());
        status.m_IsRefreshData = true;
        GameItemData::Instance().Forget(); // all comes anew
    } else {
        GameItemData::Instance().BeginAnew();
    }
    if (PlayerSelf* const self = PlayerSelf::Get())
        self->OnReConnect();
    EndTrade();
    ForgeForms::Forget();
    GUIFormManager::Instance().CloseClass<ProgressBar>(); // its end may have been told meanwhile
}

} // namespace

void HandleLoginMessages()
{
    Handlers::On<RandKeyNtf>(OnRecv_RandKeyNtf);
    Handlers::On<LoginAck>(OnRecv_LoginAck);
    Handlers::On<QueueRankNtf>(OnRecv_QueueRankNtf);
    Handlers::On<RealnameInfoNtf>(OnRecv_RealnameInfoNtf);
    Handlers::On<LoginAdditionInfoNtf>(OnRecv_LoginAdditionInfoNtf);
    Handlers::On<GetRoleListAck>([](GetRoleListAck& ack) { OnRecv_GetRoleListAck(ack); });
    Tunnel::On<pb::ClientDB::GetRoleListAck>(
        [](const pb::ClientDB::GetRoleListAck& ack) { OnRecv_GetRoleListAck(ack); });
    Handlers::On<CreateRoleAck>(OnRecv_CreateRoleAck);
    Handlers::On<DeleteRoleAck>(OnRecv_DeleteRoleAck);
    Handlers::On<RecoverRoleAck>(OnRecv_RecoverRoleAck);
    Handlers::On<CangBaoGeCancelSellRoleAck>(OnRecv_CangBaoGeCancelSellRoleAck);
    Handlers::On<KickUserNtf>(OnRecv_KickUserNtf);
    Handlers::On<ReLoginAck>(OnRecv_ReLoginAck);
}
