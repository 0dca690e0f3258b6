// The login page: by SMS code, by password, and the ways that lead on from here.
#pragma once

#include "portal/login/login_form.h"

namespace portal {

class LoginLogic : public LoginFormLogic {
    Q_OBJECT
    Q_PROPERTY(bool smsMode READ smsMode NOTIFY modeChanged)
    Q_PROPERTY(QString account READ account NOTIFY modeChanged) // for the first field of the form
    Q_PROPERTY(bool showOtherWays READ showOtherWays CONSTANT)
    Q_PROPERTY(bool showTouristLogin MEMBER m_showTouristLogin CONSTANT)
    Q_PROPERTY(bool hasOneKey READ hasOneKey CONSTANT)
    Q_PROPERTY(bool hasWechat READ hasWechat CONSTANT)
public:
    explicit LoginLogic(const Arguments& arguments);

    void onInit() override;
    void onReady() override;
    void onClose() override;

    bool smsMode() const { return m_smsMode; }
    QString account() const { return m_account; }
    bool showOtherWays() const;
    bool hasOneKey() const;
    bool hasWechat() const;

    // To the other form, which takes over what was typed into the first field.
    Q_INVOKABLE void switchMode(const QString& typed);
    Q_INVOKABLE void loginByCode(const QString& phone, const QString& code);
    Q_INVOKABLE void loginByPassword(const QString& account, const QString& password);
    Q_INVOKABLE void loginByOneKey();
    Q_INVOKABLE void loginByWechat();
    Q_INVOKABLE void loginAsGuest();
    Q_INVOKABLE void openRegistration();
    Q_INVOKABLE void forgotPassword(const QString& account);

signals:
    void modeChanged();

private:
    Task<> askCode(QString phone, QString code);
    Task<> askPassword(QString account, QString password);
    Task<> findAccount(QString account);
    Task<> tryOneKey();
    Task<> runOneKey(bool tellsFaults);
    Task<> startWechat();
    Task<> onWechatAuthorized(QVariantMap answer);
    Task<> completeLogin(LoginDone done);

    const QString m_sourceScreen;
    const bool m_askRealName;
    const bool m_showTouristLogin;
    bool m_smsMode;
    bool m_asksWechat = false; // the messenger's answer is awaited
    QString m_account;
};

} // namespace portal
