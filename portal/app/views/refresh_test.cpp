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

TEST_F(Refresh, KeepsTheRoomAboveTheFirstRow)
{
    open();
    item("list")->parentItem()->setProperty("topInset", 40);
    drag({195, 150}, {195, 250});
    advance(500);
    EXPECT_NEAR(offset(), -40, 1);
    drag({195, 150}, {195, 600});
    advance(2200);
    EXPECT_NEAR(offset(), -40, 1) << "also after it refreshed";
}

TEST_F(Refresh, GridsPageToo)
{
    open();
    QQmlComponent component(&shell->engine);
    component.setData(R"(import QtQuick
        import portal
        Item {
            id: page
            required property var logic
            GridView {
                id: grid
                objectName: "grid"
                anchors.fill: parent
                model: page.logic.rows
                delegate: Item {}
            }
            Refresher { view: grid; logic: page.logic }
        })",
                      QUrl("grid.qml"));
    auto* page = qobject_cast<QQuickItem*>(
        component.createWithInitialProperties({{"logic", QVariant::fromValue<QObject*>(&logic())},
                                               {"parent", QVariant::fromValue(shell->window.contentItem())},
                                               {"width", 390},
                                               {"height", 844}}));
    ASSERT_TRUE(page) << component.errorString().toStdString();
    page->setParent(shell->router->top()->item()); // which deletes it in time
    advance(100);
    QQuickItem* grid = item("grid");
    EXPECT_EQ(grid->property("count"), 100);
    grid->setProperty("contentY", grid->property("contentHeight").toDouble() - 900);
    drag({195, 600}, {195, 300});
    advance(1200);
    EXPECT_EQ(grid->property("count"), 200);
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

TEST_F(Refresh, NewsMoveNobody)
{
    open();
    logic().loadMore();
    advance(1200);
    QQuickItem* list = item("list");
    for (const int row : {3, 150}) {
        QMetaObject::invokeMethod(list, "positionViewAtIndex", Q_ARG(int, row), Q_ARG(int, 0));
        list->setProperty("contentY", list->property("contentY").toDouble() + 11);
        const double before = offset();
        logic().renew();
        advance(1200);
        EXPECT_EQ(list->property("count"), 200);
        EXPECT_NEAR(offset(), before, 1);
    }
}

} // namespace
} // namespace portal
