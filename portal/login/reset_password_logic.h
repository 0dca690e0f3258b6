// A new password for an account whose phone proves its owner.
#pragma once

#include "portal/login/login_form.h"

namespace portal {

class ResetPasswordLogic : public LoginFormLogic {
    Q_OBJECT
    Q_PROPERTY(QString account MEMBER m_account CONSTANT)
public:
    explicit ResetPasswordLogic(const Arguments& arguments)
        : m_account(arguments.value<QString>("username")), m_sourceScreen(arguments.value<QString>("sourceScreen"))
    {
    }
    void onInit() override { useCaptcha(CaptchaPurpose::RESET_PASSWORD); }

    Q_INVOKABLE void change(const QString& code, const QString& password);

private:
    Task<> ask(QString code, QString password);

    const QString m_account;
    const QString m_sourceScreen;
};

} // namespace portal
