#include "portal/app/home/open_area_cache.h"
#include "portal/app/home/remote_config.h"
#include "portal/testing/offline.h"

namespace portal {

using Home = OfflineTest;

Text names(const List<GameInfo>& rows)
{
    QStringList all;
    for (const GameInfo& row : rows)
        all += row.gameName.value_or("-");
    return all.join(' ');
}

TEST_F(Home, OpenServersOutliveEmptyAndFailedReplies)
{
    const QString path = "/smallTarget/gameZone/ad/todayOpenAreaPage";
    answer(path, R"([{"gameName":"a","showTime":"10"},{"gameName":"b","showTime":"12"},{"gameName":"c"}])");
    {
        OpenAreaCache cache;
        const OpenAreaPage page = result(cache.load(OpenArea::Today, true));
        EXPECT_EQ(names(page.rows), "a b c");
        EXPECT_EQ(page.received, 3u);
        EXPECT_EQ(query("pageSize"), "30");
    }
    OpenAreaCache cache;
    answer(path, "{}"); // no list reads as an empty one
    EXPECT_EQ(names(result(cache.load(OpenArea::Today, false)).rows), "");
    EXPECT_EQ(names(result(cache.load(OpenArea::Today, true)).rows), "a b c");

    world->replies.erase(path);
    const OpenAreaPage failed = result(cache.load(OpenArea::Today, true));
    EXPECT_FALSE(failed);
    EXPECT_EQ(names(failed.rows), "a b c");
    EXPECT_FALSE(result(cache.load(OpenArea::Today, false, 2)));

    context->config.packageType = PackageType::CPS;
    answer("/cps/app/advert/futureOpenAreaPage", "[]");
    EXPECT_EQ(names(result(cache.load(OpenArea::Future, true)).rows), "");
    context->prefs.setString("RJ_CPS_ADS_FUTURE", "{damaged");
    EXPECT_TRUE(result(cache.load(OpenArea::Future, true)));
}

TEST_F(Home, ServersOfOneTimeStayTogether)
{
    List<GameInfo> rows(40), sorted;
    for (size_t i = 0; i < rows.size(); ++i) {
        rows[i].id = Num(i);
        rows[i].showTime = i % 2 ? Text("late") : Text("early");
    }
    OpenAreaCache::appendGrouped(rows, sorted);
    ASSERT_EQ(sorted.size(), 40u);
    for (size_t i = 0; i < 40; ++i)
        EXPECT_EQ(sorted[i].showTime, i < 20 ? "early" : "late");
    EXPECT_FALSE(std::ranges::is_sorted(sorted.begin(), sorted.begin() + 20, {}, &GameInfo::id));
}

TEST_F(Home, TheBackendSwitchesAndDefaultsFillTheGaps)
{
    context->settings.set("cloudCourseUrl", "http://course");
    RemoteConfig config;
    EXPECT_EQ(config.cloudTutorialUrl, "http://course");
    answer("/smallTarget/loggerGlobalConfig", R"({"oemGameServerLabelConfig": 2, "chooseServerSwitch": 1.0,
        "cloudAutoLevel": "", "labelDes": [
        {"labelConfig": 1, "labelType": "2", "sort": 3}, {"labelConfig": 1, "labelType": "1", "sort": 1},
        {"labelConfig": 0, "labelType": "3", "sort": 0}, {"labelConfig": 1.0, "labelType": "4", "sort": 2},
        {"labelConfig": 1, "labelType": "5"}]})");
    answer("/qvx/user/checkPlay", R"({"pageType": 1.0})"); // no integer: the check counts as failed
    for (int times = 0; times < 2; ++times)
        finish(config.load());
    finish(config.loadPlayPage());
    EXPECT_FALSE(config.showServerLabels);
    EXPECT_TRUE(config.chooseServerEnabled);
    EXPECT_EQ(config.cloudAutoLevelUrl, "");
    EXPECT_EQ(config.cloudTutorialUrl, "http://course");
    EXPECT_EQ(config.playPageType, 0);
    QString labels;
    for (const AgentLabelInfo& label : config.agentLabels)
        labels += *label.labelType;
    EXPECT_EQ(labels, "542");

    answer("/qvxApp/package/gameTypeInfo", R"([{"gameType": 4}, {}, {"gameType": 2}])");
    finish(config.loadCloudGameTypes());
    EXPECT_EQ(config.cloudGameTypes.at(0).gameType, std::nullopt);
    EXPECT_EQ(config.cloudGameTypes.at(2).gameType, 4);
    answer("/qvxApp/package/gameTypeInfo", "[]");
    finish(config.loadCloudGameTypes());
    EXPECT_EQ(config.cloudGameTypes.size(), 3u);
}

} // namespace portal
