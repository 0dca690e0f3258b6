/*
 * Holds two child pages in one tab. The page index decides which child counts as shown, which one
 * a double tap refreshes, which visit is reported and whose hint the search gets.
 */
#include "portal/games/hall.h"

#include "portal/api/reports.h"
#include "portal/app/core/router.h"

namespace portal {

void HallLogic::onInit()
{
    adopt(m_calendar);
    adopt(m_versions);
    on<DoubleTapRefreshEvent>([this](const DoubleTapRefreshEvent& event) {
        if (event.kind != MainTabKind::QwyVersionHall || !isTop())
            return;
        if (m_page == 0)
            m_calendar->pull();
        else
            emit m_versions->pullWanted();
    });
    reportVisit();
}

bool HallLogic::shows(const PageLogic& child) const
{
    return &child == (m_page == 0 ? static_cast<const PageLogic*>(m_calendar.get()) : m_versions.get());
}

void HallLogic::setPageIndex(int page)
{
    // exchange() hands back the old index, so m_page is new before the signal and the report read
    // it; setting the same page again does nothing.
    if (std::exchange(m_page, page) == page)
        return;
    emit pageIndexChanged();
    reportVisit();
}

void HallLogic::reportVisit()
{
    if (m_page == 0)
        spawn([] { return ReportService::sendReport(2, 0, "qwy"); });
    else
        spawn([] { return ReportService::sendReport(6, 1, "version_hall"); });
}

void HallLogic::search()
{
    open("/search_screen", {{"hintText", m_page == 0 ? m_calendar->hint() : m_versions->hint()}});
}

} // namespace portal
