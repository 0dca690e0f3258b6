#include "portal/login/wechat_phone_logic.h"

#include "portal/app/core/app_context.h"

namespace portal {

void WechatPhoneLogic::associate(const QString& phone, const QString& code)
{
    submit([this, phone, code] { return ask(phone, code); });
}

Task<> WechatPhoneLogic::ask(QString phone, QString code)
{
    LoginReqVO request = newLoginRequest();
    request.cellphone = phone;
    request.verycode = code;
    request.authId = m_authId;
    const Body body = loginBody(request);
    LoginDone done;
    done.type = LoginType::Captcha;
    done.user = co_await requestLogin(ep::wechatAssociatedMobilePhone, body);
    const bool isDone = co_await finishLogin(done);
    if (!isDone)
        throw Failure("the backend named no user");
    showToast("登录成功");
    if (!closed())
        returnTo(m_sourceScreen);
}

void showWechatPhonePage(const QString& sourceScreen, std::optional<Num> authId)
{
    router().show("login/WechatPhonePage.qml", std::make_shared<WechatPhoneLogic>(sourceScreen, authId));
}

} // namespace portal
