#include "portal/login/real_name_prompt.h"

#include "portal/app/core/app_context.h"
#include "portal/app/views/dialogs.h"
#include "portal/login/account_risk.h"
#include "portal/login/user_data.h"
#include "portal/login/user_state.h"

namespace portal {

Task<> refreshRealName()
{
    constexpr Num verified = 1;
    const auto& known = userState().realNameResult;
    if (!userState().isLoggedIn() || (known && known->code == verified))
        co_return;
    std::exception_ptr fault;
    try {
        co_await askRealName();
    } catch (const std::exception&) {
        fault = std::current_exception();
    }
    if (fault && !known)
        std::rethrow_exception(fault);
}

Task<bool> showRealNameAuthDialogIfNeeded(std::function<void()> authenticate)
{
    if (!userState().isLoggedIn() || !needsRealNameAuth())
        co_return false;
    constexpr int pauseMs = 300; // the page below is still moving in
    co_await app().clock.pause(pauseMs);
    DialogText text;
    text.title = "实名认证提示";
    text.message = "亲爱的玩家，您好！\n根据《国家新闻出版署关于进一步严格管理切实防止未成年人沉迷网络游戏的通知》，"
                   "所有用户必须使用真实有效身份信息进行游戏账号注册并登录网络游戏。\n请您完成实名认证后再进入游戏。";
    text.mainText = "立即实名";
    text.secondText = "稍后实名";
    DialogPicture picture;
    picture.name = "real_name_auth_dialog_title";
    const Choice choice = co_await showPictureDialog(text, picture);
    userState().realNamePromptPending = false;
    if (choice == Choice::Main)
        authenticate ? authenticate() : router().open("/real_name_auth_screen");
    co_return true;
}

Task<> showRealNamePromptOnce(std::function<void()> authenticate)
{
    // While nothing is known of the name there is nothing to ask for.
    if (userState().realNameResult && std::exchange(userState().realNamePromptPending, false))
        co_await showRealNameAuthDialogIfNeeded(std::move(authenticate));
}

} // namespace portal
