#include "portal/testing/app_test.h"

namespace portal {
namespace {

class Gallery : public AppTest {};

TEST_F(Gallery, FollowsTheThemeWhileItIsOpen)
{
    start("/gallery_screen");
    const QImage light = picture("gallery-light");
    tap("theme");
    advance(100);
    const QImage dark = picture("gallery-dark");
    EXPECT_GT(qGray(light.pixel(5, light.height() / 2)), 200);
    EXPECT_LT(qGray(dark.pixel(5, dark.height() / 2)), 60);
    item("scroll")->setProperty("contentY", 450);
    advance(100);
    picture("gallery-dark-2");
}

TEST_F(Gallery, OpensAndClosesEverythingThatFloats)
{
    start("/gallery_screen");
    const auto open = [&](const QString& button, const char* name) {
        tap(button);
        advance(300);
        picture(name);
    };
    const auto isGone = [&] { return shell->router->entries().size() == 1; };

    open("询问", "dialog-common");
    back();
    tapAt({20, 400});
    advance(300);
    EXPECT_FALSE(isGone()) << "only its buttons close a message";
    tap("second");
    advance(300);
    EXPECT_TRUE(isGone());

    open("标题弹窗", "dialog-titled");
    tap("main");
    advance(300);
    EXPECT_TRUE(isGone());

    open("长文弹窗", "dialog-picture");
    const double height = property("messageBox", "height").toDouble();
    EXPECT_NEAR(height, 844 * 0.4, 1) << "a long text scrolls in its box";
    tap("main");
    advance(300);
    EXPECT_TRUE(isGone());

    open("底部弹层", "sheet");
    tapAt({20, 100});
    advance(300);
    EXPECT_TRUE(isGone()) << "a tap outside closes a sheet";

    open("悬浮提示", "floating");
    tapAt({20, 800});
    advance(300);
    EXPECT_TRUE(isGone());

    shell->context.isLoggedIn = [] { return true; };
    open("hallList", "hall-list");
    advance(600);
    drag({195, 150}, {195, 700});
    advance(200);
    picture("hall-refreshing");
    advance(250);
    picture("hall-refreshed");
    tap("enter");
    EXPECT_TRUE(toast().endsWith("只是样例，不能进入")) << toast().toStdString();
    back();

    open("加载遮罩", "loading");
    advance(1500);
    open("忙碌", "busy");
    advance(1800);
    EXPECT_TRUE(isGone());
    open("底部提示", "toast");
    EXPECT_EQ(toast(), "已复制到剪贴板");
    advance(2300);
    EXPECT_EQ(toast(), "");
}

} // namespace
} // namespace portal
