// The hall: the calendar of servers and the versions of the game, side by side in one tab of the main screen.
#pragma once

#include "portal/games/open_servers.h"
#include "portal/games/version_cards.h"

namespace portal {

class HallLogic : public PageLogic {
    Q_OBJECT
    Q_PROPERTY(QObject* calendar READ calendar CONSTANT)
    Q_PROPERTY(QObject* versions READ versions CONSTANT)
    Q_PROPERTY(int pageIndex READ pageIndex WRITE setPageIndex NOTIFY pageIndexChanged)
public:
    void onInit() override;

    QObject* calendar() const { return m_calendar.get(); }
    QObject* versions() const { return m_versions.get(); }
    int pageIndex() const { return m_page; }
    void setPageIndex(int page);

    Q_INVOKABLE void search();

signals:
    void pageIndexChanged();

private:
    bool shows(const PageLogic& child) const override;
    void reportVisit();

    const std::shared_ptr<OpenCalendarLogic> m_calendar = std::make_shared<OpenCalendarLogic>(false);
    const std::shared_ptr<VersionHallLogic> m_versions = std::make_shared<VersionHallLogic>();
    int m_page = 0;
};

} // namespace portal
