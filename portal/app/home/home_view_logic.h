// The start page: shows the stored splash, then loads what the app needs while a bar climbs, and makes room for the
// main screen.
#pragma once

#include "portal/api/endpoints/app_config.h"
#include "portal/app/core/page_logic.h"

namespace portal {

class HomeViewLogic : public PageLogic {
    Q_OBJECT
    Q_PROPERTY(int shownProgress READ shownProgress NOTIFY progressChanged)
    Q_PROPERTY(bool splashShown READ splashShown NOTIFY splashChanged)
    Q_PROPERTY(QUrl splashPicture READ splashPicture NOTIFY splashChanged)
    Q_PROPERTY(QString splashText READ splashText NOTIFY splashChanged)
    Q_PROPERTY(bool splashSkips READ splashSkips NOTIFY splashChanged)
    Q_PROPERTY(bool is3D READ is3D CONSTANT)
    Q_PROPERTY(bool isCommon READ isCommon CONSTANT)
    Q_PROPERTY(bool isMultiEdition READ isMultiEdition CONSTANT)
    Q_PROPERTY(QString versionText READ versionText CONSTANT)
    Q_PROPERTY(QString healthNotice READ healthNotice CONSTANT)
public:
    void onInit() override;

    int shownProgress() const { return m_shownProgress; }
    // 0 to 100: what the finished steps allow. The shown progress climbs to it point by point.
    int targetProgress = 0;

    bool splashShown() const { return m_splash.has_value(); }
    QUrl splashPicture() const;
    QString splashText() const;
    bool splashSkips() const { return m_splash && m_splash->isSkip == 1; }
    Q_INVOKABLE void skipSplash();

    bool is3D() const;
    bool isCommon() const;
    bool isMultiEdition() const;
    QString versionText() const;
    QString healthNotice() const;

signals:
    void progressChanged();
    void splashChanged();

private:
    void tickProgress();
    void tickSplash();
    void startLoading();

    Task<> load();
    Task<> prepareDevice();
    Task<> loadClientVersion();
    Task<> loadServerList();
    Task<> loadAppData();
    Task<> waitForNetwork(); // until the user wants to try again
    Task<> waitFor(Task<> (*step)());

    int m_shownProgress = 0;
    Timer m_progressTicker;
    int m_patienceMs = 10000;
    std::optional<SplashData> m_splash;
    int m_splashSeconds = 0;
    Timer m_splashTicker;
};

// What the law wants on the pages that wait for a game.
QString healthNoticeText();

} // namespace portal
