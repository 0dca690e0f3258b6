// The page of a version, and what players say there.
#include "portal/app/views/fold_text.h"
#include "portal/app/views/video_player.h"
#include "portal/app/views/web_html.h"
#include "portal/games/user_comments.h"
#include "portal/games/version_detail.h"
#include "portal/games/version_video.h"
#include "portal/testing/sample_pages.h"

#include <QQmlEngine>

#include <set>

namespace portal {
namespace {

// Tests the version page through the sample shell, with taps and drags on its items, and the
// folding, HTML and time helpers directly. The fixture replaces the factory of video players, so
// each page gets a FakeVideo, whose clock stands still unless a test moves it. Tests look at its
// flags to see what the page told the player. It mimics a real one in that a film at its end isn't
// playing even if plays is set, and that play() then begins anew.
class FakeVideo : public VideoPlayer {
public:
    double duration() const override { return 60000; }
    double position() const override { return at; }
    bool playing() const override { return plays && !ended(); }
    bool ready() const override { return true; }
    bool ended() const override { return at >= duration(); }
    QString fault() const override { return {}; }
    double arrived() const override { return 1; }
    void play() override
    {
        if (ended())
            at = 0;
        set(true);
    }
    void pause() override { set(false); }
    void seek(double milliseconds) override { at = milliseconds; }
    void setMuted(bool muted) override { silent = muted; }

    // Also for tests, which change the state behind the page's back: the signal makes the page
    // look at the player again.
    void set(bool playing)
    {
        plays = playing;
        emit changed();
    }
    bool plays = false, silent = false;
    double at = 0;
};

// The shell with a fake player in place of the usual one. The factory is shared by the whole
// process, so the destructor has to put it back; the lambda also holds this fixture.
class Versions : public SamplePages {
public:
    Versions()
    {
        VideoPlayer::make = [this](const QUrl&) {
            const auto player = std::make_shared<FakeVideo>();
            // The shared pointers own the player. Without this the QML engine could delete it when
            // it collects its garbage.
            QQmlEngine::setObjectOwnership(player.get(), QQmlEngine::CppOwnership);
            // Kept weakly, so that expired() can show whether the page has let go of it.
            video = player;
            ++players;
            return player;
        };
    }
    ~Versions() override { VideoPlayer::make = usualPlayer; }

    void logIn()
    {
        open("/login_screen");
        item("accountText")->setProperty("text", "ache");
        item("passwordText")->setProperty("text", "lantern1");
        tap("agree");
        press("login");
        EXPECT_TRUE(shell->user.isLoggedIn());
    }
    void openVersion()
    {
        open("/version_detail_screen", {{"versionId", 101}});
        advance(700);
    }
    void write(const QString& text, int stars)
    {
        item("commentText")->setProperty("text", text);
        tap("star" + QString::number(stars));
        press("publish");
    }

    std::weak_ptr<FakeVideo> video;
    int players = 0;

private:
    // Initialized before the constructor's body runs, so it still gets the usual factory.
    const decltype(VideoPlayer::make) usualPlayer = VideoPlayer::make;
};

TEST_F(Versions, TheHeadCollapsesAndItsVideoFallsSilent)
{
    start("/main_screen");
    openVersion();
    picture("version");
    // Locks anew on each call. A shared pointer kept here would hold the player alive and spoil
    // the last check of this test.
    const auto playing = [&] { return video.lock()->plays; };
    EXPECT_TRUE(playing());
    const double tabs = item("详情")->mapToScene({0, 0}).y();
    // A drag of 200 must move the bar by more than 150; the next one, of 600, is long enough to
    // bring it to its stop at 87.
    drag({195, 700}, {195, 500});
    advance(1500);
    EXPECT_LT(item("详情")->mapToScene({0, 0}).y(), tabs - 150) << "the bar follows the list";
    drag({195, 700}, {195, 100});
    advance(1500);
    EXPECT_NEAR(item("详情")->mapToScene({0, 0}).y(), 87, 0.5) << "until it stands still";
    EXPECT_FALSE(playing());
    picture("version-collapsed");
    tap("评价");
    advance(400);
    EXPECT_NEAR(item("评价")->mapToScene({0, 0}).y(), 87, 0.5) << "both tabs are in step";
    shell->theme.setMode(RJThemeMode::DARK_MODE);
    advance(300);
    picture("version-comments-dark");
    // The theme change reloads the record, but the video's address is the same, so setUpVideo()
    // doesn't ask for another player.
    EXPECT_EQ(players, 1) << "another look keeps the player";
    tap("back");
    advance(400);
    // The page was its last owner, as version_video.cpp holds only a weak pointer.
    EXPECT_TRUE(video.expired());
}

TEST_F(Versions, ADragScrollsWhereverItBegins)
{
    start("/main_screen");
    openVersion();
    const auto bar = [&] { return item("详情")->mapToScene({0, 0}).y(); };
    const double rest = bar();
    for (const char* tab : {"详情", "评价"}) {
        tap(tab);
        advance(400);
        // Six rounds, each beginning on something that can be tapped. The drag must scroll instead
        // of pressing it, which the unchanged route confirms.
        for (const char* button : {"详情", "start0", "playVideo"}) {
            SCOPED_TRACE(QString("%1 %2").arg(tab, button).toStdString());
            const QPointF place = item(button)->mapToScene({20, 10});
            drag(place, place - QPointF(0, 100));
            advance(100);
            EXPECT_LT(bar(), rest - 40);
            EXPECT_EQ(topRoute(), "/version_detail_screen");
            // Back to rest, so that the next round starts from the same height.
            drag({195, 300}, {195, 800});
            advance(2000);
            EXPECT_NEAR(bar(), rest, 1);
        }
    }
    // The loop leaves the second tab open; a drag to the right leads back to the first.
    const QPointF place = item("start0")->mapToScene({20, 10});
    drag(place, place + QPointF(250, 0));
    advance(600);
    EXPECT_TRUE(find("screenshots")) << "and sideways to the other tab";
    EXPECT_NEAR(item("详情")->mapToScene({0, 0}).x(), 0, 0.5);
}

TEST_F(Versions, AnEndedFilmStaysEndedAndNoneIsHeardFromAnotherApp)
{
    start("/main_screen");
    openVersion();
    const auto film = video.lock();
    // Puts the film at its end by hand. The page must offer the replay and not start it by itself.
    film->at = film->duration();
    film->set(false);
    advance(100);
    EXPECT_FALSE(film->plays);
    EXPECT_TRUE(find("replay"));
    // play() sets an ended film back to 0, so playing() holds again.
    tapAt({195, 130});
    EXPECT_TRUE(film->playing());
    // Leaving pauses the film and notes that it was playing; the return resumes it because of that
    // note.
    shell->context.events.post(AppLeftEvent{});
    advance(100);
    EXPECT_FALSE(film->plays);
    shell->context.events.post(AppResumedEvent{});
    EXPECT_TRUE(film->plays);
}

TEST_F(Versions, TheVideoGoesOnAcrossTheWholeScreen)
{
    start("/main_screen");
    openVersion();
    tapAt({100, 130});
    advance(500);
    EXPECT_EQ(text("elapsed"), "00:00");
    tap("wholeScreen");
    advance(400);
    EXPECT_TRUE(video.lock()->plays);
    tap("leaveFullScreen");
    advance(400);
    EXPECT_TRUE(video.lock()->plays);
    EXPECT_EQ(topRoute(), "/version_detail_screen");

    // No preference is stored yet, and videos then begin muted.
    EXPECT_TRUE(video.lock()->silent) << "as long as nobody wanted sound";
    tap("muteVideo");
    advance(300);
    EXPECT_FALSE(video.lock()->silent);
    // The question comes with the first switch of the sound, as long as there is no stored answer.
    EXPECT_EQ(text("message"), "是否默认打开声音播放？");
    tap("second");
    advance(300);

    tap("playVideo"); // its controls show again, then it stops
    advance(100);
    // The first tap only shows the controls if they were hidden, but pauses if they were still up.
    // A second tap without this check could start the film again.
    if (video.lock()->plays)
        tap("playVideo");
    EXPECT_FALSE(video.lock()->plays);
    open("/setting_screen");
    back();
    // The pause by hand cleared the wish to play, and pauseVersionVideo() notes only a video that
    // is playing, so nothing resumes it.
    EXPECT_FALSE(video.lock()->plays) << "the user wanted it so";
}

TEST_F(Versions, ACommentIsWrittenOnceAndKnownEverywhere)
{
    start("/main_screen");
    logIn();
    openVersion();
    tap("评价");
    advance(400);
    press("writeComment");
    // No star is chosen yet, which is refused before the length of the text matters.
    press("publish");
    EXPECT_EQ(toast(), "打完分之后再发送吧");
    write("  三个字  ", 4);
    EXPECT_EQ(toast(), "请输入10个字以上再发布～");
    picture("comment-editor");
    // Players' texts must appear as typed. Were this taken for HTML, the picture's address would
    // be asked for, which the count of 0 below rules out.
    const QString markup = "<b>粗</b><img src='http://spy.test/x.png'>";
    write(markup, 5);
    // The two refused attempts must not have reached the backend.
    EXPECT_EQ(asked("/smallTarget/app/gameVersionComment/save"), 1u);
    EXPECT_EQ(topRoute(), "/version_detail_screen");
    EXPECT_EQ(property("comment-1", "text"), markup);
    EXPECT_EQ(picturesAsked.count("http://spy.test/x.png"), 0u);
    const auto comments = std::make_shared<VersionDetailCommentViewLogic>(101);
    comments->onReady();
    // Reads page after page until the list says that it has no more. The limit of 9 ends the loop
    // if it never does.
    for (int page = 2; comments->footer() != ListLogicBase::NoMore && page < 9; ++page) {
        settle();
        comments->loadMore();
    }
    // A set, so a comment that came twice on different pages would make the count fall short.
    std::set<Num> ids;
    for (const UserCommentItem& comment : comments->rows().rows())
        ids.insert(comment.id.value_or(0));
    EXPECT_EQ(ids.size(), 57u) << "all but the user's own";
    press("like-1");
    EXPECT_EQ(toast(), "请不要给自己点赞");
    press("like0");
    EXPECT_EQ(text("likes0"), "40");

    open("/user_comment_list_screen");
    advance(300);
    const QList<QObject*> lists = dynamic_cast<UserCommentsLogic&>(*shell->router->top()->logic()).lists();
    // Reads the list afresh at each call and returns a copy, so the check after the deletion sees
    // the new state.
    const auto rows = [&](int list) { return qobject_cast<UserCommentListViewLogic*>(lists[list])->rows().rows(); };
    ASSERT_EQ(rows(0).size(), 1u);
    EXPECT_EQ(rows(0)[0].content, markup);
    EXPECT_EQ(rows(1).size(), 1u) << "the like from the version's page";
    picture("user-comments");
    press("commentActions0");
    tap("删除");
    advance(400);
    tap("second");
    advance(400);
    EXPECT_EQ(toast(), "删除成功");
    EXPECT_TRUE(rows(0).empty());
    back();
    advance(400);
    // Deleting the comment in the user's own list makes the version's page offer to write one
    // again.
    EXPECT_TRUE(find("writeComment")) << "the version's page has heard of it";
}

TEST(Folding, CutsWholeCharactersWhereTheLinkFits)
{
    const QFont font("Noto Sans CJK SC", 14);
    const auto fold = [&](const QString& text) { return foldText(text, font, 200, 3, "全文"); };
    EXPECT_FALSE(fold("短").cut);
    // Three lines are just within the limit of 3; the fourth one below makes the cut, and the
    // ellipsis and space end the third.
    EXPECT_FALSE(fold("一\n二\n三").cut);
    const Fold lines = fold("一\n二\n三\n四");
    EXPECT_TRUE(lines.cut);
    EXPECT_EQ(lines.text, "一\n二\n三… ");
    const Fold lanterns = fold(QString("🏮").repeated(60));
    EXPECT_TRUE(lanterns.cut);
    // A lantern takes two UTF-16 units. Without the ellipsis and the space, an even number must be
    // left; an odd one would mean a split pair.
    EXPECT_EQ((lanterns.text.size() - 2) % 2, 0) << "no half an emoji";
    EXPECT_LE(lanterns.end, 200);
}

TEST(VersionText, ReadsOnlyPicturesOfTheWebAndFitsThem)
{
    EXPECT_EQ(webHtml("", 320), "");
    // Compares only the end, so the test doesn't depend on what webHtml() puts in front.
    const auto has = [](const char* html, const char* part) { return webHtml(html, 320).endsWith(part); };
    EXPECT_TRUE(has("<p>a</p>\n", "<p>a</p>"));
    // Capital letters, single quotes and a style of its own: the picture comes out in one form,
    // with the width asked for.
    EXPECT_TRUE(has("<IMG style=\"display: block\" src='https://a.test/x.png'>",
                    "<img src=\"https://a.test/x.png\" width=\"320\">"));
    // A picture that isn't from the web vanishes, and the text around it closes up.
    EXPECT_TRUE(has("a<img src=\"file:///etc/passwd\">b", "ab"));
}

TEST(VideoTime, HasHoursOnlyWhenItNeedsThem)
{
    // 3,725 seconds are 3600 + 2 * 60 + 5, hence 1:02:05. A negative time counts as zero.
    const std::pair<double, const char*> cases[]{{-5, "00:00"}, {65'000, "01:05"}, {3'725'000, "1:02:05"}};
    for (const auto& [milliseconds, text] : cases)
        EXPECT_EQ(formatVideoTime(milliseconds), text);
}

} // namespace
} // namespace portal
