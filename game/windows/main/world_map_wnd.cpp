// The world: a picture for each map, where it lies. A tap opens the big map on it.
#include "game/data/map_tables.h"
#include "game/gui/controls/game_window.h"
#include "game/gui/controls/wnd_button.h"
#include "game/gui/gui_form_manager.h"
#include "game/lua/lua_gui_manager.h"
#include "game/windows/main/big_map_window.h"

#include <fmt/format.h>

namespace {

class WorldMapWnd : public GameWindow {
public:
    explicit WorldMapWnd(const std::string& ID) : GameWindow(ID)
    {
        Build();
        ModifyWndProperty(this, WndClosesByEsc | WndMovable);
        if (LuaGUIManager::Instance().RDIsFileExist(ID + ".lay", false)) // a script places it itself
            SetPosM(86, 78);
        for (const auto& [id, icon] : WorldIconDBMgr::Instance().Data()) {
            auto* button = new RDWndButton(fmt::format("WorldMapBtn{}", id), this, icon->Icon, int(icon->PosX),
                                           int(icon->PosY), RD_INT_INF, RD_INT_INF);
            button->SetOnLButtonClick([this, map = icon->KeyName](EventDataD&) { Show(map); });
        }
        OnChildClick("CloseBtn", [this] { CloseM(); });
    }

private:
    void Show(const std::string& map)
    {
        if (BigMapWindow* window = BigMapWindow::Open())
            window->UpdateBigMapUI(map);
        CloseM();
    }
};

const bool s_knowsWorldMapWnd = GUIFormManager::Know<WorldMapWnd>();

} // namespace
