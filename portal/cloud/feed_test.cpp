// What a cloud device's role lives through: as text, and as a feed that moves on.
#include "portal/cloud/event_text.h"
#include "portal/cloud/report_feed.h"

#include <gtest/gtest.h>

namespace portal {
namespace {

CloudPlayerEvent eventOf(const QByteArray& json)
{
    return fromJsonText<CloudPlayerEvent>(json);
}

// Numbered by their keys; the text is the key.
List<CloudPlayerEvent> events(int newest, int count)
{
    List<CloudPlayerEvent> list;
    for (int key = newest; key > newest - count; --key) {
        CloudPlayerEvent& event = list.emplace_back();
        event.primaryKey = key;
        event.eventType = 3;
        event.eventDesc = "x";
        event.time = QString::number(key);
    }
    return list;
}

QString shown(ReportFeed& feed, int most = 8)
{
    QStringList keys;
    for (int row = 0; row < std::min(most, feed.rows().count()); ++row)
        keys += feed.rows()[row].time.value_or("?");
    return keys.join(' ');
}

} // namespace

TEST(CloudEvents, AreToldAsTheirKindSays)
{
    const struct {
        const char* event;
        const char* text; // coloured parts in brackets
    } cases[]{
        {R"({"eventType": 3, "eventName": "移动", "eventDesc": "到了<b>渡口</b>"})", "【移动】到了<b>渡口</b>"},
        {R"({"eventType": 1, "eventName": "击杀", "eventDesc": "赶走$who$了，$location$",
             "eventVar": {"who": ["A", "B", "C", "D"], "location": ["6", "7"]}})",
         "【击杀】赶走[A、B、C......]了，坐标(6,7)"},
        {R"({"eventType": 1, "eventName": "n", "eventDesc": "a$none$b", "eventVar": {"none": []}})", "【n】ab"},
        {R"({"eventType": 2, "eventId": 3, "eventName": "提醒", "eventDesc": "用了$what$", "eventVar": {"what": ["X", "Y"]}})",
         "[【提醒】用了X]"},
        {R"({"eventType": 2, "eventId": 7, "eventName": "获利", "eventDesc": "-",
             "eventVar": {"coin": ["9"], "items": ["X", "Y"], "total": ["5"], "location": ["1", "2"]}})",
         "【获利】获得[金币x9]；[X、Y]等物品共5件；坐标(1,2)"},
        {R"({"eventType": 2, "eventId": 8, "eventName": "n", "eventDesc": "-", "eventVar": {"coin": ["9"]}})", ""},
        {R"({"eventType": 0, "eventDesc": "x"})", ""},
        {R"({"eventType": 3, "eventName": "n"})", ""},
    };
    for (const auto& [event, text] : cases) {
        QString told;
        for (const EventSpan& span : composeEventSpans(eventOf(event), "#123456"))
            told += span.color.isEmpty() ? span.text : "[" + span.text + "]";
        EXPECT_EQ(told, QString(text)) << event;
    }
}

TEST(CloudFeed, MovesOnceASecondAndWaitsForTheReader)
{
    ReportFeed feed;
    feed.begin(events(10, 10), true);
    EXPECT_EQ(shown(feed), "5 4 3 2 1") << "the newest are kept back";
    feed.tick(0);
    EXPECT_EQ(shown(feed), "6 5 4 3 2 1");
    feed.tick(30);
    feed.tick(200);
    EXPECT_EQ(shown(feed), "6 5 4 3 2 1") << "the user reads further down";
    feed.tick(0);
    EXPECT_EQ(shown(feed), "9 8 7 6 5 4 3 2");
    feed.toggleOrder();
    EXPECT_EQ(shown(feed), "1 2 3 4 5 6 7 8");
    feed.tick(0);
    EXPECT_EQ(feed.rows().count(), 10) << "none was lost";
    feed.receive(events(12, 2));
    feed.tick(0);
    feed.tick(0);
    EXPECT_EQ(feed.rows()[11].time, Text("12"));

    feed.begin(events(20, 4), false);
    EXPECT_EQ(shown(feed), "17 18 19 20") << "after a pause, in the chosen order";
    feed.begin({}, true);
    EXPECT_EQ(feed.rows().count(), 4);
}

TEST(CloudFeed, StaysWithinItsLength)
{
    const struct {
        const char* name;
        bool ascending;
        double offset;
    } cases[]{{"newest first", false, 0}, {"oldest first", true, 100}};
    for (const auto& [name, ascending, offset] : cases) {
        ReportFeed feed;
        feed.begin(events(1, 1), false);
        if (ascending)
            feed.toggleOrder();
        int last = 1;
        for (int poll = 0; poll < 600; ++poll) { // an hour of them
            feed.thin();
            last += 50;
            feed.receive(events(last, 50));
            for (int second = 0; second < 6; ++second)
                feed.tick(offset);
            ASSERT_LE(feed.rows().count(), 500) << name;
        }
        EXPECT_GE(feed.rows().count(), 395) << name;
    }
    ReportFeed unread;
    unread.begin(events(1, 1), false);
    unread.receive(events(1000, 999));
    for (int second = 0; second < 900; ++second)
        unread.tick(99);
    unread.tick(0);
    EXPECT_LE(unread.rows().count(), 500);
    EXPECT_GT(unread.rows()[0].time->toInt(), 800) << "the newest stay";
}

TEST(CloudFeed, KeysTellWhetherItIsLive)
{
    const QDateTime now = QDateTime::fromMSecsSinceEpoch(1'700'000'000'000);
    const std::pair<Num, bool> cases[]{{1'699'999'990'000'000'000, true},
                                       {1'699'999'990'000'000, true},
                                       {1'699'999'600'000'000'000, false},
                                       {1'700'000'100'000'000'000, false},
                                       {0, false},
                                       {17, false}};
    for (const auto& [key, isFresh] : cases)
        EXPECT_EQ(isFreshReportKey(key, now), isFresh) << key;
}

} // namespace portal
