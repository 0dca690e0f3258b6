// Friends who come by the user's invitation bring points: the page about it, the code of a friend, and the card to
// send.
#pragma once

#include "portal/api/endpoints/social.h"
#include "portal/app/core/page_logic.h"

#include <QImage>
#include <QPointer>
#include <QQuickItem>

namespace portal {

class InviteMakeMoneyLogic : public PageLogic {
    Q_OBJECT
    Q_PROPERTY(QVariantMap invite READ invite NOTIFY changed) // an InviteData
    Q_PROPERTY(bool takesCode READ takesCode NOTIFY changed)  // a new user may name who invited him
    Q_PROPERTY(QStringList rules READ rules CONSTANT)         // before, the sentence that counts, after
public:
    void onInit() override;
    void onReady() override;

    Q_INVOKABLE void load();
    QVariantMap invite() const { return toMap(m_invite.value_or(InviteData())); }
    bool takesCode() const;
    static QStringList rules();

    Q_INVOKABLE void copyCode();
    Q_INVOKABLE void copyLink();
    Q_INVOKABLE void enterCode();
    Q_INVOKABLE void showCards();

signals:
    void changed();

private:
    Task<> ask();
    Task<> askAgain();
    Task<> copyAddress();
    Task<> askForCode();
    Task<> openCards();

    std::optional<InviteData> m_invite;
    Newest m_loads;
};

// The code of the friend who invited. Closes with true once the backend took it.
class InviteCodeLogic : public PageLogic {
    Q_OBJECT
public:
    // What a code may be made of, as far as the text is one.
    Q_INVOKABLE static QString clean(const QString& text);
    Q_INVOKABLE void bind(const QString& code);

private:
    Task<> ask(QString code);
};

// Three cards to choose from; the one that shows is saved.
class InviteShareImageLogic : public PageLogic {
    Q_OBJECT
    Q_PROPERTY(QString user MEMBER m_user CONSTANT)
    Q_PROPERTY(QString code MEMBER m_code CONSTANT)
    Q_PROPERTY(QString qrCode MEMBER m_qrCode CONSTANT)
    Q_PROPERTY(QImage icon MEMBER m_icon NOTIFY iconChanged) // of the app; null until the host has given it
public:
    InviteShareImageLogic(const InviteQrCode& card, const QString& code);
    void onReady() override;

    Q_INVOKABLE void save(QQuickItem* card);

signals:
    void iconChanged();

private:
    Task<> start();

    QString m_user, m_code, m_qrCode;
    QImage m_icon;
};

} // namespace portal
