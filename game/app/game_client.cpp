#include "game/app/game_client.h"

#include "game/app/game_app.h"
#include "game/app/log_view.h"
#include "game/app/update_agent.h"
#include "game/base/timer_manager.h"
#include "game/framework/fps.h"
#include "game/gui/app_delegate.h"
#include "game/gui/controls/wnd_edit.h"
#include "game/gui/gui_calls.h"
#include "game/gui/gui_form_manager.h"
#include "game/gui/rd_canvas.h"
#include "game/gui/ui_manager.h"
#include "game/handlers/chat_handlers.h"
#include "game/handlers/cloud_handlers.h"
#include "game/handlers/dialog_handlers.h"
#include "game/handlers/family_handlers.h"
#include "game/handlers/friend_handlers.h"
#include "game/handlers/item_handlers.h"
#include "game/handlers/login_handlers.h"
#include "game/handlers/quest_handlers.h"
#include "game/handlers/refusal_handlers.h"
#include "game/handlers/role_handlers.h"
#include "game/handlers/session_handlers.h"
#include "game/handlers/shop_handlers.h"
#include "game/handlers/world_handlers.h"
#include "game/login/age_limit.h"
#include "game/login/bind_phone.h"
#include "game/login/channel.h"
#include "game/login/cloud_play.h"
#include "game/login/leave_game.h"
#include "game/login/login_gui.h"
#include "game/login/phone_login.h"
#include "game/login/register_windows.h"
#include "game/login/server_select.h"
#include "game/lua/game_gui_data_bridge.h"
#include "game/net/net_manager.h"
#include "game/net/net_module.h"
#include "game/platform/web_view_box.h"
#include "game/player/player_self.h"
#include "game/protocol/login_messages.h"
#include "game/protocol/session_messages.h"
#include "game/roles/role_manager.h"
#include "game/scene/game_scene_manager.h"
#include "game/scene/map_data.h"
#include "game/session/cloud_mode.h"
#include "game/session/game_status.h"
#include "game/settings/game_setting_parse.h"
#include "game/states/login_states.h"
#include "game/windows/main/game_main_interface.h"
#include "game/windows/social/chat_window.h"
#include "game/windows/trade/cbg_market.h"
#include "game/windows/trade/dealer_wnd.h"
#include "game/windows/trade/player_trade.h"
#include "game/windows/trade/stalls.h"

#include "engine/core/clock.h"
#include "engine/core/device.h"
#include "engine/core/input.h"
#include "engine/core/log.h"
#include "engine/core/world.h"

void GameClient::Awake()
{
    engine::Screen::showsPointer = false;
    DebugMode = false;
}

void GameClient::Start()
{
    Node::Start();
    isFastFunctionMouse = false;
    MouseRepair = repair_type_null;
    MouseDestroy = destroy_type_null;
    UICursor = 1;
    engine::Screen::neverSleeps = true;
    AppDelegate::Init();
    HandleSessionMessages();
    HandleRefusals();
    HandleChatMessages();
    HandleFriendMessages();
    HandleTeamMessages();
    HandleMailMessages();
    HandleLoginMessages();
    HandleWorldMessages();
    HandleChannelCalls();
    HandleCloudPlayCalls();
    HandleCloudMessages();
    HandleSkillMessages();
    HandleItemMessages();
    HandleDialogMessages();
    HandleQuestMessages();
    HandleShopMessages();
    HandlePlayerTradeMessages();
    HandleStallMessages();
    HandleMarketMessages();
    HandleTreasureHouseMessages();
    HandleAppearanceMessages();
    HandleMovementMessages();
    HandleCombatMessages();
    HandleRoleDataMessages();
    HandleFamilyMessages();
    HandleCampaignMessages();
    GameApp::Instance().StartUp();
}

void GameClient::Update()
{
    GameApp::Instance().Update();
    FPS::Instance().UpdateFPS();
    Node::Update();
    WatchScreen();
    CheckConnect();
    ProcessKeyInput();
}

void GameClient::WatchScreen()
{
    const glm::ivec2 size = engine::Screen::Size();
    m_UpdateScreen = size != glm::ivec2(m_ScreenWidth, m_ScreenHeight);
    if (!m_UpdateScreen)
        return;
    AppDelegate::Update();
    if (GameApp::Instance().IsCreated())
        OnWidowSizeChange();
    // The windows may have chosen another one.
    m_ScreenWidth = engine::Screen::Size().x;
    m_ScreenHeight = engine::Screen::Size().y;
}

using TypedTexts = std::vector<std::pair<std::string, std::string>>; // by the paths of their boxes

static void Gather(const RDWndBase& window, const std::string& path, TypedTexts& texts)
{
    window.ForEachChild([&](const RDWndBase& child) {
        const std::string place = path + child.GetIDM();
        if (dynamic_cast<const RDWndEdit*>(&child))
            texts.emplace_back(place, child.GetTextM());
        Gather(child, place + "\\", texts);
    });
}

// With what has been typed.
template <class Window>
static bool Reopen()
{
    GUIFormManager& windows = GUIFormManager::Instance();
    const RDWndBase* const open = windows.GetClass<Window>();
    if (!open)
        return false;
    TypedTexts typed;
    Gather(*open, "", typed);
    windows.CloseClass<Window>();
    windows.ShowClass<Window>();
    if (const RDWndBase* const now = windows.GetClass<Window>())
        for (const auto& [path, text] : typed)
            now->SetChildText(path, text);
    return true;
}

static void ReopenLoginWindows()
{
    const RDWndBase* const desktop = UIManager::The().GetDeskTopM();
    if (!desktop)
        return;
    Reopen<AgeLimit>();
    if (RDWndBase* const notice = desktop->FindChildM("PKNotic"))
        notice->CloseM();
    if (!Reopen<ServerSelect>()) {
        const LoginGUI* const login = GUIFormManager::Instance().GetClass<LoginGUI>();
        if (!login)
            return ReopenRoleWindow();
        if (const RDWndBase* const name = login->Part("LoginName"); name && !name->GetVisibleM())
            return; // it is logging in
        Reopen<LoginGUI>();
    }
    Reopen<PhoneLoginWnd>();
    Reopen<BindPhoneWnd>();
    Reopen<BindPhoneWnd2>();
    Reopen<RegisterPhoneWnd>();
}

// One that a narrower screen cuts off moves in, so that its X can be reached.
static void KeepOnScreen(RDWndBase& window)
{
    const RDPoint at = window.GetPosM();
    const RDSize size = window.GetSizeM();
    const int x = std::min(at.x, RDWndBase::GetDeviceWidth() - size.cx);
    const int y = std::min(at.y, RDWndBase::GetDeviceHeight() - size.cy);
    if (x >= 0 && y >= 0 && (x != at.x || y != at.y))
        window.SetPosM(x, y);
}

// Windows are laid out when they open. The canvases have the new size already.
void GameClient::OnWidowSizeChange()
{
    if (!GameStatus::Instance().m_IsEnterGame)
        return ReopenLoginWindows();
    GameGUIDataBridge& scripts = GameGUIDataBridge::Instance();
    const glm::ivec2 size = engine::Screen::Size();
    if (m_ScreenWidth != 0 && m_ScreenHeight != 0)
        scripts.OnGameLuaEvent(LUA_EVENT_UPDATASCREENSIZE, size.x - m_ScreenWidth, size.y - m_ScreenHeight);
    GUIFormManager& windows = GUIFormManager::Instance();
    if (!windows.GetClass<GameMainInterface>())
        return;
    const ChatWindow* const chat = ChatWindow::Current();
    const std::optional<std::string> typed =
        chat && chat->GetVisibleM() ? std::optional(chat->GetInputText()) : std::nullopt;
    windows.CloseClass<GameMainInterface>();
    std::vector<WndRef> open;
    UIManager::The().GetDeskTopM()->ForEachChild([&](RDWndBase& window) { open.emplace_back(&window); });
    GuiCalls::OpenMainInterface();
    for (const WndRef& ref : open)
        if (RDWndBase* const window = ref.Get()) {
            window->BringTopM(); // it stays above the main interface
            KeepOnScreen(*window);
        }
    if (ChatWindow* const now = ChatWindow::Current(); now && typed)
        now->GoOnTyping(*typed);
}

void GameClient::CheckConnect()
{
    NetModule* net = Modules::Net();
    const double now = engine::Clock::GameTime();
    if (GameStatus::Instance().m_IsEnterGame && net && net->IsConnected() && now - m_KeepAliveTimer > 10) {
        net->Send(protocol::ClientKeepAlive());
        m_KeepAliveTimer = now;
    }
    CheckServerKeepAlive();
}

// A client that nobody sees tells its controller when it has been without a connection for long.
void GameClient::CheckServerKeepAlive()
{
    const GameStatus& status = GameStatus::Instance();
    if (!CloudMode::CloudClient || !status.m_IsEnterGame || status.m_IsQuitingGame)
        return;
    const uint32_t now = TimerManager::Instance().g_curTime;
    if (now - m_lastCheck < 1000)
        return;
    m_lastCheck = now;
    const NetModule* net = Modules::Net();
    m_disconnectCount = net && net->IsConnected() ? 0 : m_disconnectCount + 1;
    if (m_disconnectCount > 100)
        Managers::Net()->CloudReport(10501, "F(GameClient:CheckServerKeepAlive) game net disconnected");
}

uint32_t GameClient::GetCursorId(bool onUI) const
{
    if (MouseRepair != repair_type_null)
        return 8;
    if (isFastFunctionMouse)
        return 4;
    if (MouseDestroy != destroy_type_null)
        return 12;
    if (onUI)
        return UICursor;
    // In the scene: what a tap there would do.
    RoleManager* const roles = Managers::Role();
    if (const Role* const role = roles ? roles->FindRoleMouseOn(RoleManager::Nearest) : nullptr) {
        const PlayerSelf* const player = PlayerSelf::Get();
        return player && player->Targets.CanAttackTarget(role) ? 3 : role->IsNpc() ? 4 : role->IsItem() ? 2 : 1;
    }
    GameSceneManager* const scene = Managers::Scene();
    const MapData* const map = scene ? scene->Map.Data() : nullptr;
    const Tile tile = map ? scene->MouseOnTile() : Tile::invalid;
    if (tile == Tile::invalid)
        return 1;
    return map->m_LogicData.GetSitDir(tile.x, tile.z) ? 6 : map->m_LogicData.GetLeanOnDir(tile.x, tile.z) ? 7 : 1;
}

void GameClient::ProcessKeyInput()
{
    using engine::Input, engine::KeyEvent;
    constexpr int kF1 = engine::Key::F1;
    if (!enableKeyInput())
        return;
    const auto isCalled = [](int key) {
        return Input::IsKeyPressed(key) && std::ranges::any_of(Input::KeyEvents(), [key](const KeyEvent& event) {
                   return event.kind == KeyEvent::Down && event.key == key && event.control && event.shift && event.alt;
               });
    };
    if (GameSceneManager* const scene = Managers::Scene(); scene && isCalled(kF1))
        scene->SwitchDebugMode();
    if (isCalled(kF1 + 1))
        LogView::Switch();
    if (isCalled(kF1 + 8))
        UpdateAgentResource();
}

void GameClient::OnApplicationFocus(bool focus)
{
    GameStatus& status = GameStatus::Instance();
    if (status.m_IsEnterGame)
        GameSettingParse::Instance().SaveGameGraphicsQualitySettingData();
    SettingsFile::WriteChanged(); // a phone may end the game without another frame
    Node::OnApplicationFocus(focus);
    pauseProcessMsg = !focus;
    pauseGame = !focus;
    if (focus && std::exchange(status.m_ShowPayWebView, false))
        GWebBoxMgr::Instance().CloseWebBox();
}

void GameClient::OnApplicationQuit()
{
    Node::OnApplicationQuit();
    if (CloudMode::CloudClient) {
        if (NetManager* manager = Managers::Net()) {
            manager->CloudReport(10700, "F(GameClient:OnApplicationQuit) game destroying");
            manager->CloudDisconnect();
        }
    } else {
        engine::LogInfo("Quit Game");
        ExcuteQuit();
    }
    GameApp::Instance().Release();
}

void GameClient::ExcuteQuit()
{
    engine::LogInfo("Execute Quit");
    if (GameStatus::Instance().m_HasEnterGS)
        SendExitGame();
    else
        SendLogout();
}

void GameClient::SendExitGame()
{
    protocol::ExitGSReq request;
    request.exittype = protocol::E_EXIT_EXITGS;
    if (NetModule* net = Modules::Net(); net && GameStatus::Instance().m_IsSendExitGame)
        net->Send(request);
}

void GameClient::SendLogout()
{
    GameStatus::Instance().m_IsEnterGame = false;
    NetModule* net = Modules::Net();
    if (!net || !GameStatus::Instance().m_IsSendExitGame)
        return;
    net->Send(protocol::LogoutRpt());
    net->SendDispatch();
    net->Disconnect();
}

void GameClient::OnExitGame(const protocol::ExitGSAck& ack)
{
    engine::LogInfo("ExitGSAck {} {} {}", ack.exittype, ack.errcode, ack.errmsg);
    if (ack.errcode != 0)
        engine::LogError("ExitGSAck {}", ack.errmsg);
    else if (ack.exittype != protocol::E_EXIT_LOGOUTGS)
        mCurrentUserID = 0;
}

bool GameClient::Quit(float)
{
    m_exiting = true;
    engine::World::The().RequestQuit();
    return true;
}

engine::Routine GameClient::OnQuit(float seconds)
{
    co_await engine::Seconds(seconds);
    ExcuteQuit();
}

void GameClient::ReturnLogin()
{
    LeaveGame::DoQuiteToServerSelect();
}

void GameClient::ReturnSelectRole()
{
    LeaveGame::DoQuiteToLogin();
}

void GameClient::UpdateAgentResource()
{
    UpdateAgent::Ask();
}
