// The settings: profile, colours, cache, versions, and the way out of the account.
#pragma once

#include "portal/app/core/router.h"

namespace portal {

class SettingLogic : public PageLogic {
    Q_OBJECT
    Q_PROPERTY(bool profileRisk READ profileRisk NOTIFY userChanged)
    Q_PROPERTY(bool switchesTheme READ switchesTheme CONSTANT)
    Q_PROPERTY(QString themeText READ themeText NOTIFY themeChanged)
    Q_PROPERTY(QString cacheText READ cacheText NOTIFY cacheChanged)
    Q_PROPERTY(QString playerGroup READ playerGroup CONSTANT) // "" where there is none
    Q_PROPERTY(QString versionText READ versionText CONSTANT)
    Q_PROPERTY(bool hasNewVersion READ hasNewVersion CONSTANT)
    Q_PROPERTY(bool hasOfficialAccount READ hasOfficialAccount CONSTANT)
public:
    void onInit() override;
    void onReady() override;

    bool profileRisk() const;
    bool switchesTheme() const;
    QString themeText() const;
    QString cacheText() const;
    QString playerGroup() const;
    QString versionText() const;
    bool hasNewVersion() const;
    bool hasOfficialAccount() const;

    Q_INVOKABLE void toggleTheme();
    Q_INVOKABLE void clearCache();
    Q_INVOKABLE void joinPlayerGroup();
    Q_INVOKABLE void checkVersion();
    Q_INVOKABLE void askLogout();
    Q_INVOKABLE void saveOfficialCode();

signals:
    void userChanged();
    void themeChanged();
    void cacheChanged();

private:
    Task<> measureCache();
    Task<> deleteCache();
    Task<> saveCode();

    qint64 m_cacheSize = 0;
    bool m_clearing = false;
};

} // namespace portal
