// The start page: loads what the app needs while a bar climbs, then makes room for the main screen.
#pragma once

#include "portal/app/core/clock.h"
#include "portal/app/core/page_logic.h"

namespace portal {

class HomeViewLogic : public PageLogic {
    Q_OBJECT
    Q_PROPERTY(int shownProgress READ shownProgress NOTIFY progressChanged)
public:
    void onInit() override;

    int shownProgress() const { return m_shownProgress; }
    // 0 to 100: what the finished steps allow. The shown progress climbs to it point by point.
    int targetProgress = 0;

    // Asks the user what to do each time that no address answers.
    Task<> loadClientVersion();

signals:
    void progressChanged();

private:
    void tickProgress();
    void goMainWhenLoaded();
    Task<bool> showNoNetwork(); // true: once more

    int m_shownProgress = 0;
    Timer m_progressTicker;
};

} // namespace portal
