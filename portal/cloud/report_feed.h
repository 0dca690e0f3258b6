// The live feed of a cloud device: answers of the backend go in, and one event a second comes out. While the user reads
// further down, new ones wait. Timers and views are others' matter.
#pragma once

#include "portal/api/endpoints/cloud.h"
#include "portal/app/core/list_model.h"

#include <deque>

namespace portal {

MODEL(FeedRow, (Text, time), (Text, text), (Flag, alert))

class ReportFeed {
public:
    // What is shown, in the chosen order.
    ListModel<FeedRow>& rows() { return m_rows; }
    bool ascending() const { return m_ascending; } // the oldest first

    // The first answer, or the first after a pause: it replaces everything. Some of its events are kept back when they
    // are `fresh`, so that the feed moves at once. An empty one changes nothing.
    void begin(List<CloudPlayerEvent> events, bool fresh);
    // A later answer. When nothing is shown yet, its oldest event shows at once.
    void receive(List<CloudPlayerEvent> events);
    // One second has passed. `offset`: how far the list is scrolled from its start.
    void tick(double offset);
    void toggleOrder();
    // Before the next answer: of too many that wait, only every other stays, and the important ones.
    void thin();
    void dropWaiting();

private:
    void reveal(const CloudPlayerEvent& event);
    void showWaiting();

    ListModel<FeedRow> m_rows;
    std::deque<FeedRow> m_waiting;        // revealed while the user reads elsewhere, in the chosen order
    std::deque<CloudPlayerEvent> m_queue; // not revealed yet, newest first
    bool m_ascending = false;
};

// Newest first, whatever order they came in.
void sortEvents(List<CloudPlayerEvent>& events);
// Whether the moment that an event's key tells lies less than five minutes back.
bool isFreshReportKey(Num key, const QDateTime& now);

} // namespace portal
