#include "portal/games/open_servers.h"

#include "portal/api/http.h"
#include "portal/api/reports.h"
#include "portal/app/core/app_context.h"
#include "portal/app/core/helpers.h"

#include <QRandomGenerator>

namespace portal {

OpenServerListLogic::OpenServerListLogic(OpenArea area)
    : GameCardsLogic(PageSource::QWY, "qwy", area == OpenArea::Today ? OpenTimeStyle::TimeOnly : OpenTimeStyle::Full),
      m_area(area)
{
}

void OpenServerListLogic::onInit()
{
    constexpr int hourMs = 3'600'000;
    GameCardsLogic::onInit();
    every(hourMs, [this] {
        refresh();
        emit toTop();
    });
}

// What the start has loaded shows at once and counts as the first page.
void OpenServerListLogic::onReady()
{
    const List<GameInfo>& known = openAreaCache().rows(m_area);
    if (known.empty()) {
        refresh();
        return;
    }
    rows().show(cardsOf(known));
    setStatus(Success);
}

Task<List<GameCard>> OpenServerListLogic::loadPage(int page)
{
    const bool isFirst = page == 1;
    const OpenAreaPage loaded = co_await openAreaCache().load(m_area, isFirst, page);
    if (loaded)
        co_return cardsOf(loaded.rows);
    if (isFirst && rows().count() == 0 && !loaded.rows.empty())
        rows().show(cardsOf(loaded.rows)); // better than nothing; the load still counts as failed
    throw ApiException(0, "网络不给力，请稍后尝试");
}

QString OpenServerListLogic::openTimeText(int row) const
{
    constexpr int morning = 6;
    if (row < 0 || row >= rows().count())
        return {};
    const QDateTime opens = readDate(rows()[row].game.showTime.value_or(""));
    if (!opens.isValid())
        return {};
    if (m_area != OpenArea::Today)
        return "开区时间 " + formatDate(opens, "MM-dd HH:mm");
    return opens.time().hour() < morning ? "通宵推荐" : "开区时间 " + formatDate(opens, "HH:mm");
}

OpenCalendarLogic::OpenCalendarLogic(bool alone)
    : m_lists{std::make_shared<OpenServerListLogic>(OpenArea::Today),
              std::make_shared<OpenServerListLogic>(OpenArea::Future),
              std::make_shared<OpenServerListLogic>(OpenArea::History)},
      m_isAlone(alone)
{
}

void OpenCalendarLogic::onInit()
{
    adopt(m_head);
    for (const auto& list : m_lists) {
        adopt(list);
        connect(list.get(), &ListLogicBase::headerChanged, this, [this, shown = list.get()] {
            if (shown->header() == ListLogicBase::Completed)
                pickHint();
        });
    }
    pickHint();
    on<DoubleTapRefreshEvent>([this](const DoubleTapRefreshEvent& event) {
        if (event.kind == MainTabKind::Qwy && isTop())
            pull();
    });
}

void OpenCalendarLogic::pull()
{
    emit m_lists[size_t(m_current)]->pullWanted();
}

QVariantList OpenCalendarLogic::lists() const
{
    QVariantList all;
    for (const auto& list : m_lists)
        all += QVariant::fromValue<QObject*>(list.get());
    return all;
}

void OpenCalendarLogic::setCurrent(int list)
{
    if (std::exchange(m_current, list) == list)
        return;
    emit currentChanged();
    if (m_isAlone)
        spawn([list] { return ReportService::sendReport(2, list + 1, "qwy"); });
}

void OpenCalendarLogic::pickHint()
{
    QStringList names;
    for (const OpenArea area : {OpenArea::Today, OpenArea::Future, OpenArea::History})
        for (const GameInfo& game : openAreaCache().rows(area))
            names += game.groupName.value_or("");
    const QString name = names.isEmpty() ? "" : names[QRandomGenerator::global()->bounded(int(names.size()))];
    if (name.isEmpty() || m_hint == name)
        return;
    m_hint = name;
    emit hintChanged();
}

QString OpenCalendarLogic::caption() const
{
    return m_hint.isEmpty() ? "搜岑霁" : app().config.isQwyMulti() ? m_hint : "大家都在搜 " + m_hint;
}

void OpenCalendarLogic::search()
{
    open(app().config.isQwyMulti() ? "/search_agent_screen" : "/search_screen", {{"hintText", m_hint}});
}

} // namespace portal
