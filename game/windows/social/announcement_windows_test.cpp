#include "game/windows/social/announcement_windows.h"

#include "game/gui/action/action.h"
#include "game/gui/testing/window_test.h"
#include "game/stores/ann_play_data_mgr.h"
#include "game/windows/social/ann_play_wnd.h"
#include "game/windows/social/sys_ann_animation_wnd.h"

namespace {

class AnnouncementsTest : public WindowTest {
protected:
    AnnouncementsTest()
    {
        FontInfo font;
        font.FontUseName = "SIMLI18";
        font.FontWidth = 18;
        font.FontHeight = 20;
        FontCfgDataPool::Instance().Add("SIMLI18", font);
    }
    ~AnnouncementsTest() override { FontCfgDataPool::Instance().Remove("SIMLI18"); }
};

TEST_F(AnnouncementsTest, RunThroughTheirRowAsOftenAsTheyShould)
{
    auto* row = new SysAnnWindow("Row", Desktop());
    Pass();
    EXPECT_FALSE(row->GetVisibleM());
    row->Add({.text = "风", .passes = 2, .speed = 100});
    row->Add({.text = "雨", .speed = 100});
    Pass();
    RDWndBase* text = row->GetChildM("TopMessageText");
    EXPECT_TRUE(row->GetVisibleM());
    EXPECT_EQ(text->GetPosM().x, SysAnnWindow::kWidth - 100);

    const auto passesOf = [&](size_t size) {
        int passes = 0;
        for (; row->GetSize() == size && passes < 100; ++passes)
            Pass();
        return passes;
    };
    EXPECT_EQ(passesOf(2), 17); // 9 for each way through, one of them above
    EXPECT_FALSE(row->GetVisibleM());
    EXPECT_EQ(passesOf(1), 9);
    EXPECT_EQ(row->GetSize(), 0u);
}

TEST_F(AnnouncementsTest, RiseAndFade)
{
    auto* band = new ActAnnRollWindow("Band", Desktop());
    Pass();
    band->AddActAnnString("0123456789"); // 90 wide
    band->AddActAnnString("next");
    ASSERT_EQ(band->GetLines().size(), 2u);
    EXPECT_EQ(band->GetLines()[0].x, (ActAnnRollWindow::kWidth - 90) / 2);
    EXPECT_EQ(band->GetLines()[0].y, 80);
    EXPECT_EQ(band->GetLines()[1].y, 101); // right below it
    for (int i = 0; i < 30; ++i)
        Pass(61);
    EXPECT_EQ(band->GetLines()[0].alpha, 255);
    EXPECT_EQ(band->GetLines()[1].alpha, 9 * 13);
    for (int i = 0; i < 80; ++i)
        Pass(61);
    EXPECT_TRUE(band->GetLines().empty());
}

TEST_F(AnnouncementsTest, GiveWayToNewerOnes)
{
    auto* band = new ActAnnRollWindow("Band", Desktop());
    const std::string threeLines(150, 'x');
    for (int i = 0; i < 5; ++i)
        band->AddActAnnString(threeLines);
    ASSERT_EQ(band->GetLines().size(), ActAnnRollWindow::kMostLines);
    EXPECT_EQ(band->GetLines().back().text.size(), 64u); // the third is lost
    band->AddActAnnString(std::string(60, 'x') + " " + std::string(67, 'y'));
    EXPECT_EQ(band->GetLines()[6].text.size() + band->GetLines()[7].text.size(), 128u) << "it fits";
    for (size_t i = 1; i < band->GetLines().size(); ++i)
        EXPECT_EQ(band->GetLines()[i].y - band->GetLines()[i - 1].y, 21);
}

TEST_F(AnnouncementsTest, UnrollOneAfterTheOtherAndTheLastOnceMore)
{
    AnnPlayDataMgr& data = AnnPlayDataMgr::Instance();
    data.Forget();
    new AnnPlayWnd("AnnPlayWnd", Desktop());
    auto* again = new AnnReplayWnd("AnnReplayWnd", Desktop());
    data.AddActAnnString("一", "a", 1000);
    data.AddActAnnString("二", "b", 1000);
    data.AddActAnnString("二", "b", 1000); // the same
    data.AddActAnnString("三", "c", 1000);
    const auto played = [&] {
        std::string texts;
        for (int i = 0; i < 2000; ++i) {
            Pass(20);
            const AnnPlayItemD& last = data.m_LastItem;
            if (last.Replay == AnnPlayItemD::Replay_Replaying && !texts.ends_with(last.Desc))
                texts += last.Desc;
        }
        return texts;
    };
    EXPECT_EQ(played(), "abc");
    EXPECT_TRUE(again->GetVisibleM());
    data.PlayAgain();
    EXPECT_EQ(played(), "c");
    EXPECT_FALSE(again->GetVisibleM());
    EXPECT_FALSE(data.HasLastItem());
}

TEST_F(AnnouncementsTest, SpringUpAndPushTheEarlierOnes)
{
    auto* host = new SysAnnAnimationWnd("Host");
    host->AddMsg("a", 0);
    host->AddMsg("b", 0);
    host->AddMsg("c", 0);
    const auto step = [&](float seconds) {
        ActionManager::Instance().update(seconds);
        Pass();
    };
    step(0);
    step(0.2f);
    ASSERT_EQ(host->GetChildCount(), 3);
    for (int i = 0; i < 3; ++i)
        EXPECT_EQ(host->GetChildLstM()[size_t(i)]->GetPosM(), (RDPoint{640, 144 - 36 * (2 - i)}));
    step(2.1f);
    Pass();
    EXPECT_EQ(host->GetChildCount(), 0);
}

} // namespace
