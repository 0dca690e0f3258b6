// The pages about the user, against the sample backend's accounts.
#include "portal/account/avatar_crop.h"
#include "portal/account/me_page.h"
#include "portal/account/personal_data.h"
#include "portal/account/region_picker.h"
#include "portal/api/endpoints/games.h"
#include "portal/app/main/script.h"
#include "portal/games/followed_games.h"
#include "portal/games/played_list.h"
#include "portal/login/user_state.h"
#include "portal/testing/sample_pages.h"

#include <QBuffer>
#include <QPainter>
#include <QtGui/qtestsupport_gui.h>

namespace portal {
namespace {

// As a phone that was held upright takes it: lying, with a note to turn it.
QByteArray phonePhoto(QSize size)
{
    QImage photo(size, QImage::Format_RGB32);
    QPainter painter(&photo);
    painter.fillRect(photo.rect(), Qt::darkBlue);
    painter.fillRect(0, 0, size.width() / 2, size.height(), Qt::red); // the upper half, once it stands
    painter.end();
    QByteArray file;
    QBuffer buffer(&file);
    buffer.open(QBuffer::WriteOnly);
    photo.save(&buffer, "JPG", 80);
    const QByteArray turned = QByteArray::fromHex("ffe10022"
                                                  "457869660000"
                                                  "4d4d002a00000008"
                                                  "0001"
                                                  "011200030000000100060000"
                                                  "00000000");
    return file.insert(2, turned);
}

} // namespace

class MePages : public SamplePages {
public:
    MePages() { host.answers["requestPermission"] = "granted"; }

    void showMe()
    {
        tap("navigation/me");
        advance(600);
        if (find("messageBox")) // it asks for the real name once
            press("second");
    }
    PersonalDataLogic* profile() { return qobject_cast<PersonalDataLogic*>(shell->router->top()->logic().get()); }
    QString value(const char* row) { return text(QString(row) + "Value"); }
    std::string code(const char* phone) const { return server.CodeFor(phone); }

    // Two fingers move apart, to twice their distance.
    void spreadFingers(const QPoint& middle)
    {
        struct Fingers : QTest::QTouchEventSequence {
            Fingers(QWindow* window, QPointingDevice* screen) : QTouchEventSequence(window, screen, false) {}
        };
        static QPointingDevice* const screen = QTest::createTouchDevice();
        Fingers fingers(&shell->window, screen);
        for (const int apart : {40, 50, 60, 70, 80}) {
            for (const int finger : {0, 1}) {
                const QPoint place = middle + QPoint(finger == 0 ? -apart : apart, 0);
                apart == 40 ? fingers.press(finger, place) : fingers.move(finger, place);
            }
            fingers.commit();
            picture("avatar-zoomed"); // moves arrive with the next frame
        }
        for (const int finger : {0, 1})
            fingers.release(finger, middle + QPoint(finger == 0 ? -80 : 80, 0));
        fingers.commit();
    }
};

TEST_F(MePages, EachPackageHasItsOwnEntries)
{
    startAs("ache", "lantern1");
    showMe();
    picture("me");
    const struct {
        PackageType package;
        bool computer, scanner;
    } cases[]{{PackageType::Common, false, true},
              {PackageType::KwzMulti, true, true},
              {PackageType::QwyMulti, false, false},
              {PackageType::CPS, false, true}};
    for (const auto& [package, computer, scanner] : cases) {
        shell->context.config.packageType = package;
        const auto page = std::make_shared<MePageLogic>();
        QStringList names;
        for (const QVariant& entry : page->services())
            names += entry.toMap()["name"].toString();
        EXPECT_EQ(names.contains("ic_computer"), computer) << int(package);
        EXPECT_EQ(page->scansCodes(), scanner) << int(package);
        EXPECT_TRUE(names.contains("ic_setting"));
    }
}

TEST_F(MePages, TheSecondOfTwoQuickTapsPressesNothing)
{
    startAs("ache", "lantern1");
    showMe();
    const QPointF place = bringIntoSight(*item("ic_setting"));
    for (int i = 0; i < 2; ++i) {
        tapAt(place);
        advance(150);
    }
    advance(600);
    EXPECT_EQ(topRoute(), "/setting_screen");

    press("profile");
    EXPECT_EQ(topRoute(), "/personal_data_screen");
    const QPointF corner = bringIntoSight(*item("back"));
    for (int i = 0; i < 2; ++i) {
        tapAt(corner);
        advance(150);
    }
    advance(600);
    EXPECT_EQ(topRoute(), "/setting_screen") << "what a page uncovers as it closes isn't meant, either";
}

TEST_F(MePages, AFailedRequestLeavesTheEntriesInReach)
{
    startAs("ache", "lantern1");
    online = false;
    tap("navigation/me");
    advance(600);
    EXPECT_EQ(toast(), "加载失败，请检查网络是否正常~");
    if (find("messageBox"))
        press("second");
    press("ic_setting");
    EXPECT_EQ(topRoute(), "/setting_screen");
}

TEST_F(MePages, AFailedRefreshKeepsThePointsOfItsUser)
{
    startAs("ache", "lantern1");
    showMe();
    const QString known = text("pointsTitle");
    EXPECT_GT(known.size(), QString("积分").size());
    online = false;
    shell->context.events.post(AppResumedEvent{});
    settle();
    EXPECT_EQ(toast(), "加载失败，请检查网络是否正常~");
    EXPECT_EQ(text("pointsTitle"), known);
    shell->user.clearSession();
    settle();
    EXPECT_EQ(text("pointsTitle"), "积分");
}

TEST_F(MePages, WhatIsKnownOfTheUserChangesEverywhereAndStays)
{
    startAs("ache", "lantern1");
    open("/personal_data_screen");
    picture("personal-data");
    press("nickname");
    EXPECT_EQ(topRoute(), "/change_nickname_screen");
    type("name", "灯河阿澈");
    press("save");
    EXPECT_EQ(topRoute(), "/personal_data_screen");
    EXPECT_EQ(value("nickname"), "灯河阿澈");

    press("region");
    picture("region");
    auto* picker = qobject_cast<RegionPickerLogic*>(shell->router->top()->logic().get());
    ASSERT_TRUE(picker);
    const int first = picker->property("province").toInt();
    for (int i = 0; i < 3; ++i) {
        tapAt(item("provinces")->mapToScene({90, 157})); // the name below the middle one
        advance(250);
    }
    advance(1000);
    EXPECT_EQ(picker->property("province").toInt(), first + 3);
    picker->turnProvince(int(RegionPickerLogic::provinceNames().indexOf("浙江")));
    tap("confirm"); // before the wheel has come to rest
    advance(400);
    EXPECT_EQ(value("region"), "浙江 杭州");

    start("/main_screen");
    EXPECT_EQ(userState().nickName(), "灯河阿澈");
    open("/personal_data_screen");
    EXPECT_EQ(value("region"), "浙江 杭州");
    back();
    showMe();
    EXPECT_EQ(text("user"), "灯河阿澈");
}

TEST_F(MePages, APhotoBecomesTheAvatar)
{
    startAs("ache", "lantern1");
    open("/personal_data_screen");
    host.answers["pickImages"] = QVariantList{phonePhoto({4000, 3000})};
    const QVariant granted = std::exchange(host.answers["requestPermission"], "denied");
    press("avatar");
    press("album");
    EXPECT_FALSE(find("album")) << "without the album there is nothing to choose";
    host.answers["requestPermission"] = granted;
    press("avatar");
    press("album");
    advanceUntil([&] { return profile() && profile()->editingAvatar(); });
    advance(300);
    AvatarCrop& crop = *qobject_cast<AvatarCrop*>(profile()->crop());
    EXPECT_EQ(crop.photo().size(), QSize(1536, 2048)) << "upright, and no larger than it has to be";
    picture("avatar-editor");
    const double before = crop.offset().y();
    const QPointF middle(shell->window.width() / 2.0, shell->window.height() / 2.0);
    drag(middle, middle + QPointF(0, 500));
    EXPECT_GT(crop.offset().y(), before + 300);
    const double small = crop.scale();
    spreadFingers(middle.toPoint());
    EXPECT_NEAR(crop.scale(), small * 2, small * 0.01) << "twice as far apart, twice as large";
    tap("rotate");
    EXPECT_EQ(crop.angle(), 270);
    for (int i = 0; i < 3; ++i)
        tap("rotate");
    crop.zoom(-10);
    const QImage avatar = crop.cut();
    for (const QPoint corner : {QPoint(0, 0), {255, 0}, {0, 255}, {255, 255}})
        EXPECT_EQ(avatar.pixelColor(corner).alpha(), 255) << "the photo covers the frame";
    EXPECT_GT(avatar.pixelColor(128, 20).red(), 200) << "the upper half of the photo";

    online = false;
    press("saveAvatar");
    EXPECT_TRUE(profile()->editingAvatar()) << "a failed upload keeps the editor";
    online = true;
    press("saveAvatar");
    EXPECT_FALSE(profile()->editingAvatar());
    const QString address = userState().user->headImg.value_or("");
    EXPECT_TRUE(address.contains("/uploads/")) << address.toStdString();
    EXPECT_EQ(QImage::fromData(QByteArray::fromStdString(server.Upload(address.section('/', -1).toStdString()))).size(),
              QSize(256, 256));
    start("/main_screen");
    EXPECT_EQ(userState().user->headImg, address);
}

TEST_F(MePages, BindingAPhoneTakesTheRiskAway)
{
    startAs("xiaotang", "lantern2");
    open("/personal_data_screen");
    EXPECT_EQ(value("phone"), "未绑定(有风险)");
    EXPECT_TRUE(find("risk"));
    press("phone");
    picture("bind-phone");
    type("phone", "13900000007");
    press("send");
    type("code", QString::fromStdString(code("13900000007")));
    turn = {"/qvx/user/bindTel", Line::Lossy};
    press("submit");
    EXPECT_EQ(topRoute(), "/bind_phone_screen") << "nobody knows yet";
    line = Line::Good;
    press("submit");
    EXPECT_EQ(toast(), "手机号码绑定成功");
    EXPECT_EQ(value("phone"), "139******07");

    press("phone");
    advance(60'000); // one code a minute
    online = false;
    press("send");
    EXPECT_EQ(toast(), "加载失败，请检查网络是否正常~");
    online = true;
    advance(60'000);
    press("send");
    type("code", QString::fromStdString(code("13900000007")));
    press("submit");
    EXPECT_EQ(toast(), "手机号码解绑成功");
    EXPECT_EQ(value("phone"), "未绑定(有风险)");
}

TEST_F(MePages, ANewPasswordLogsOut)
{
    startAs("ache", "lantern1");
    open("/personal_data_screen");
    press("password");
    picture("identity-check");
    press("byPhone");
    type("code", QString::fromStdString(code("13800000001")));
    press("submit");
    picture("new-password");
    type("password", "newlantern1");
    type("again", "newlantern2");
    EXPECT_TRUE(find("differ")) << "a grey button alone says nothing";
    picture("passwords-differ");
    type("again", "newlantern1");
    EXPECT_FALSE(find("differ"));
    turn = {"/smallTarget/editPassword", Line::Lossy};
    press("submit");
    EXPECT_TRUE(userState().isLoggedIn()) << "nobody knows yet";
    line = Line::Good;
    press("submit");
    EXPECT_FALSE(userState().isLoggedIn());
    tap("main");
    advance(800);
    EXPECT_EQ(topRoute(), "/main_screen");
    open("/login_screen");
    loginByPassword("ache", "lantern1");
    EXPECT_EQ(toast(), "账号或密码错误");
    type("password", "newlantern1");
    press("login");
    EXPECT_TRUE(userState().isLoggedIn());
}

TEST_F(MePages, AnAppealIsFiledWithoutALogin)
{
    host.answers["pickImages"] = QVariantList{phonePhoto({800, 600})};
    start("/main_screen");
    open("/account_appeal_statement_screen");
    picture("appeal-rules");
    tap("agree");
    EXPECT_FALSE(property("start", "enabled").toBool()) << "five seconds to read";
    advance(5000);
    press("start");
    type("account", "ache");
    press("start");
    EXPECT_EQ(topRoute(), "/account_appeal_screen");
    press("option0");
    type("name", "阿澈");
    type("card", "11010119900101001X");
    type("phone", "13700000001");
    for (const QString pictures : {"idPhoto", "recharges"}) {
        press(pictures + "Add");
        advanceUntil([&] { return find(pictures + "0"); });
    }
    picture("appeal-form");
    online = false;
    press("submit");
    EXPECT_EQ(toast(), "加载失败，请检查网络是否正常~");
    EXPECT_EQ(topRoute(), "/account_appeal_screen");
    EXPECT_EQ(property("nameText", "text"), "阿澈");
    online = true;
    press("submit");
    picture("appeal-check");
    press("send");
    type("code", QString::fromStdString(code("13700000001")));
    press("submit");
    EXPECT_EQ(topRoute(), "/account_appeal_success_screen");
    EXPECT_TRUE(text("numberValue").contains(">SS")) << text("numberValue").toStdString();
    picture("appeal-result");
}

TEST_F(MePages, ManyPlayedServersFoldOutAndGo)
{
    startAs("ache", "lantern1");
    for (int i = 0; i < 100; ++i) {
        const Body game{QByteArray::fromStdString(OrderedJson{{"serverId", 500 + i},
                                                              {"serverName", "灯 " + std::to_string(i)},
                                                              {"groupId", 40 + i / 50},
                                                              {"groupName", "组 " + std::to_string(i / 50)},
                                                              {"mainAgentName", "浮灯·初渡版"}}
                                                      .dump())};
        spawn(nullptr, [game] { return [](Body game) -> Task<> { co_await api(ep::addPlayed, game); }(game); });
        settle();
    }
    open("played_list_screen");
    auto* list = qobject_cast<PlayedGamesLogic*>(shell->router->top()->logic().get());
    ASSERT_TRUE(list);
    const int open = list->rows().count(); // the latest game's servers show
    tap("game");
    advance(900);
    const int games = list->rows().count();
    EXPECT_EQ(games, open - 50);
    tap("game");
    advance(900);
    EXPECT_EQ(list->rows().count(), open);
    picture("played-list");
    item("list")->setProperty("contentY", 1234);
    shell->context.events.post(AppResumedEvent{});
    advance(400);
    EXPECT_NEAR(property("list", "contentY").toDouble(), 1234, 1) << "new rows move nobody";
    item("list")->setProperty("contentY", 0);
    advance(100);
    tap("game");
    advance(900);

    press("manage");
    back();
    EXPECT_FALSE(list->editing()) << "the back key leaves the choice, not the page";
    press("manage");
    tap("tick");
    press("deleteGames");
    picture("played-delete");
    press("second");
    EXPECT_EQ(list->rows().count(), games - 1) << "the game with all its servers";
}

TEST_F(MePages, WithoutFollowedGamesThereIsNothingToManage)
{
    startAs("ache", "lantern1");
    open("collection_list_screen");
    picture("followed");
    auto* list = qobject_cast<FollowedGamesLogic*>(shell->router->top()->logic().get());
    ASSERT_TRUE(list);
    press("enter0");
    EXPECT_EQ(topRoute(), "/server_detail_screen");
    back();
    press("manage");
    press("selectAll");
    press("deleteGames");
    press("second");
    EXPECT_EQ(list->rows().count(), 0);
    EXPECT_FALSE(list->editing());
    EXPECT_TRUE(find("nothingFollowed"));
}

} // namespace portal
