#include "game/player/player_controls.h"

#include "game/player/player_self.h"

void PlayerControls::WalkTo(Tile tile, int person)
{
    constexpr int BesideSomeone = 2;
    PlayerSelf* const self = PlayerSelf::Get();
    if (!self)
        return;
    if (IsAutoAttac && IsAutoAttac())
        SetAutoAttac(false);
    if (ResetAutoQuestState)
        ResetAutoQuestState();
    if (SetAutoMove)
        SetAutoMove(tile, person);
    else
        self->PushMoveCommand(tile, person >= 0 ? BesideSomeone : 0);
}
