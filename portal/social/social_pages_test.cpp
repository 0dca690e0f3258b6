// Rankings, medals, sharing and invitations, against the sample backend.
#include "common/json.h"
#include "portal/api/client_version.h"
#include "portal/login/qr_code.h"
#include "portal/login/user_state.h"
#include "portal/social/invite.h"
#include "portal/social/medals.h"
#include "portal/social/share.h"
#include "portal/testing/sample_pages.h"

#include "sample/server/portal_pages.h"

#include <QClipboard>
#include <QGuiApplication>

namespace portal {

class SocialPages : public SamplePages {
public:
    SocialPages()
    {
        host.answers["isPermissionGranted"] = true;
        host.answers["requestPermission"] = "granted";
        host.answers["saveImageToGallery"] = QVariantMap{{"isSuccess", true}};
        host.answers["getInviteIcon"] = QByteArray();
    }
    template <class Logic>
    Logic* top()
    {
        auto* logic = qobject_cast<Logic*>(shell->router->top()->logic().get());
        EXPECT_TRUE(logic) << topRoute().toStdString();
        return logic;
    }
    QVariant lastArgument(const QString& method) const
    {
        for (auto call = host.calls.rbegin(); call != host.calls.rend(); ++call)
            if (call->first == method)
                return call->second;
        return {};
    }
};

TEST_F(SocialPages, TheSavedCardHasACodeThatAScannerReads)
{
    startAs("ache", "lantern1");
    open("/invite_make_money_screen");
    advance(300);
    picture("invite");
    const QVariantMap invite = top<InviteMakeMoneyLogic>()->invite();
    const QString link = invite["inviteUrl"].toString();
    ASSERT_TRUE(link.contains("code=DENG0")) << link.toStdString();
    const QString code = invite["qrCodes"].toList().value(0).toMap()["qrCode"].toString();
    pictures[code] = QByteArray::fromStdString(sample::QrPicture(link.toStdString()));
    press("cards");
    picture("invite-cards");
    advance(2100);
    tap("saveCard");
    picture("invite-saving"); // a frame is drawn
    advance(100);
    EXPECT_EQ(toast(), "保存成功");
    const QImage card = QImage::fromData(lastArgument("saveImageToGallery").toMap()["imageBytes"].toByteArray());
    EXPECT_GT(card.width(), 800);
    EXPECT_EQ(readQrCode(card), link);
}

TEST_F(SocialPages, AFriendsCodeIsTakenOnce)
{
    startAs("xiaotang", "lantern2");
    shell->context.clock.hold(QDateTime::currentDateTime());
    open("/invite_make_money_screen");
    advance(300);
    press("enterCode");
    picture("invite-code");
    tapAt({20, 20});
    EXPECT_TRUE(find("bind")) << "a tap beside it may be a slip";
    back();
    EXPECT_FALSE(find("bind")) << "the back key isn't";
    press("enterCode");
    type("code", "LAMP99");
    press("bind");
    EXPECT_EQ(toast(), "邀请码不正确");
    type("code", "DENG01");
    press("bind");
    EXPECT_EQ(toast(), "绑定成功");
    EXPECT_FALSE(find("enterCode"));
    back();
    open("/invite_make_money_screen");
    advance(300);
    EXPECT_FALSE(find("enterCode"));
}

TEST_F(SocialPages, EachPackageSharesItsOwnLink)
{
    start("/main_screen");
    host.answers["wechatShare"] = {};
    files["/app/logger/config/detail"] = R"({"code": 0, "status": true, "entity": "http://own.test/"})";
    const QString site = "http://site.test/", package = "http://files.test/app.apk", own = "http://own.test/";
    const QString page = settings.text("downloadPageUrl") + "?down=" + package;
    clientVersion().AppMainWebPage = site;
    clientVersion().url = {package};
    const struct {
        PackageType type;
        QString shared, copied;
    } cases[]{{PackageType::Common, page, package},
              {PackageType::QwyMulti, site, site},
              {PackageType::KwzMulti, own, own},
              {PackageType::CPS, site, package}};
    for (const auto& [type, shared, copied] : cases) {
        shell->context.config.packageType = type;
        open("/share_screen");
        picture(QString("share-%1").arg(int(type)));
        top<SharePageLogic>()->copyLink(true);
        EXPECT_EQ(QGuiApplication::clipboard()->text(), copied) << int(type);
        top<SharePageLogic>()->shareToWeChat();
        settle();
        EXPECT_EQ(Json::parse(lastArgument("wechatShare").toString().toStdString())["url"], shared.toStdString())
            << int(type);
        back();
    }
}

TEST_F(SocialPages, MedalsAndRankings)
{
    startAs("ache", "lantern1");
    shell->router->open("/user_medal_screen");
    advance(100);
    const int level = top<UserMedalLogic>()->medals()[0].toMap()["level"].toInt();
    QStringList lit;
    for (int passed = 0; passed < 2500; passed += 50) {
        advance(50);
        if (const QString now = text("medal0Progress").section('/', 0, 0); lit.isEmpty() || lit.back() != now)
            lit += now;
    }
    QStringList upwards;
    for (int i = 0; i <= level; ++i)
        upwards += QString::number(i);
    EXPECT_GT(level, 1);
    EXPECT_EQ(lit, upwards) << "level by level";
    picture("medals");
    back();
    open("/user_rank_screen");
    advance(300);
    picture("rankings");
    press("rank2");
    picture("rankings-games");
    EXPECT_FALSE(find("unranked"));
}

} // namespace portal
