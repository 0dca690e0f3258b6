// The documents that the user agrees to, and the pages about this app.
#pragma once

#include "portal/app/core/router.h"

namespace portal {

// Where a document for both modes lies: the configured address with the mode in its query, or the mode's own default.
QString themedUrl(const QString& configured, const QString& darkDefault, const QString& lightDefault);

// One of the eight agreements, by its number.
class ProtocolLogic : public PageLogic {
    Q_OBJECT
    Q_PROPERTY(QString title MEMBER m_title CONSTANT)
    Q_PROPERTY(QString url MEMBER m_url CONSTANT)
public:
    explicit ProtocolLogic(const Arguments& arguments);

private:
    QString m_title;
    QString m_url;
};

class AboutLogic : public PageLogic {
    Q_OBJECT
    Q_PROPERTY(QString logo READ logo CONSTANT)
    Q_PROPERTY(QString versionText READ versionText CONSTANT)
    Q_PROPERTY(QString deviceText READ deviceText NOTIFY deviceTextChanged)
    Q_PROPERTY(QStringList records READ records CONSTANT) // of the publisher, a line each
    Q_PROPERTY(QString icpText READ icpText CONSTANT)
public:
    QString logo() const;
    QString versionText() const;
    QString deviceText() const;
    QStringList records() const;
    QString icpText() const;

    // Each third tap shows or hides the device's id, for people who help.
    Q_INVOKABLE void tap();
    Q_INVOKABLE void openAgreement(int index);
    Q_INVOKABLE void openIcpLookup();

signals:
    void deviceTextChanged();

private:
    int m_taps = 0;
    bool m_showsDevice = false;
};

class ContactLogic : public PageLogic {
    Q_OBJECT
    Q_PROPERTY(QVariantList contacts READ contacts CONSTANT) // {label, value}
public:
    QVariantList contacts() const;
    Q_INVOKABLE void copy(const QString& value);
};

class PermissionLogic : public PageLogic {
    Q_OBJECT
    Q_PROPERTY(QVariantList states READ states NOTIFY statesChanged) // true, false, or null while nobody knows
public:
    void onReady() override;
    QVariantList states() const { return m_states; }
    Q_INVOKABLE void openSystemSettings();

signals:
    void statesChanged();

private:
    Task<> askHost();

    QVariantList m_states{{}, {}, {}, {}};
};

} // namespace portal
