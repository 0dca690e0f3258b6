#include "portal/login/logout.h"

#include "portal/app/views/dialogs.h"
#include "portal/login/login_form.h"
#include "portal/login/user_state.h"

namespace portal {

void logout()
{
    userState().clearSession();
    markLoggedInAccount(0);
}

Task<> showLogoutPrompt(std::function<void()> onSwitch)
{
    DialogText text;
    text.title = "切换账号提示";
    text.message = "无需退出，点击“换个账户”即可登录其他账户";
    text.mainText = "换个账号";
    text.secondText = "直接退出";
    DialogPicture picture;
    picture.name = "bg_change_account_top";
    picture.centred = true;
    picture.closeBelow = true;
    picture.closesOutside = true;
    const Choice choice = co_await showPictureDialog(text, picture);
    if (choice == Choice::Second) {
        logout();
        returnTo("/main_screen");
    } else if (choice == Choice::Main && onSwitch) {
        onSwitch();
    }
}

} // namespace portal
