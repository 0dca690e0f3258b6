// The stick's player: the role in the world.
#include "game/player/player_self.h"
#include "game/scene/main_camera.h"
#include "game/settings/game_setting_parse.h"
#include "game/windows/main/rocker_wnd.h"

namespace {

bool BasicSetting(int index)
{
    return GameSettingParse::Instance().GetSwitch(index).value_or(false);
}

const bool s_filled = StickPlayer::IsThere.Fill([] {
    return PlayerSelf::Get() != nullptr;
}) && StickPlayer::EnableController.Fill([] {
    if (PlayerSelf* const self = PlayerSelf::Get())
        self->EnableController();
}) && StickPlayer::ClearAttacObj.Fill([] {
    if (PlayerSelf* const self = PlayerSelf::Get())
        self->ClearAttacObj();
}) && StickPlayer::CameraYaw.Fill([] { return MainCamera::Current() ? MainCamera::Current()->RotY() : 0.f; }) &&
                      StickPlayer::BasicSetting.Fill(BasicSetting);

} // namespace
