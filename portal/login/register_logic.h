// The registration page: an account by phone number and code, or by name and password.
#pragma once

#include "portal/login/login_form.h"

namespace portal {

class RegisterViewLogic : public LoginFormLogic {
    Q_OBJECT
    Q_PROPERTY(bool phoneMode READ phoneMode NOTIFY modeChanged)
public:
    explicit RegisterViewLogic(const Arguments& arguments) : m_sourceScreen(arguments.value<QString>("sourceScreen")) {}
    void onInit() override { useCaptcha(CaptchaPurpose::REGISTER); }

    bool phoneMode() const { return m_phoneMode; }

    Q_INVOKABLE void switchMode();
    Q_INVOKABLE void registerPhone(const QString& phone, const QString& code);
    Q_INVOKABLE void registerName(const QString& account, const QString& password, const QString& again);

signals:
    void modeChanged();

private:
    Task<> askPhone(QString phone, QString code);
    Task<std::optional<LoginEntity>> registerOnce(QString account, QString password, QString again);
    Task<> askName(QString account, QString password, QString again);
    Task<> completeLogin(LoginDone done);

    const QString m_sourceScreen;
    bool m_phoneMode = true;
    std::pair<QString, QString> m_unanswered; // the account and password whose registration got no answer
};

} // namespace portal
