#include "portal/testing/app_test.h"

#include "portal/app/core/list_logic.h"

namespace portal {
namespace {

class Refresh : public AppTest {
public:
    void open()
    {
        start("/main_screen");
        shell->context.isLoggedIn = [] { return true; };
        shell->router->open("/gallery_list_screen");
        advance(1700);
    }
    ListLogicBase& logic() { return dynamic_cast<ListLogicBase&>(*shell->router->top()->logic()); }
    double offset() { return property("list", "contentY").toDouble() - property("list", "originY").toDouble(); }
};

TEST_F(Refresh, PullsToRefreshAndShowsTheOutcome)
{
    open();
    drag({195, 150}, {195, 250}); // too short
    advance(500);
    EXPECT_NE(logic().header(), ListLogicBase::Refreshing);
    EXPECT_NEAR(offset(), 0, 1);

    drag({195, 150}, {195, 600});
    EXPECT_EQ(logic().header(), ListLogicBase::Refreshing);
    EXPECT_EQ(text("refreshText"), "刷新中");
    advance(200);
    picture("refreshing");
    advance(250);
    EXPECT_EQ(text("refreshText"), "刷新完成");
    picture("refreshed");
    advance(1700);
    EXPECT_NEAR(offset(), 0, 1) << "the list is back at its top";
}

TEST_F(Refresh, LoadsMoreAtTheEndUntilThereIsNoMore)
{
    open();
    QQuickItem* list = item("list");
    const auto toTheEnd = [&] {
        QMetaObject::invokeMethod(list, "positionViewAtEnd");
        drag({195, 600}, {195, 300});
        advance(1200);
    };
    for (const int rows : {200, 300, 300}) {
        toTheEnd();
        EXPECT_EQ(list->property("count"), rows);
    }
    QMetaObject::invokeMethod(list, "positionViewAtEnd");
    advance(100);
    EXPECT_EQ(text("footerText"), "已显示全部");
    picture("list-end");
}

} // namespace
} // namespace portal
