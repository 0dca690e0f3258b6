// Messages, help and feedback, against the sample backend.
#include "portal/login/user_state.h"
#include "portal/service/feedback.h"
#include "portal/service/message_detail.h"
#include "portal/service/message_logic.h"
#include "portal/service/question_chat.h"
#include "portal/testing/sample_pages.h"

#include <QBuffer>
#include <QElapsedTimer>

namespace portal {

class ServicePages : public SamplePages {
public:
    // Set before a test body runs, so the tests needn't prepare this answer themselves.
    ServicePages() { host.answers["requestPermission"] = "granted"; }

    // Gives the logic of the page on top, or null if it is of another type. The expectation then
    // prints the route but doesn't end the test. The pointer doesn't own the logic, so it is of
    // use only while that page is open.
    template <class Logic>
    Logic* top()
    {
        auto* logic = qobject_cast<Logic*>(shell->router->top()->logic().get());
        EXPECT_TRUE(logic) << topRoute().toStdString();
        return logic;
    }
    // Encodes a real PNG in memory, so that whoever receives the bytes can decode them.
    static QByteArray photo(QColor color)
    {
        QImage image(300, 200, QImage::Format_RGB32);
        image.fill(color);
        QByteArray file;
        QBuffer buffer(&file);
        buffer.open(QBuffer::WriteOnly);
        image.save(&buffer, "PNG");
        return file;
    }
};

TEST_F(ServicePages, EachMessageOpensItsPageAndLosesItsMark)
{
    startAs("ache", "lantern1");
    spawn(nullptr, [] { return userState().refreshMessageHints(); });
    settle();
    EXPECT_EQ(userState().messageHintCount(), 6);
    open("/message_list_screen");
    auto* list = top<MessageLogic>();
    ASSERT_EQ(list->rows().count(), 9);
    picture("messages");
    // The routes come in the order of the table in message_logic.cpp, where an empty route stands
    // for the detail screen.
    constexpr const char* routes[]{
        "/message_detail_screen",   "/bonus_points_page",       "/mission_lobby_mine_page",
        "/mission_lobby_mine_page", "/mission_lobby_mine_page", "/mission_game_coupon_screen",
        "/message_detail_screen",   "/message_detail_screen",   "/message_detail_screen"};
    for (int row = 0; row < 9; ++row) {
        press("message" + QString::number(row));
        EXPECT_EQ(topRoute(), routes[row]) << row;
        if (row == 0)
            picture("feedback-reply");
        if (row == 8)
            picture("device-notice");
        back();
        ASSERT_EQ(topRoute(), "/message_list_screen");
        // Checked after the return because the mark goes at different moments: a coupon's when its
        // page opens, that of other routes when the user is back. A missing flag counts as unread
        // and fails.
        EXPECT_FALSE(list->rows()[row].unread.value_or(true)) << row;
    }
    // With every row read and the count at 0, the button takes the branch that sends no request.
    press("markAll");
    EXPECT_EQ(toast(), "当前无未读消息");
    back();
    // Gives the refresh that leave has started time to finish.
    advance(300);
    EXPECT_EQ(userState().messageHintCount(), 0);
}

TEST_F(ServicePages, AFailedRequestChangesNoMessage)
{
    startAs("ache", "lantern1");
    open("/message_list_screen");
    auto* list = top<MessageLogic>();
    online = false;
    // tellAllRead has to stop at the error before it touches a row, so the first one is still
    // unread below.
    press("markAll");
    EXPECT_EQ(toast(), "加载失败，请检查网络是否正常~");
    EXPECT_TRUE(list->rows()[0].unread.value_or(false));
    press("message0");
    EXPECT_EQ(text("feedback"), "渡口的灯有时不亮") << "what the list knew stays";
    online = true;
    back();
    EXPECT_TRUE(list->rows()[0].unread.value_or(false));
    press("message0");
    online = false;
    press("helpful");
    // -1 is the state before a rating. A failed request has to leave it so, or the next press
    // couldn't succeed.
    EXPECT_EQ(top<MessageDetailLogic>()->rating(), -1);
    online = true;
    press("helpful");
    EXPECT_EQ(top<MessageDetailLogic>()->rating(), 1);
    press("unhelpful");
    EXPECT_EQ(toast(), "您已评价~");
}

TEST_F(ServicePages, FeedbackArrivesWithItsPictures)
{
    startAs("ache", "lantern1");
    host.answers["pickImages"] = QVariantList{photo(Qt::red)};
    open("/feedback_start_screen");
    picture("feedback-kinds");
    press("type1");
    press("picturesAdd");
    advanceUntil([&] { return find("pictures0"); });
    // The large one has 3 << 20, that is 3,145,728 bytes. Only the blue picture is taken, so it
    // becomes pictures1.
    host.answers["pickImages"] = QVariantList{QByteArray(3 << 20, 'x'), photo(Qt::blue)}; // the first is too large
    press("picturesAdd");
    advanceUntil([&] { return find("pictures1"); });
    item("detail")->setProperty("text", "桥头的灯灭了");
    type("contact", "13800000001");
    picture("feedback-form");
    online = false;
    press("submit");
    EXPECT_EQ(text("message"), "提交失败，请稍后重试");
    press("main");
    // The form keeps its text after a failure, so it can be sent again without typing.
    EXPECT_EQ(property("detail", "text"), "桥头的灯灭了");
    online = true;
    press("submit");
    EXPECT_EQ(text("message"), "感谢您的反馈！");
    press("main");
    EXPECT_EQ(topRoute(), "/main_screen");

    open("/message_list_screen");
    press("message0");
    EXPECT_EQ(text("feedback"), "桥头的灯灭了");
    // Two pictures were accepted and they are numbered from 0, so shot1 is the last. A shot2 would
    // mean that the large one had got through.
    EXPECT_TRUE(find("shot1"));
    EXPECT_FALSE(find("shot2"));
}

TEST_F(ServicePages, AChatLastsForTheDay)
{
    start("/main_screen");
    open("/question_screen");
    picture("chat");
    auto* chat = top<QuestionLogic>();
    ASSERT_EQ(chat->entries().size(), 1u);
    // The numbers are entry and choice. The welcome is entry 0, the question becomes 1 and its
    // reply 2, whose own first choice is pressed next. Two more entries make 5.
    press("choice0.0");
    press("choice2.0");
    advance(300);
    EXPECT_EQ(chat->entries().size(), 5u);
    picture("chat-answered");
    // Rates entry 4, the second reply, which adds one more entry with an apology.
    press("unhelpful4");
    const size_t said = chat->entries().size();
    EXPECT_EQ(said, 6u);
    back();

    // Closing the page has stored the chat, so after a new start it must come back from there.
    start("/main_screen");
    open("/question_screen");
    EXPECT_EQ(top<QuestionLogic>()->entries().size(), said);
    back();
    start("/main_screen");
    // On another date the stored chat no longer counts, and just the welcome is left.
    shell->context.clock.hold(QDateTime(QDate(2024, 5, 2), QTime(9, 0)));
    open("/question_screen");
    EXPECT_EQ(top<QuestionLogic>()->entries().size(), 1u);
}

TEST_F(ServicePages, ALongChatOpensAsFastAsANewOne)
{
    start("/main_screen");
    const auto timeToOpen = [&] { // the best of a few, since others use the processor too
        qint64 best = 0;
        for (int i = 0; i < 6; ++i) {
            QElapsedTimer time;
            time.start();
            open("/question_screen");
            const qint64 took = time.nsecsElapsed();
            // The second run overwrites the first, which thus only warms up; the result is the
            // best of the last five.
            best = i < 2 ? took : std::min(best, took);
            back();
        }
        return best;
    };
    const qint64 empty = timeToOpen();
    open("/question_screen");
    auto* chat = top<QuestionLogic>();
    while (chat->entries().size() < 100) {
        // A question adds two entries, so the sizes 1, 3 and 5 give the categories 2, 1 and 3. The
        // 200 ms outlast the 100 ms that a reply takes.
        chat->askCategory(1 + int(chat->entries().size()) % 3);
        advance(200);
    }
    back();
    const qint64 full = timeToOpen();
    printf("a chat of 100 entries opens in %.2f times the time of an empty one\n", double(full) / double(empty));
    constexpr qint64 frame = 16'000'000; // nanoseconds; a slow machine gets some more
    // The limit is 10 frames of 16 ms, so 160 ms above the empty chat.
    EXPECT_LT(full, empty + 10 * frame);
}

TEST_F(ServicePages, HelpIsFoundWithoutALogin)
{
    start("/main_screen");
    open("/customer_feedback_screen");
    picture("help");
    const QSize usual = shell->window.size();
    // A lower window leaves the page something to scroll.
    shell->window.resize(390, 600);
    advance(100);
    const QPointF button = item("feedback")->mapToScene({30, 30});
    drag(button, button - QPointF(0, 150));
    EXPECT_GT(property("help", "contentY").toDouble(), 50) << "a drag scrolls wherever it begins";
    // The drag began on the button, which must not take it for a press.
    EXPECT_EQ(topRoute(), "/customer_feedback_screen");
    item("help")->setProperty("contentY", 0);
    shell->window.resize(usual);
    press("question0");
    picture("help-answer");
    EXPECT_TRUE(find("answer0.0"));
    press("service");
    EXPECT_EQ(topRoute(), "/custom_service_screen");
    picture("service");
    press("telAction");
    EXPECT_EQ(toast(), "复制成功");
}

} // namespace portal
