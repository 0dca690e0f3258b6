// GUI: figures of roles.
#include "game/roles/wnd_avatar.h"
#include "game/script/api/window_arguments.h"

namespace {

template <auto Method>
ScriptMember Figure(const char* name)
{
    return Gui<Method, Forced<RDWndAvatar>>(name);
}

const GuiMembers s_avatars = {
    Member("AvatarCreate", [](Root0 parent, TextOrNil ID, int x,
                              int y) { return (new RDWndAvatar(std::string(ID), parent.window, x, y))->GetGUIID(); }),
    Figure<&RDWndAvatar::SetShowPlayerInfo>("AvatarSetInfo"),
    Figure<&RDWndAvatar::SetAvatarItemID>("AvatarSetData"),
    Figure<&RDWndAvatar::SetAvatarModelID>("AvatarSetModelData"),
    Figure<&RDWndAvatar::SetHair>("AvatarSetHair"),
    Member("AvatarSetSize",
           [](Forced<RDWndAvatar> avatar, int slot, int size) { avatar->SetAvatarSize(slot, uint16_t(size)); }),
    Figure<&RDWndAvatar::SetModel>("AvatarSetModel"),
    Figure<&RDWndAvatar::SetSelectSize>("AvatarSetSelectSize"),
    Figure<&RDWndAvatar::SetSelectPoint>("AvatarSetSelectPoint"),
    Figure<&RDWndAvatar::SetSelectDebug>("AvatarSetSelectDebug"),
    Figure<&RDWndAvatar::SetHalfBody>("AvatarSetHalfBody"),
    Figure<&RDWndAvatar::SetLayer>("AvatarSetLayer"),
    Figure<&RDWndAvatar::SetPartType>("AvatarSetPartType"),
    Figure<&RDWndAvatar::SetRotation>("AvatarSetRotation"),
    Figure<&RDWndAvatar::SetAction>("AvatarSetAction"),
    Member("AvatarAddLight", RDWndAvatar::AddLight),
    Member("AvatarDelLight", RDWndAvatar::DelLight),
};

} // namespace
