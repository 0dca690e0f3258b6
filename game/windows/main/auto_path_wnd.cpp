// Tells that the player's role walks or fights by itself. On the way to a quest a button takes it there at once.
#include "game/gui/hud.h"
#include "game/player/player_controls.h"
#include "game/windows/main/hud_window.h"

namespace {

class AutoPathWnd : public HudWindow {
public:
    AutoPathWnd(const std::string& ID, RDWndBase* parent) : HudWindow(ID, parent)
    {
        Build("AutoPathWnd");
        OnChildClick("FlyShoes", [] { PlayerControls::FlyToAutoMoveEnd(); });
        SetVisibleM(false);
    }

    void UpDatedataM() override
    {
        const bool fights = PlayerControls::IsAutoAttac();
        const PlayerControls::Way way = PlayerControls::GetAutoMove();
        const bool isBusy = fights || way != PlayerControls::None;
        if (GetVisibleM() != isBusy)
            SetVisibleM(isBusy);
        ShowChild("FlyShoes", !fights && way == PlayerControls::ToQuest);
        if (auto* effect = Part<RDWndImage>("EffectImage"); effect && isBusy) {
            constexpr int64_t kWalks = 3030930000, kFights = 3020050000;
            const int64_t own = GetUserData(fights ? 1 : 0);
            const int64_t picture = own ? own : fights ? kFights : kWalks;
            if (effect->GetImageID() != picture)
                effect->SetImageID(picture);
        }
        RDWndBase::UpDatedataM();
    }
};

HUD_PART(AutoPathWnd);

} // namespace
