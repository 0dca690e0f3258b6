// A messenger account that logs in for the first time proves a phone number, whose account it then opens.
#pragma once

#include "portal/login/login_form.h"

namespace portal {

class WechatPhoneLogic : public LoginFormLogic {
    Q_OBJECT
public:
    WechatPhoneLogic(const QString& sourceScreen, std::optional<Num> authId)
        : m_sourceScreen(sourceScreen), m_authId(authId)
    {
    }
    void onInit() override { useCaptcha(CaptchaPurpose::BIND_PHONE); }

    Q_INVOKABLE void associate(const QString& phone, const QString& code);

private:
    Task<> ask(QString phone, QString code);

    const QString m_sourceScreen;
    const std::optional<Num> m_authId;
};

void showWechatPhonePage(const QString& sourceScreen, std::optional<Num> authId);

} // namespace portal
