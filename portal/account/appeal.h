// The way back into an account that its owner can't enter: rules, form, proof of a phone, result. Each page takes the
// place of the one before.
#pragma once

#include "portal/account/sms_code.h"
#include "portal/api/endpoints/account.h"
#include "portal/app/core/router.h"
#include "portal/app/views/form_page.h"

namespace portal {

// What the form hands in. The four wishes are "1" or "".
MODEL(AppealBody, (Text, userName), (Text, trueName), (Text, idCard), (Text, mobile), (Text, description), (Text, path),
      (Text, clearMobile), (Text, clearEmail), (Text, clearSecret), (Text, resetPassword), (List<Text>, rechargePics))

// For the help page: shows an appeal that is under way, or begins one.
Task<> startAppeal();

class AppealStatementLogic : public FormPageLogic {
    Q_OBJECT
    Q_PROPERTY(bool asksAccount READ asksAccount NOTIFY changed) // the second step, for users who are logged out
    Q_PROPERTY(bool agreed READ agreed NOTIFY changed)
    Q_PROPERTY(QString buttonText READ buttonText NOTIFY changed)
    Q_PROPERTY(bool mayStart READ mayStart NOTIFY changed)
public:
    void onInit() override;

    bool asksAccount() const { return m_asksAccount; }
    bool agreed() const { return m_agreed; }
    QString buttonText() const;
    bool mayStart() const { return m_secondsLeft == 0 && m_agreed; }

    Q_INVOKABLE void toggleAgreed();
    Q_INVOKABLE void openAgreement();
    Q_INVOKABLE void start(const QString& account);

signals:
    void changed();

private:
    Task<> check(QString account);

    bool m_asksAccount = false;
    bool m_agreed = false;
    int m_secondsLeft = 5;
    Timer m_countdown;
};

class AppealFormLogic : public FormPageLogic {
    Q_OBJECT
    Q_PROPERTY(QVariantMap user READ user NOTIFY userChanged)
    Q_PROPERTY(QVariantList options READ options NOTIFY optionsChanged) // {label, allowed, chosen}
    Q_PROPERTY(bool complete READ complete NOTIFY optionsChanged)       // but for what is typed
    Q_PROPERTY(QObject* idPhoto READ idPhoto CONSTANT)
    Q_PROPERTY(QObject* recharges READ recharges CONSTANT)
public:
    explicit AppealFormLogic(const Arguments& arguments);
    void onInit() override;
    void onReady() override;

    QVariantMap user() const { return toMap(m_user.value_or(AppealUserInfo())); }
    QVariantList options() const;
    bool complete() const { return !m_chosen.isEmpty() && !m_idPhoto->files().isEmpty(); }
    QObject* idPhoto() const { return m_idPhoto.get(); }
    QObject* recharges() const { return m_recharges.get(); }

    Q_INVOKABLE void toggleOption(int index);
    Q_INVOKABLE void showExample();
    Q_INVOKABLE void hand(const QString& name, const QString& idCard, const QString& phone, const QString& remark);

signals:
    void userChanged();
    void optionsChanged();

private:
    QString fault(const AppealBody& body) const;
    Task<> upload(AppealBody body);

    QString m_userText;
    std::optional<AppealUserInfo> m_user;
    QList<int> m_chosen;
    std::shared_ptr<PictureRow> m_idPhoto = std::make_shared<PictureRow>(1);
    std::shared_ptr<PictureRow> m_recharges = std::make_shared<PictureRow>(3);
};

class AppealVerifyLogic : public FormPageLogic {
    Q_OBJECT
    Q_PROPERTY(QString phone READ phone CONSTANT)
    Q_PROPERTY(QObject* code READ code CONSTANT)
public:
    explicit AppealVerifyLogic(AppealBody body) : m_body(std::move(body)) {}

    QString phone() const { return m_body.mobile.value_or(""); }
    QObject* code() { return &m_code; }

    Q_INVOKABLE void sendCode();
    Q_INVOKABLE void hand(const QString& code);

signals:
    void sent();

private:
    Task<> requestCode();
    Task<> file(QString code);

    AppealBody m_body;
    SmsCode m_code{"发送验证码", "获取验证码"};
};

class AppealResultLogic : public PageLogic {
    Q_OBJECT
    Q_PROPERTY(bool inReview MEMBER m_inReview CONSTANT)
    Q_PROPERTY(QString number MEMBER m_number CONSTANT)
    Q_PROPERTY(QString site MEMBER m_site CONSTANT) // where its progress can be followed
    Q_PROPERTY(QString address MEMBER m_address CONSTANT)
public:
    explicit AppealResultLogic(const Arguments& arguments);

    Q_INVOKABLE void copy(const QString& text);
    Q_INVOKABLE void leave();

private:
    bool m_inReview;
    QString m_number, m_site, m_address;
};

} // namespace portal
