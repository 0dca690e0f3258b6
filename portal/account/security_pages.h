// Phone and password of the account: both change only with a code that the phone got.
#pragma once

#include "portal/account/sms_code.h"
#include "portal/app/core/router.h"
#include "portal/app/views/form_page.h"

namespace portal {

// A phone can't be unbound before the account has a password: it would be the only way back in.
Task<> askForPassword();

// Binds a phone, or removes the bound one.
class BindPhoneLogic : public FormPageLogic {
    Q_OBJECT
    Q_PROPERTY(bool binds MEMBER m_binds CONSTANT)
    Q_PROPERTY(QString boundPhone READ boundPhone CONSTANT)
    Q_PROPERTY(QObject* code READ code CONSTANT)
public:
    explicit BindPhoneLogic(const Arguments& arguments);
    void onClose() override;

    QString boundPhone() const;
    QObject* code() { return &m_code; }

    Q_INVOKABLE void sendCode(const QString& phone);
    Q_INVOKABLE void change(const QString& phone, const QString& code);

private:
    Task<> requestCode(QString phone);
    Task<> ask(QString phone, QString code);

    bool m_binds;
    bool m_mayBeDone = false; // an answer was lost: then the account's bindings tell
    SmsCode m_code{"获取验证码", "获取验证码"};
};

// The user's phone that the identity is proved with.
class IdentityCheckLogic : public PageLogic {
    Q_OBJECT
    Q_PROPERTY(QString boundPhone READ boundPhone CONSTANT)
public:
    QString boundPhone() const;
};

// A new password in two steps: the code, then the password. Afterwards the user has to log in anew.
class ResetLoginPasswordLogic : public FormPageLogic {
    Q_OBJECT
    Q_PROPERTY(QString boundPhone READ boundPhone CONSTANT)
    Q_PROPERTY(bool proved READ proved NOTIFY provedChanged)
    Q_PROPERTY(QObject* code READ code CONSTANT)
public:
    void onReady() override { sendCode(); }

    QString boundPhone() const;
    bool proved() const { return m_proved; }
    QObject* code() { return &m_code; }

    Q_INVOKABLE void resend();
    Q_INVOKABLE void prove(const QString& code);
    Q_INVOKABLE void change(const QString& password);

signals:
    void provedChanged();
    void sent();

private:
    void sendCode();
    Task<> requestCode();
    Task<> check(QString code);
    Task<> ask(QString password);
    Task<> tellLogout();

    bool m_proved = false;
    bool m_mayBeDone = false; // an answer was lost: then the new password tells, since the code is good only once
    QString m_typedCode;
    SmsCode m_code{"", "重新发送", SmsCode::Own};
};

} // namespace portal
