// GUI: figures of roles.
#include "game/roles/wnd_avatar.h"
#include "game/script/api/window_arguments.h"

namespace {

const GuiMembers s_avatars = {
    Member("AvatarCreate", [](Root0 parent, TextOrNil ID, int x,
                              int y) { return (new RDWndAvatar(std::string(ID), parent.window, x, y))->GetGUIID(); }),
    Gui<&RDWndAvatar::SetShowPlayerInfo>("AvatarSetInfo"),
    Gui<&RDWndAvatar::SetAvatarItemID>("AvatarSetData"),
    Gui<&RDWndAvatar::SetAvatarModelID>("AvatarSetModelData"),
    Gui<&RDWndAvatar::SetHair>("AvatarSetHair"),
    Member("AvatarSetSize",
           [](Wnd<RDWndAvatar> avatar, int slot, int size) { avatar->SetAvatarSize(slot, uint16_t(size)); }),
    Gui<&RDWndAvatar::SetModel>("AvatarSetModel"),
    Gui<&RDWndAvatar::SetSelectSize>("AvatarSetSelectSize"),
    Gui<&RDWndAvatar::SetSelectPoint>("AvatarSetSelectPoint"),
    Gui<&RDWndAvatar::SetSelectDebug>("AvatarSetSelectDebug"),
    Gui<&RDWndAvatar::SetHalfBody>("AvatarSetHalfBody"),
    Gui<&RDWndAvatar::SetLayer>("AvatarSetLayer"),
    Gui<&RDWndAvatar::SetPartType>("AvatarSetPartType"),
    Gui<&RDWndAvatar::SetRotation>("AvatarSetRotation"),
    Gui<&RDWndAvatar::SetAction>("AvatarSetAction"),
    Member("AvatarAddLight", RDWndAvatar::AddLight),
    Member("AvatarDelLight", RDWndAvatar::DelLight),
};

} // namespace
