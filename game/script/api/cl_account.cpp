// CL and UI: servers and accounts, the choice of roles, and the phone around the game.
#include "common/encoding.h"
#include "common/json.h"
#include "common/text.h"
#include "game/base/debug.h"
#include "game/data/language_texts.h"
#include "game/data/name_lists.h"
#include "game/framework/managers.h"
#include "game/gui/app_delegate.h"
#include "game/gui/controls/message_box.h"
#include "game/gui/gui_form_manager.h"
#include "game/index/resource_index.h"
#include "game/login/anti_window.h"
#include "game/login/auto_login_handle.h"
#include "game/login/bind_phone.h"
#include "game/login/id_card_verify.h"
#include "game/login/leave_game.h"
#include "game/login/select_role.h"
#include "game/login/server_select.h"
#include "game/net/net_manager.h"
#include "game/net/net_module.h"
#include "game/platform/web_view_box.h"
#include "game/player/tools.h"
#include "game/protocol/login_messages.h"
#include "game/roles/role_manager.h"
#include "game/script/api/shared_members.h"
#include "game/session/account_setting.h"
#include "game/session/cloud_config.h"
#include "game/session/cloud_mode.h"
#include "game/session/game_status.h"
#include "game/session/server_list.h"
#include "game/stores/chat_data.h"
#include "game/util/device_utility.h"
#include "game/util/files/path_utility.h"

#include "engine/core/device.h"
#include "engine/core/world.h"

#include "ClientDB.pb.h"

#include <algorithm>
#include <filesystem>

namespace {

using Role = SelectRole::Role;

SelectRole* Choice()
{
    return GUIFormManager::Instance().GetClass<SelectRole>();
}

GameStatus& Status()
{
    return GameStatus::Instance();
}

// ---- Servers and the account

// Not while a launcher waits for the game to end.
bool OpenUrl(std::string address)
{
    const bool mayOpen = Status().CanOpenUrlWhenExit() || !LeaveGame::m_KwzCannotOpenUrl;
    if (mayOpen)
        Tools::OpenUrl(std::move(address));
    return mayOpen;
}

// The page's name, its address, and how the box looks. Asked for again it closes.
bool OpenUrlInside(std::string name, std::string address, TextOrNil options)
{
    GWebBoxMgr& box = GWebBoxMgr::Instance();
    if (CloudMode::CloudClient)
        return false;
    if (box.GetWebBox(name))
        box.CloseWebBox();
    else if (!address.empty())
        box.NewWebBox(name, {0, 0}, {400, 400}, std::move(address), options, {});
    return true;
}

int ListServers(int)
{
    const std::vector<std::string>& names = ServerList::Instance().GetServerNameList();
    if (names.empty())
        return 0;
    LuaTable table = LuaTable::New(int(names.size()));
    for (size_t i = 0; i < names.size(); ++i)
        table.Set(int(i) + 1, names[i]);
    Return(table);
    return int(names.size());
}

int ListJumpServers()
{
    const auto& areas = ServerList::Instance().GetJumpServerInfoList();
    LuaTable table = LuaTable::New();
    int count = 0;
    for (const auto& [area, servers] : areas)
        if (!servers.empty())
            table.Set(++count, LuaTable::Of(area, servers.front()._SvrName));
    Return(table);
    return int(areas.size());
}

// For the viewer of resources: pictures by their ids, then assets by their names.
bool ListResources()
{
    LuaTable table = LuaTable::New();
    int count = 0;
    for (const int64_t picture : GUIAtlasDataPool::Instance().GetResViewDict())
        table.Set(++count, picture);
    for (const std::string& asset : AssetInfoDataPool::Instance().GetResViewDict())
        table.Set(++count, asset);
    Return(table);
    return true;
}

void BacktoTitle()
{
    ChatDataMgr::Instance().ClearData();
    ChatDataMgr::Instance().ClearRecord();
    Status().m_IsEnterGame = false;
    LeaveGame::BackFromRoles();
    ReLogin::m_DoAutoReLogin = ReLogin::No;
}

const SharedMembers s_pages = {
    {Member("OpenUrlUseIE", [](std::string address) { OpenUrl(std::move(address)); }), Member("OpenUrlUseIE", OpenUrl)},
    {Member("OpenUrlUseWebWnd", [](std::string name, std::string address,
                                   TextOrNil options) { OpenUrlInside(std::move(name), std::move(address), options); }),
     Member("OpenUrlUseWebWnd", OpenUrlInside)},
    Same(Member("RunJSInWebBox",
                [](TextOrNil, std::string script) { return GWebBoxMgr::Instance().RunJavaScript(script); })),
};

const ClMembers s_account = {
    Member("GetTestServerNameList", ListServers),
    Member("GetJumpServerList", ListJumpServers),
    Member("GetResData", ListResources),
    Member("DoSelectServer", [](Forced<ServerSelect> window, int server) { window->DoSelectServer(server - 1); }),
    Member("DoServerQuite", [](Forced<ServerSelect> window) { window->DoQuite(); }),
    Member("DoChangeAccount",
           [] {
               LeaveGame::ClearPlatformAccount();
               LeaveGame::DoQuiteToServerSelect();
           }),
    Member("QuiteToLogin", [] { LeaveGame::QuiteToLogin(); }),
    Member("QuiteGame",
           [] {
               if (Status().m_OemPlatform.empty())
                   LeaveGame::QuiteGame();
               else
                   engine::Host::Call("exit");
           }),
    Member("ReconnectServer",
           [] {
               if (!Status().m_CurServerName.empty())
                   Managers::Net()->ConnectToServer();
           }),
    Member("BacktoTitle", BacktoTitle),
    Member("GetCurServerName", [] { return Status().m_CurServerName; }),
    Member("GetGameServerID", [] { return ServerList::Instance().GetSiteValue("m_AreaID"); }),
    Member("GetGameGroupID", [] { return ServerList::Instance().GetSiteValue("m_GroupID"); }),
    Member("GetGameAgentID", [] { return ServerList::Instance().GetSiteValue("m_AgentID"); }),
    Member("GetPromoterID", [] { return ServerList::Instance().GetSiteValue("m_PromoterID"); }),
    Member("GetSubPackageID", [] { return ServerList::Instance().GetSiteValue("m_SubPackageId"); }),
    Member("GetAccountID", [] { return IdCardVerify::Instance().m_AccountId; }),
    Member("GetCurSelectRoleGUID",
           [] {
               const ::Role* const chosen = Managers::Role() ? Managers::Role()->GetCurSelect() : nullptr;
               return std::to_string(chosen ? chosen->GetID() : 0);
           }),
    Member("GetRoleLoginUserID", [] { return std::to_string(Status().m_CurLoginUserID); }),
    Member("IsKwz",
           [] {
               return Status().m_LauncherType == LAUNCHER_TYPE_KWZ || Status().m_LauncherType == LAUNCHER_TYPE_KWZ_JVQ;
           }),
    Member("IsCloudClient", [] { return CloudMode::CloudClient; }),
    Member("AddCloudSyncPlayerCustomData",
           [](std::string_view key) { return CloudConfig::Instance().add_sync_custom_data(key); }),
    Member("SetAuthorText", [](TextOrNil text) { Status().m_AuthorText = text; }),
    Member("ClearWXAccount",
           [] {
               AccountSetting& account = AccountSettingDataPool::Instance().GetAccountSetting();
               account.m_WXNickName.clear();
               account.m_WXToken.clear();
               AccountSettingDataPool::Instance().SaveAccountSetting();
           }),
};

const ScriptMembers<ScriptApi::GUI> s_identity = {
    Member("IdCardVerifyState",
           [](const std::string& function) { IdCardVerify::Instance().CheckVerifyStateAPI(function, {}); }),
};

// What the scripts do when they have asked the player themselves (OnQuiteGame).
const UiMembers s_leaving = {
    Member("Lua_QuiteGame",
           [] {
               LeaveGame::DoQuiteGame();
               return true;
           }),
    Member("Lua_QuiteToSelectRole",
           [] {
               LeaveGame::DoQuiteToLogin();
               return true;
           }),
};

// ---- Roles. Those that the window shows are known by their names.

const Role* FindRole(const std::vector<Role>& roles, std::string_view name)
{
    const auto found = std::ranges::find(roles, name, &Role::name);
    return found == roles.end() ? nullptr : &*found;
}

void WaitFor(LuaScriptCallbackTag answer, TextOrNil key, TextOrNil function)
{
    LuaManager::Instance().RegisterScript(answer, key, function);
}

bool AskForRoles(TextOrNil key, TextOrNil function)
{
    AutoLoginHandle::Instance().HandleLogin();
    CDebug::Log("请求角色列表");
    WaitFor(LuaScriptCallbackTag::SELECTROLELIST, key, function);
    return true;
}

void AskForDeletedRoles(TextOrNil key, TextOrNil function)
{
    pb::ClientDB::GetRoleListReq request;
    request.set_client_use(1);
    Modules::Net()->SendProtobufMsg(request);
    WaitFor(LuaScriptCallbackTag::RECOVER_ROLE_LIST, key, function);
}

bool EnterGame(TextOrNil name)
{
    if (SelectRole* const choice = Choice())
        if (const Role* const role = FindRole(choice->GetSelectRoleList(), name)) {
            choice->OnSelect(int(role - choice->GetSelectRoleList().data()));
            choice->OnLButEnterGame();
        }
    return false;
}

bool DeleteRole(TextOrNil name, TextOrNil key, TextOrNil function)
{
    SelectRole* const choice = Choice();
    const Role* const role = choice ? FindRole(choice->GetSelectRoleList(), name) : nullptr;
    if (!role)
        return false;
    WaitFor(LuaScriptCallbackTag::DELETEROLE, key, function);
    choice->OnDeletRole(int(role - choice->GetSelectRoleList().data()));
    return true;
}

bool RecoverRole(TextOrNil name, TextOrNil key, TextOrNil function)
{
    const SelectRole* const choice = Choice();
    const Role* const role = choice ? FindRole(choice->GetRecoverRoleList(), name) : nullptr;
    if (!role || role->guid == 0)
        return false;
    WaitFor(LuaScriptCallbackTag::RECOVERROLE, key, function);
    protocol::RecoverRoleReq request;
    request.guid = role->guid;
    Modules::Net()->Send(request);
    return true;
}

bool ListDeletedRoles()
{
    const SelectRole* const choice = Choice();
    if (!choice)
        return false;
    LuaTable rows = LuaTable::New();
    int count = 0;
    for (const Role& role : choice->GetRecoverRoleList())
        rows.Set(++count,
                 LuaTable::Of(std::to_string(role.guid), role.name, role.level, int(role.job), int(role.gender)));
    return Return(rows);
}

const ClMembers s_roles = {
    Member("GetSelectRoleList", AskForRoles),
    Member("RecoverRoleListReq", AskForDeletedRoles),
    Member("GetRecoverRoleList", ListDeletedRoles),
    Member("ShowCreateRoleWnd",
           [] {
               SelectRole* const choice = Choice();
               if (choice)
                   choice->OnLButCreateRole();
               return !choice;
           }),
    Member("EnterGame", EnterGame),
    Member("DeleteRole", DeleteRole),
    Member("RecoverRole", RecoverRole),
    Member("SetRoleSelectIndex",
           [](int index) {
               if (SelectRole* const choice = Choice())
                   choice->OnSelect(index);
           }),
    Member("DelRoleIndex",
           [](int index) {
               if (SelectRole* const choice = Choice())
                   choice->OnDeletRole(index);
           }),
    Member("GetRandName", [](int gender) { return NameManager::Instance().RandomName(gender); }),
};

// ---- The phone

std::string Ask(const char* method, const nlohmann::json& arguments = nlohmann::json::array())
{
    return engine::Host::Call(method, arguments.empty() ? "" : arguments.dump());
}

int AskNumber(const char* method)
{
    return common::WholeNumber<int>(Ask(method)).value_or(0);
}

// It goes through a messenger that may not be there.
bool CanShare()
{
    const bool can = Ask("hasPayPlatform", {1}) == "true";
    if (!can)
        MessageBox::Tell(LanguageText(372));
    return can;
}

void Share(const char* method, const nlohmann::json& arguments)
{
    if (CanShare())
        Ask(method, arguments);
}

// One that the scripts or the player put beside the settings.
void ShareImage(int scene, TextOrNil name)
{
    if (!CanShare())
        return;
    const std::string path = PathUtility::GetExtraPath("Config/" + std::string(name));
    std::error_code failed;
    if (name.find("..") == name.npos && std::filesystem::exists(path, failed))
        Ask("wxShareCapture", {scene, path});
    else
        CDebug::Log("WechatShareImage_Path = {0} not exist", path);
}

const ClMembers s_phone = {
    Member("GetScreenWidth", [] { return int(AppDelegate::GetVisibleSize().x); }),
    Member("GetScreenHeight", [] { return int(AppDelegate::GetVisibleSize().y); }),
    Member("GetHardWareWidth", [] { return engine::Screen::Size().x; }),
    Member("GetHardWareHeight", [] { return engine::Screen::Size().y; }),
    Member("GetHardWareType", [] { return 1; }),
    Member("GetClientType", [] { return 5; }),
    Member("WechatShareText", [](int scene, TextOrNil text) { Share("wxShareText", {scene, std::string(text)}); }),
    Member("WechatShareWebpage",
           [](int scene, TextOrNil address, TextOrNil title, TextOrNil text) {
               Share("wxShareWebpage", {scene, std::string(address), std::string(title), std::string(text)});
           }),
    Member("WechatShareCapture",
           [](int scene) {
               CDebug::Log("GameLuaAPI::WechatShareCapture");
               if (CanShare())
                   engine::World::The().Host().StartRoutine(
                       Tools::WechatShareCapture(scene, engine::Folders::Data() + "/veltorCapture.png"));
           }),
    Member("WechatShareImage", ShareImage),
    Member("GetBatteryLevel", [] { return int(DeviceUtility::GetBatteryLevel() * 100); }),
    Member("BatteryIsCharging", [] { return engine::Device::Fact("charging") == "true"; }),
    Member("GetNetSignalLevel", [] { return AskNumber("getNetSignalLevel"); }),
    Member("IsWifi", [] { return engine::Device::Fact("network") == "wifi"; }),
    Member("GetDeviceInfo", [] { return Ask("getDeviceType"); }),
    Member("GetDeviceId", [] { return DeviceId(); }),
    Member("GetAppName", [] { return Ask("getAppName"); }),
    Member("GetAppVersion", [] { return engine::Device::Fact("version"); }),
    Member("GetLiuHaiHeight", [] { return AskNumber("getNotchHeight"); }),
    Member("JoinQQGroup",
           [](TextOrNil, TextOrNil, TextOrNil key) { return Ask("joinQQGroup", {std::string(key)}) == "true"; }),
    Member("IsBindPhone", [] { return Status().m_IsBindPhone; }),
    Member("OnBindPhoneWnd2", [] { GUIFormManager::Instance().ShowClass<BindPhoneWnd2>(); }),
    Member("OnAntiWnd",
           [] {
               GUIFormManager::Instance().CloseClass<NewAntiWnd>(); // an open one begins anew
               GUIFormManager::Instance().ShowClass<NewAntiWnd>();
           }),
};

// ---- What people type

bool IsDigits(std::string_view text)
{
    return std::ranges::all_of(text, [](char letter) { return letter >= '0' && letter <= '9'; });
}

// Where the person is registered, the day of birth, a number, and a check digit: 18 characters.
bool CheckIDCard(std::string_view number)
{
    if (number.size() != 18 || !IsDigits(number.substr(0, 17)) || number[0] == '0' ||
        (!IsDigits(number.substr(17)) && number[17] != 'X' && number[17] != 'x'))
        return false;
    const int century = *common::WholeNumber<int>(number.substr(6, 2));
    const int month = *common::WholeNumber<int>(number.substr(10, 2));
    const int day = *common::WholeNumber<int>(number.substr(12, 2));
    return (century == 18 || century == 19 || (century >= 20 && century < 40)) && month >= 1 && month <= 12 &&
           day >= 1 && day <= 31;
}

// Chinese characters, parts with "·" between them.
bool CheckTrueName(std::string_view name)
{
    size_t letters = 0, inPart = 0;
    for (size_t at = 0; at < name.size(); ++letters) {
        const char32_t letter = common::NextCharacter(name, at);
        if (letter == U'·' && inPart > 0)
            inPart = 0;
        else if (letter >= 0x4E00 && letter <= 0x9FA5)
            ++inPart;
        else
            return false;
    }
    return letters >= 2 && inPart > 0;
}

bool CheckPhoneNum(std::string_view number)
{
    return number.size() == 11 && IsDigits(number) && number[0] == '1' && number[1] != '0';
}

const ClMembers s_checks = {
    Member("CheckIDCard", [](TextOrNil text) { return CheckIDCard(text); }),
    Member("CheckTrueName", [](TextOrNil text) { return CheckTrueName(text); }),
    Member("CheckPhoneNum", [](TextOrNil text) { return CheckPhoneNum(text); }),
};

// ---- Kept for scripts that still ask

const ClMembers s_nothing = {
    Member("OpenUrlUseIEByType", [](int) {}),
    Member("JumpServer", [](int, TextOrNil, int) {}),
    Member("TencentLogin", [](TextOrNil) {}),
    Member("OpenInstallReportEffectPoint", [](TextOrNil, TextOrNil) {}),
    Member("GetIOSDeviceType", [] { return std::string(); }),
    Member("GetTelephone", [] { return std::string(); }),
    Member("GetQQ", [] { return std::string(); }),
    Member("GetWechat", [] { return std::string(); }),
    Member("GetIOSLiuHai", [] { return false; }),
};

} // namespace
