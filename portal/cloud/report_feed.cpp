#include "portal/cloud/report_feed.h"

#include "portal/app/core/helpers.h"
#include "portal/cloud/event_text.h"

#include <QRandomGenerator>

namespace portal {
namespace {

constexpr size_t mostWaiting = 600, mostShown = 500, mostQueued = 100, spare = 100;
constexpr double reading = 30; // further than this from its start, the list stays as it is

FeedRow rowOf(const CloudPlayerEvent& event)
{
    constexpr const char* palette[] = {"#FF0000", "#FA6400", "#FCA000", "#C8CC2C", "#D9A45C",
                                       "#8FCE16", "#22C06F", "#32BEF5", "#4D60FF", "#C349EA"};
    constexpr Num alert = 3;
    const QString color = palette[QRandomGenerator::global()->bounded(int(std::size(palette)))];
    QVariantList runs;
    for (const EventSpan& span : composeEventSpans(event, color))
        runs += QVariant(QVariantList{span.text, span.color});
    FeedRow row;
    row.time = event.time;
    row.text = styledText(runs);
    row.alert = event.eventId == alert;
    return row;
}

} // namespace

void sortEvents(List<CloudPlayerEvent>& events)
{
    std::ranges::stable_sort(events, std::greater<>(),
                             [](const CloudPlayerEvent& event) { return event.primaryKey.value_or(0); });
}

bool isFreshReportKey(Num key, const QDateTime& now)
{
    constexpr Num nanoseconds = 100'000'000'000'000'000; // smaller keys count microseconds
    constexpr qint64 freshMs = 300'000;
    const qint64 age = now.toMSecsSinceEpoch() - key / (key >= nanoseconds ? 1'000'000 : 1'000);
    return key > 0 && age > 0 && age < freshMs;
}

void ReportFeed::begin(List<CloudPlayerEvent> events, bool fresh)
{
    if (events.empty())
        return;
    dropWaiting();
    const size_t held = fresh ? std::min<size_t>(5, events.size() / 2) : 0;
    m_queue.assign(events.begin(), events.begin() + ptrdiff_t(held));
    List<FeedRow> shown;
    for (size_t i = held; i < events.size(); ++i)
        shown.push_back(rowOf(events[i]));
    if (m_ascending)
        std::ranges::reverse(shown);
    m_rows.show(shown);
}

void ReportFeed::receive(List<CloudPlayerEvent> events)
{
    m_queue.insert(m_queue.begin(), events.begin(), events.end());
    if (m_rows.count() > 0 || m_queue.empty())
        return;
    m_rows.append({rowOf(m_queue.back())});
    m_queue.pop_back();
}

void ReportFeed::reveal(const CloudPlayerEvent& event)
{
    if (m_ascending) {
        m_waiting.push_back(rowOf(event));
        if (m_waiting.size() >= mostWaiting)
            m_waiting.pop_front();
    } else {
        m_waiting.push_front(rowOf(event));
        if (m_waiting.size() >= mostWaiting)
            m_waiting.pop_back();
    }
}

void ReportFeed::tick(double offset)
{
    if (!m_queue.empty()) {
        reveal(m_queue.back());
        m_queue.pop_back();
    }
    constexpr int shortList = 20;
    if (m_ascending ? m_rows.count() < shortList || offset > reading : offset < reading)
        showWaiting();
}

// A list that grew too long loses a hundred more than it must, so that this happens seldom.
void ReportFeed::showWaiting()
{
    if (m_waiting.empty())
        return;
    const List<FeedRow> fresh(m_waiting.begin(), m_waiting.end());
    m_waiting.clear();
    m_rows.insert(m_ascending ? m_rows.count() : 0, fresh);
    const size_t count = size_t(m_rows.count());
    if (count < mostShown)
        return;
    const int gone = int(count - mostShown + spare);
    m_rows.remove(m_ascending ? 0 : int(count) - gone, gone);
}

void ReportFeed::toggleOrder()
{
    showWaiting();
    List<FeedRow> turned = m_rows.rows();
    std::ranges::reverse(turned);
    m_rows.show(turned);
    m_ascending = !m_ascending;
}

void ReportFeed::thin()
{
    constexpr Num important = 5;
    if (m_queue.size() <= mostQueued)
        return;
    std::deque<CloudPlayerEvent> kept;
    for (size_t i = 0; i < m_queue.size(); ++i)
        if (i % 2 == 0 || m_queue[i].priority == important)
            kept.push_back(std::move(m_queue[i]));
    m_queue = std::move(kept);
}

void ReportFeed::dropWaiting()
{
    m_queue.clear();
    m_waiting.clear();
}

} // namespace portal
