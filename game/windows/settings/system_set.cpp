#include "game/windows/settings/system_set.h"

#include "game/gui/app_delegate.h"
#include "game/gui/controls/wnd_check.h"
#include "game/gui/controls/wnd_combo_box.h"
#include "game/gui/gui_form_manager.h"
#include "game/login/leave_game.h"
#include "game/lua/lua_manager.h"
#include "game/player/game_proc.h"
#include "game/session/game_status.h"
#include "game/session/start_setting.h"
#include "game/settings/game_setting_parse.h"
#include "game/windows/settings/audio_set.h"
#include "game/windows/settings/game_setting_dlg.h"

#include <fmt/format.h>

static const bool s_knowsSystemSet = GUIFormManager::Know<SystemSet>() && GameProc::OpenSystemMenu.Fill([] {
    GUIFormManager::Instance().ShowClass<SystemSet>();
});

static void ShowSettings(int page = GameSettingDlg::Basic)
{
    GUIFormManager::Instance().ShowClass<GameSettingDlg>();
    if (GameSettingDlg* const dialog = GUIFormManager::Instance().GetClass<GameSettingDlg>()) {
        dialog->ChoosePage(page);
        dialog->BringTopM(); // over the window whose button was pressed
    }
}

// ---- The menu

SystemSet::SystemSet(const std::string& ID) : GameWindow(ID)
{
    DoDialogOpen();
    Build();
    ModifyWndProperty(this, WndClosesByEsc | WndMovable);
    AddFlagsM(flg_wndBase_autoTop);
    for (const char* const name : {"BackGame", "Close"})
        OnChildUp(name, [] { GUIFormManager::Instance().CloseClass<SystemSet>(); });
    OnChildUp("GameSet", [] { ShowSettings(); });
    OnChildUp("GraphicSet", [this] {
        if (!GetChildM("VedioSet"))
            new VedioSet(this);
    });
    OnChildUp("SoundSet", [this] {
        if (!GetChildM("AudioSet"))
            new AudioSet(this);
    });
    OnChildUp("HotKeySet", [] { ShowSettings(GameSettingDlg::HotKeys); });
    OnChildUp("QiuteGame", [] { LeaveGame::QuiteGame(); });
}

void SystemSet::OnDestroy()
{
    DoDialogClose();
    GameWindow::OnDestroy();
}

// ---- The screen

VedioSet::VedioSet(RDWndBase* parent) : GameWindow("VedioSet", parent)
{
    Build();
    ModifyWndProperty(this, WndClosesByEsc | WndMovable);
    AddFlagsM(flg_wndBase_autoTop);
    PrepareSizes();
    const GameStartSetting& start = GameSettingParse::Instance().GetGameStartSetting();
    Show(start.m_ScreenSizeIndex, start.m_IsFullScreen, start.m_UseSkinFrame);
    for (const char* const name : {"Cancle", "Close"})
        OnChildUp(name, [this] { CloseM(); });
    OnChildUp("OK", [this] {
        Store();
        CloseM();
    });
    OnChildUp("Reset", [this] { Show(GameStatus::Instance().m_DefaultScreenSizeIndex, false, true); });
    OnChildUp("GraphicsQualitySet", [] { ShowSettings(GameSettingDlg::Graphics); });
}

void VedioSet::PrepareSizes()
{
    auto* const sizes = Part<RDWndComboBox>("ScreenSize");
    if (!sizes)
        return;
    for (size_t i = 0; i + 1 < AppDelegate::SCREEN_SIZE.size(); ++i)
        sizes->AddString(fmt::format("{} × {}", AppDelegate::SCREEN_SIZE[i].x, AppDelegate::SCREEN_SIZE[i].y),
                         uint32_t(i));
    sizes->AddString("桌面分辨率", uint32_t(AppDelegate::SCREEN_SIZE.size() - 1));
}

void VedioSet::Show(int size, bool isFullScreen, bool usesSkinFrame)
{
    if (auto* const sizes = Part<RDWndComboBox>("ScreenSize"))
        sizes->SetCurSelect(size);
    if (auto* const box = Part<RDWndCheck>("WindowStyle"))
        box->SetCheckM(isFullScreen);
    if (auto* const box = Part<RDWndCheck>("SkinFrame"))
        box->SetCheckM(usesSkinFrame);
}

void VedioSet::Store()
{
    const auto* const sizes = Part<RDWndComboBox>("ScreenSize");
    if (!sizes)
        return;
    GameStartSetting& start = GameSettingParse::Instance().GetGameStartSetting();
    const auto* const style = Part<RDWndCheck>("WindowStyle");
    if (style) {
        start.m_IsFullScreen = style->GetCheckM();
        start.m_ScreenSizeIndex = sizes->GetCurSelect();
    }
    if (const auto* const frame = Part<RDWndCheck>("SkinFrame"))
        start.m_UseSkinFrame = frame->GetCheckM();
    GameSettingParse::Instance().SaveGameStartSetting();
    if (style && !LuaManager::Instance().GetLuaGlobal("LockScreenResolution", false))
        AppDelegate::Init();
}
