// UI: the current window as a button, an image or a check box.
#include "game/gui/controls/wnd_button.h"
#include "game/gui/controls/wnd_check.h"
#include "game/gui/controls/wnd_image.h"
#include "game/script/api/window_arguments.h"

namespace {

const UiMembers s_buttons = {
    Ui<&RDWndBase::SetImageID>("Lua_ButtonSetImageID"),
    Ui<&RDWndButton::SetButtonDownTextPosChange>("Lua_ButtonSetIsTextPosChange"),
};

const UiMembers s_images = {
    Ui<&RDWndBase::SetImageID>("Lua_ImageSetImageID"),
    Member("Lua_ImageSetAroundImage",
           [](Cur<RDWndImage> image, uint32_t leftUp, uint32_t rightUp, uint32_t leftDown, uint32_t rightDown,
              uint32_t mid, uint32_t up, uint32_t down, uint32_t left, uint32_t right) {
               image->SetAroundImage(leftUp, rightUp, leftDown, rightDown, mid, up, down, left, right);
               return true;
           }),
    Member("Lua_ImageSetAnimateEnable",
           [](Cur<RDWndImage> image, bool on, uint32_t speed) {
               image->SetAnimateEnable(on, int(speed));
               return true;
           }),
    Member("Lua_ImageSetAnimate",
           [](Cur<RDWndImage> image, uint32_t speed, int cycles, std::string callback) {
               image->SetAnimateEnable(true, int(speed), cycles, std::move(callback));
               return true;
           }),
};

const UiMembers s_checks = {
    Ui<&RDWndCheck::SetCheckM>("Lua_CheckSetCheck"),
    Ui<&RDWndCheck::GetCheckM>("Lua_CheckGetCheck"),
    Ui<&RDWndCheck::SetText>("Lua_CheckSetText"),
    Ui<&RDWndCheck::SetImageID>("Lua_CheckSetImageID"),
    Ui<&RDWndCheck::SetAutoChange>("Lua_CheckSetAutoChange"),
};

} // namespace
