#include "game/windows/main/game_main_interface.h"

#include "game/base/not_built.h"
#include "game/gui/gui_calls.h"
#include "game/gui/gui_form_manager.h"
#include "game/gui/rd_canvas.h"
#include "game/gui/ui_manager.h"

#include <iterator>

namespace {

const bool s_opens =
    GuiCalls::OpenMainInterface.Fill([] { GUIFormManager::Instance().ShowClass<GameMainInterface>(); });

// Centred parts have no place of their own across the screen; those at the bottom count from there.
struct Part {
    const char *ID, *kind;
    int x, y;
    bool isCentred = false, isAtBottom = false;
};
constexpr Part Parts[] = {
    {"ChatWindowEXHide", "ChatWindowEXHide", 163, -230, false, true},
    {"SysAnnWindow0", "DanmakuWindow", 0, 150},
    {"SysAnnWindow1", "DanmakuWindow", 0, 220},
    {"SysAnnWindow2", "DanmakuWindow", 0, 185},
    {"SysAnnWindow3", "DanmakuWindow", 0, 255},
    {"SysAnnWindow4", "DanmakuWindow", 0, 320},
    {"SysAnnWindow5", "DanmakuWindow", 0, 290},
    {"SysAnnWindow6", "DanmakuWindow", 0, 360},
    {"SysAnnWindow7", "DanmakuWindow", 0, 400},
    {"ActAnnRollWindow", "ActAnnRollWindow", 0, 130, true},
    {"SpeakerWindow", "SpeakerWindow", 0, 130, true},
    {"SysAnnWindow", "SysAnnWindow", 0, 2, true},
    {"AnnPlayWnd", "AnnPlayWnd", 900, -450, false, true},
    {"AnnReplayWnd", "AnnReplayWnd", 1100, -400, false, true},
    {"ChatWindow", "ChatWindow", 163, -139, false, true},
};

} // namespace

GameMainInterface::GameMainInterface(const std::string& ID) : RDWndBase(ID, UIManager::The().GetDeskTopM())
{
    Hud::SetInterface(this);
    for (const Part& part : Parts)
        if (const Hud::Part* made = Hud::FindPart(part.kind))
            made->make(part.ID, this);
    NotBuilt("the main interface beside the chat");
    Place();
}

void GameMainInterface::Place()
{
    const RDSize room = GetParentM()->GetSizeM();
    for (const Part& part : Parts)
        if (RDWndBase* window = FindChildM(part.ID))
            window->SetPosM(part.isCentred ? (room.cx - window->GetSizeM().cx) / 2 : part.x,
                            part.isAtBottom ? room.cy + part.y : part.y);
}

bool GameMainInterface::OnSizeChangeParentM(RDWndBase* window)
{
    Place();
    return RDWndBase::OnSizeChangeParentM(window);
}
