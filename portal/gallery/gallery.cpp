#include "portal/gallery/gallery.h"

#include "portal/api/model.h"
#include "portal/app/core/app_context.h"
#include "portal/app/core/list_logic.h"
#include "portal/app/core/toast.h"
#include "portal/app/theme/theme_util.h"
#include "portal/app/views/dialogs.h"

#include <QBuffer>
#include <QFile>
#include <QPainter>

namespace portal {

namespace {

const QString galleryAddress = "http://gallery.invalid/";

// A wide picture with a number in it, as PNG.
QByteArray paintPicture(int number)
{
    QImage picture(640, 360, QImage::Format_RGB32);
    QPainter painter(&picture);
    painter.setRenderHint(QPainter::Antialiasing);
    QLinearGradient sky(0, 0, 640, 360);
    sky.setColorAt(0, QColor::fromHsl(number * 47 % 360, 130, 170));
    sky.setColorAt(1, QColor::fromHsl((number * 47 + 50) % 360, 140, 90));
    painter.fillRect(picture.rect(), sky);
    painter.setPen(Qt::NoPen);
    painter.setBrush(QColor(255, 255, 255, 50));
    for (int hill = 0; hill < 5; ++hill)
        painter.drawEllipse(QPointF(hill * 160, 380), 150, 90 + (number * 31 + hill * 53) % 90);
    QFont font = painter.font();
    font.setPixelSize(130);
    font.setBold(true);
    painter.setFont(font);
    painter.setPen(Qt::white);
    painter.drawText(picture.rect(), Qt::AlignCenter, QString::number(number));
    QByteArray bytes;
    QBuffer buffer(&bytes);
    picture.save(&buffer, "PNG");
    return bytes;
}

const QString longText =
    "亲爱的放灯人：\n\n这是一段很长的说明，用来检查弹窗里的文字是否可以滚动。"
    "标题、正文和按钮都应当完整可见，滚动条应当跟随文字移动。\n\n"
    "一、请妥善保管您的账号与密码，不要向任何人透露。\n二、请合理安排游戏时间，享受健康生活。\n"
    "三、如果页面加载失败，请检查网络后重试。\n四、English words and 12345 stand between the others.\n\n";

} // namespace

class GalleryLogic : public PageLogic {
    Q_OBJECT
    Q_PROPERTY(int tab MEMBER m_tab NOTIFY changed)
    Q_PROPERTY(bool covered MEMBER m_covered NOTIFY changed)
    Q_PROPERTY(QString answer MEMBER m_answer NOTIFY changed)
public:
    Q_INVOKABLE void switchTheme()
    {
        theme().setMode(theme().isDarkMode() ? RJThemeMode::LIGHT_MODE : RJThemeMode::DARK_MODE);
    }
    Q_INVOKABLE void toast(bool centred) { showToast("已复制到剪贴板", centred); }
    Q_INVOKABLE void cover()
    {
        m_covered = true;
        emit changed();
        spawn([this] { return uncover(); });
    }
    Q_INVOKABLE void ask(int which)
    {
        spawn([this, which] { return askDialog(which); });
    }
    Q_INVOKABLE void busy()
    {
        spawn([this] { return beBusy(); });
    }
    Q_INVOKABLE void sheet()
    {
        router().show("gallery/GallerySheet.qml", std::make_shared<GalleryLogic>(), {.kind = PageKind::Sheet});
    }
    Q_INVOKABLE void pictures(const QStringList& urls) { showImageGallery(urls, 1); }
    Q_INVOKABLE void floatPicture(qreal x, qreal y) { showOverlayOnce("gallery/GalleryHint.qml", nullptr, {x, y}); }

signals:
    void changed();

private:
    Task<> uncover()
    {
        co_await app().clock.pause(1500);
        m_covered = false;
        emit changed();
    }
    Task<> beBusy()
    {
        const auto dialog = showBusyDialog();
        co_await app().clock.pause(1500);
        dialog->close();
    }
    Task<> askDialog(int which)
    {
        DialogText text;
        text.message = "确定要删除这条游戏记录吗？删除后无法恢复。";
        text.secondText = "取消";
        Choice choice = Choice::None;
        if (which == 0) {
            choice = co_await showCommonDialog(text);
        } else if (which == 1) {
            text.title = "温馨提示";
            text.secondText = "";
            choice = co_await showAppDialog(text);
        } else {
            text.title = "用户协议与隐私政策";
            text.message = longText + longText + longText;
            text.mainText = "同意并继续";
            text.secondText = "不同意";
            DialogPicture picture;
            picture.name = "dialog_top";
            picture.closeBelow = true;
            choice = co_await showPictureDialog(text, picture);
        }
        m_answer = choice == Choice::Main ? "主按钮" : choice == Choice::Second ? "第二按钮" : "已关闭";
        emit changed();
    }

    int m_tab = 0;
    bool m_covered = false;
    QString m_answer;
};

MODEL(GalleryCard, (Text, title), (Text, detail), (Text, picture))

// Three hundred cards with pictures: what the longest lists of the app are like.
class GalleryListLogic : public ListLogic<GalleryCard> {
    Q_OBJECT
    Q_PROPERTY(bool hall MEMBER m_hall CONSTANT)
public:
    explicit GalleryListLogic(const Arguments& arguments) : m_hall(arguments.value<bool>("hall")) {}
    Q_INVOKABLE void enter(const QString& server) { showToast(server + "只是样例，不能进入"); }

private:
    Task<std::vector<GalleryCard>> loadPage(int page) override
    {
        co_await app().clock.pause(300);
        std::vector<GalleryCard> cards;
        for (int number = page * 100 - 99; number <= page * 100 && page <= 3; ++number) {
            GalleryCard& card = cards.emplace_back();
            card.title = QString("浮灯 %1 区").arg(number);
            card.detail = QString("今日 %1:00 开服").arg(8 + number % 14);
            card.picture = galleryAddress + QString::number(number);
        }
        co_return cards;
    }

    bool m_hall; // the looks of the game hall's lists
};

FetchPicture withGalleryPictures(FetchPicture others)
{
    return [others](const QUrl& address) {
        if (!address.toString().startsWith(galleryAddress))
            return others(address);
        static std::array<QByteArray, 12> painted;
        bool isNumber = false;
        const int number = address.fileName().toInt(&isNumber);
        const Answer<QByteArray> answer;
        if (isNumber) {
            QByteArray& bytes = painted[size_t(number) % painted.size()];
            if (bytes.isEmpty())
                bytes = paintPicture(number);
            answer.give(bytes);
        } else if (QFile moving(":/qt/qml/portal/assets/images/bonus_points/prize_get_success_icon.gif");
                   address.fileName() == "moving.gif" && moving.open(QFile::ReadOnly)) {
            answer.give(moving.readAll());
        } else {
            answer.give({});
        }
        return answer.future();
    };
}

std::span<const Route> galleryRoutes()
{
    static const Route rows[]{
        {"/gallery_screen", "gallery/GalleryPage.qml", Login::No, make<GalleryLogic>},
        {"/gallery_list_screen", "gallery/GalleryListPage.qml", Login::Yes, make<GalleryListLogic>},
    };
    return rows;
}

} // namespace portal

#include "gallery.moc"
