#include "portal/testing/backend.h"

#include "portal/app/views/dialogs.h"
#include "portal/app/views/movie_picture.h"

#include <QFile>
#include <QMouseEvent>

namespace portal {
namespace {

class Views : public AppTest {
public:
    // Lays a piece of QML over the whole window.
    QQuickItem* lay(const QByteArray& qml)
    {
        QQmlComponent component(&shell->engine);
        component.setData("import QtQuick\nimport portal\n" + qml, QUrl("test.qml"));
        auto* item = qobject_cast<QQuickItem*>(component.create());
        EXPECT_TRUE(item) << component.errorString().toStdString();
        if (item) {
            item->setParent(&shell->window); // which deletes it
            item->setParentItem(shell->window.contentItem());
            item->setSize(shell->window.size());
        }
        settle();
        return item;
    }
};

TEST_F(Views, MarqueeRunsAndTickerTurns)
{
    start("/gallery_screen");
    advance(3000);
    EXPECT_LT(property("line", "x").toDouble(), -15);
    advance(20000);
    EXPECT_GE(item("line")->x() + item("line")->width(), item("line")->parentItem()->width() - 0.5)
        << "its end stays in sight";
}

TEST_F(Views, TypedTextIsCountedInWholeCharacters)
{
    start("/login_screen");
    QQuickItem* field = item("accountText");
    const auto typed = [&](const QString& text) {
        QVariant kept;
        QMetaObject::invokeMethod(field, "clean", Q_RETURN_ARG(QVariant, kept), Q_ARG(QVariant, text));
        return kept.toString();
    };
    field->setProperty("limit", 3);
    EXPECT_EQ(typed("阿澈🏮🏮"), "阿澈🏮");
    EXPECT_EQ(typed("\u202aa\u200b\tc\ufeffh \r\n"), "ach") << "nobody would see why it is refused";
    EXPECT_EQ(typed("a c h "), "ach");
    field->setProperty("digits", true);
    EXPECT_EQ(typed("1a2b"), "12");
    field->setProperty("limit", 11);
    EXPECT_EQ(typed("+86 138 0000 0001"), "13800000001") << "as address books have it";
    field->forceActiveFocus();
    QObject* const input = shell->window.activeFocusItem();
    field->setProperty("text", "13800000001");
    input->setProperty("cursorPosition", 3);
    for (const char* digit : {"1", "2"}) {
        QInputMethodEvent event;
        event.setCommitString(digit);
        QCoreApplication::sendEvent(input, &event);
    }
    EXPECT_EQ(field->property("text"), "13812000000") << "in the order in which they were typed";
    field->setProperty("text", "");
    QInputMethodEvent composing("ach", {});
    QCoreApplication::sendEvent(input, &composing);
    EXPECT_FALSE(field->property("empty").toBool()) << "the hint would lie over the letters";
}

TEST_F(Views, EveryQuickTapOnAnIconCounts)
{
    start("/gallery_screen");
    tap("iconButton"); // brings it into view
    QQuickItem* icon = item("iconButton");
    int taps = 0; // each shows a toast
    QObject::connect(&shell->context.toast, &Toast::changed, icon, [&] { ++taps; });
    const QPointF place = icon->mapToScene(QPointF(12, 12));
    for (const QEvent::Type type : {QEvent::MouseButtonPress, QEvent::MouseButtonRelease, QEvent::MouseButtonPress,
                                    QEvent::MouseButtonDblClick, QEvent::MouseButtonRelease}) {
        const Qt::MouseButtons held = type == QEvent::MouseButtonRelease ? Qt::NoButton : Qt::LeftButton;
        QMouseEvent event(type, place, place, Qt::LeftButton, held, Qt::NoModifier);
        event.setTimestamp(quint64(shell->context.clock.ticks()));
        QCoreApplication::sendEvent(&shell->window, &event);
    }
    EXPECT_EQ(taps, 2);
}

TEST_F(Views, ButtonsHaveColoursOfTheirOwn)
{
    start("/main_screen");
    const QQuickItem* page = lay(R"(Column {
        GoldButton { colors: ["#ff0000"]; radius: 0 }
        GoldButton { colors: ["#ff0000"]; disabledColors: ["#0000ff"]; enabled: false; radius: 0 }
        GoldButton { colors: ["#ff0000", "#00ff00"]; direction: "right"; radius: 0 }
    })");
    const QImage shown = shell->window.grabWindow();
    const auto colour = [&](int button, qreal across) {
        const QQuickItem* item = page->childItems().at(button);
        const QPointF place = item->mapToScene(QPointF(item->width() * across, 4)) * shown.devicePixelRatio();
        return QColor(shown.pixel(place.toPoint()));
    };
    EXPECT_EQ(colour(0, 0.1), QColor("#ff0000"));
    EXPECT_EQ(colour(1, 0.1), QColor("#0000ff"));
    EXPECT_GT(colour(2, 0.05).red(), 200);
    EXPECT_GT(colour(2, 0.95).green(), 200);
}

TEST_F(Views, ALongDialogFitsALowWindow)
{
    start("/main_screen");
    shell->window.resize(844, 390);
    settle();
    openDialog({.title = "横屏", .message = QString("放灯的人要早些到河边。\n").repeated(40), .secondText = "以后再说"},
               DialogPicture{.name = "dialog_top", .closeBelow = true});
    advance(300);
    picture("dialog-low-window");
    const QQuickItem* dialog = shell->router->top()->item();
    EXPECT_GE(dialog->mapToScene({0, 0}).y(), 0);
    EXPECT_LE(dialog->mapToScene({0, dialog->height()}).y(), 390);
    EXPECT_GE(property("messageBox", "height").toDouble(), 40);
}

TEST_F(Views, AFloatingHintMayComeBackWhileItLeaves)
{
    start("/main_screen");
    showOverlayOnce("gallery/GalleryHint.qml", nullptr, {20, 20});
    showOverlayOnce("gallery/GalleryHint.qml", nullptr, {20, 20});
    EXPECT_EQ(shell->router->entries().size(), 2u) << "there is only one";
    hideFloatingOverlay();
    advance(50);
    showOverlayOnce("gallery/GalleryHint.qml", nullptr, {20, 20});
    EXPECT_EQ(shell->router->entries().size(), 2u);
}

TEST_F(Views, AZoomedPictureStaysOnTheScreen)
{
    start("/main_screen");
    showImageGallery({"http://gallery.invalid/1"}, 0);
    advance(700);
    tapAt({195, 500});
    tapAt({195, 500});
    QQuickItem* shown = item("picture");
    EXPECT_EQ(shown->scale(), 2);
    for (int times = 0; times < 4; ++times)
        drag({20, 500}, {380, 700});
    EXPECT_NEAR(shown->x(), shown->width() / 2, 1) << "its edge is as far as it goes";
    EXPECT_NEAR(shown->y(), shown->height() / 2, 1);
}

using PictureCache = BackendTest;

TEST_F(PictureCache, KeepsPicturesWhoseServerSaysNothing)
{
    sample::WebServer server;
    // First a Wi-Fi's login page answers in the picture's place.
    const std::string page = "<html>", picture = "GIF89a";
    std::atomic<int> answers = 0;
    server.Handle("/a.png",
                  [&](const sample::WebQuery&) { return sample::WebAnswer{.body = answers++ ? picture : page}; });
    const QTemporaryDir folder;
    for (int showing = 0; showing < 3; ++showing) {
        const FetchPicture fetch = picturesFromNet(folder.path());
        const QFuture<QByteArray> bytes = fetch(QUrl(QString::fromStdString(server.Address() + "/a.png")));
        while (!bytes.isFinished())
            QCoreApplication::processEvents(QEventLoop::WaitForMoreEvents);
        EXPECT_EQ(bytes.result().toStdString(), showing ? picture : page);
    }
    EXPECT_EQ(server.Asked().size(), 2u);
}

// The picture's own times count, on the app's clock.
TEST_F(Views, ANetworkGifMovesAndABrokenOneKeepsItsPlaceholder)
{
    QFile gif(":/qt/qml/portal/assets/images/bonus_points/prize_get_success_icon.gif");
    ASSERT_TRUE(gif.open(QFile::ReadOnly));
    start("/gallery_screen");
    EXPECT_TRUE(property("movie", "ready").toBool());
    const QImage first = picture("movie-1");
    advance(400);
    EXPECT_NE(picture("movie-2"), first);
    item("movie")->setProperty("url", "http://nowhere.test/x.GIF?y=1");
    settle();
    EXPECT_FALSE(property("movie", "ready").toBool());
    EXPECT_FALSE(property("movie", "loading").toBool());
}

TEST_F(Views, AMovieWhoseFileComesAfterTheAppHasEndedRests)
{
    QFile gif(":/qt/qml/portal/assets/images/bonus_points/prize_get_success_icon.gif");
    ASSERT_TRUE(gif.open(QFile::ReadOnly));
    start("/main_screen");
    const Answer<QByteArray> file;
    MoviePicture::fetch = [file](const QUrl&) { return file.future(); };
    MoviePicture movie; // as a list's row that isn't shown any more
    movie.setUrl(QUrl("http://a.test/1.gif"));
    stop();
    file.give(gif.readAll());
    settle();
    EXPECT_TRUE(movie.ready());
}

TEST_F(Views, ThePictureGalleryTriesThreeTimesAndCounts)
{
    start("/main_screen");
    pictures["http://a.test/2"] = "no picture";
    showImageGallery({"http://gallery.invalid/1", "http://a.test/2", "http://a.test/3"}, 1);
    advance(700);
    EXPECT_EQ(text("counter"), "2/3");
    advanceUntil([&] { return picturesAsked["http://a.test/2"] > 0; });
    drag({300, 400}, {20, 400});
    advance(700);
    EXPECT_EQ(text("counter"), "3/3");
    advanceUntil([&] { return picturesAsked["http://a.test/3"] == 3; });
    advance(700);
    EXPECT_EQ(picturesAsked["http://a.test/3"], 3);
    EXPECT_EQ(picturesAsked["http://a.test/2"], 1) << "it came, though it is none";
    for (int page = 2; page > 0; --page) {
        drag({20, 400}, {300, 400});
        advance(700);
        EXPECT_EQ(text("counter"), QString("%1/3").arg(page));
    }
    picture("picture-gallery");
    tapAt({28, 67});
    advance(300);
    EXPECT_EQ(topRoute(), "/main_screen");
}

TEST_F(Views, TheKeyboardMakesRoomOnLoginPages)
{
    start("/login_screen");
    const double height = shell->window.height();
    EXPECT_NEAR(property("body", "contentHeight").toDouble(), height - 80, 0.1);
    item("body")->setProperty("keyboard", true);
    EXPECT_NEAR(property("body", "contentHeight").toDouble(), height * 1.3 - 80, 0.1);
    item("body")->setProperty("contentY", 100);
    item("body")->setProperty("keyboard", false);
    advance(220);
    EXPECT_NEAR(property("body", "contentY").toDouble(), 0, 0.1);
}

TEST(Dialogs, EstimateLinesByHalfAndFullWidths)
{
    struct Case {
        const char* name;
        int width, size;
        QString text;
        int lines;
    };
    const Case cases[]{
        {"nothing", 120, 12, "", 0},
        {"no wider than one character", 120, 12, "长", 0},
        {"ten full characters", 120, 12, "一二三四五六七八九十", 1},
        {"twelve need a second line", 120, 12, "一二三四五六七八九十一二", 2},
        {"half widths", 120, 12, QString(40, 'a'), 2},
        {"an empty part is a line", 120, 12, "一二三四五六七八九十\n", 2},
    };
    for (const Case& c : cases)
        EXPECT_EQ(estimateLineCount(c.width, c.size, c.text), c.lines) << c.name;
}

TEST(Pictures, FitTheirBox)
{
    struct Case {
        const char* fit;
        QSizeF picture;
        QRectF place;
    };
    const Case cases[]{
        {"fill", {100, 100}, {0, 0, 200, 100}},      {"cover", {100, 100}, {0, -50, 200, 200}},
        {"contain", {100, 100}, {50, 0, 100, 100}},  {"width", {100, 100}, {0, -50, 200, 200}},
        {"height", {100, 100}, {50, 0, 100, 100}},   {"banner", {1920, 1080}, {0, -6.25, 200, 112.5}},
        {"banner", {1000, 1000}, {50, 0, 100, 100}},
    };
    for (const Case& c : cases)
        EXPECT_EQ(placePicture(c.picture, {200, 100}, c.fit), c.place) << c.fit;
}

} // namespace
} // namespace portal
