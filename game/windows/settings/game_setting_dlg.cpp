#include "game/windows/settings/game_setting_dlg.h"

#include "game/gui/controls/wnd_button.h"
#include "game/gui/gui_form_manager.h"
#include "game/gui/ui_manager.h"
#include "game/lua/game_base_bridge.h"
#include "game/session/game_status.h"
#include "game/settings/game_setting_parse.h"
#include "game/windows/settings/hot_key_set.h"
#include "game/windows/settings/setting_pages.h"
#include "game/windows/settings/user_guide_page.h"

#include <fmt/format.h>

static const bool s_knowsGameSettingDlg =
    GUIFormManager::Know<GameSettingDlg>() && GameSettingParse::RefreshPages.Fill([] {
        if (RDWndBase* const dialog = GUIFormManager::Instance().GetClass<GameSettingDlg>())
            dialog->ForEachChild([](RDWndBase& child) {
                const auto refresh = [](RDWndBase& window) {
                    if (auto* const page = dynamic_cast<SettingPage*>(&window))
                        page->Refresh();
                };
                refresh(child);
                child.ForEachChild(refresh); // pages may stand in a layer of their own
            });
    });

GameSettingDlg::GameSettingDlg(const std::string& ID) : GameWindow(ID)
{
    DoDialogOpen();
    Build();
    AddFlagsM(flg_wndBase_autoTop);
    RDWndBase* layer = GetChildM("GameSettingBaseLayer");
    if (layer) {
        layer->SetSizeM(0, 0);
        layer->SetPosM(0, 0);
    } else {
        layer = this;
    }
    for (int i = 0; i <= Graphics; ++i)
        OnChildUp(fmt::format("Page{}", i), [this, i] { ChoosePage(i); });
    OnChildUp("Close", [] { GUIFormManager::Instance().CloseClass<GameSettingDlg>(); });

    m_pages[Basic] = new GameSettingBasic(layer);
    m_pages[Protect] = new GameProtectSetting(layer);
    m_pages[Battle] = new GameBattleSetting(layer);
    if (GameBaseBridge::EnableCustomFilterMethods())
        m_pages[Item] = new GameItemSetting2(layer);
    else
        m_pages[Item] = new GameItemSetting(layer);
    m_pages[HotKeys] = new HotKeySet(layer);
    m_guide = new GameUserGuide(layer);
    m_pages[Chat] = new GameChatSetting(layer);
    m_pages[Graphics] = new GameGraphicsQualitySetting(layer);
    ChoosePage(Basic);

    // Pages are as large as the dialog, and its buttons take the presses on them, whatever was pressed before.
    for (const WndRef& page : m_pages)
        if (RDWndBase* const window = page.Get())
            window->RemoveFlagsM(flg_wndBase_autoTop);
    m_guide.Get()->RemoveFlagsM(flg_wndBase_autoTop);
    ForEachChild([](RDWndBase& child) {
        if (dynamic_cast<RDWndButton*>(&child))
            UIManager::The().MoveCtrlToParentTop(child);
    });
}

void GameSettingDlg::ChoosePage(int chosen)
{
    for (int i = 0; i < PageCount; ++i) {
        if (auto* const tab = Part<RDWndButton>(fmt::format("Page{}", i)))
            tab->SetIsActivePageBtn(i == chosen);
        if (RDWndBase* const page = m_pages[size_t(i)].Get())
            page->SetVisibleM(i == chosen);
    }
    if (RDWndBase* const guide = m_guide.Get())
        guide->SetVisibleM(false);
    // There the Tab key is one to bind.
    GameStatus::Instance().m_IsEditHotKey = chosen == HotKeys;
    UIManager::The().m_TabEnble = chosen != HotKeys;
}

void GameSettingDlg::OnDestroy()
{
    DoDialogClose();
    GameWindow::OnDestroy();
}
