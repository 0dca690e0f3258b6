// Rankings, medals, sharing and invitations, against the sample backend.
#include "portal/api/client_version.h"
#include "portal/login/qr_code.h"
#include "portal/login/user_state.h"
#include "portal/social/invite.h"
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
    clientVersion().AppMainWebPage = "http://site.test/";
    const QString package = clientVersion().firstUrl();
    const struct {
        PackageType type;
        QString copied;
    } cases[]{{PackageType::Common, package}, {PackageType::QwyMulti, "http://site.test/"}};
    for (const auto& [type, copied] : cases) {
        shell->context.config.packageType = type;
        QGuiApplication::clipboard()->setText("before");
        open("/share_screen");
        picture(QString("share-%1").arg(int(type)));
        top<SharePageLogic>()->copyLink(true);
        EXPECT_EQ(QGuiApplication::clipboard()->text(), copied.isEmpty() ? "before" : copied) << int(type);
        back();
    }
}

TEST_F(SocialPages, MedalsAndRankings)
{
    startAs("ache", "lantern1");
    open("/user_medal_screen");
    advance(2500);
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
