#include "portal/app/views/dialogs.h"

#include "portal/app/core/app_context.h"

#include <QDebug>
#include <QQuickWindow>

namespace portal {

namespace {

std::weak_ptr<RouteEntry>& floating()
{
    static std::weak_ptr<RouteEntry> entry;
    return entry;
}

class BusyLogic : public PageLogic {
    Q_OBJECT
    Q_PROPERTY(QString text MEMBER m_text CONSTANT)
public:
    explicit BusyLogic(const QString& text) : m_text(text) {}

private:
    QString m_text;
};

struct TopNotice {
    std::shared_ptr<PageLogic> logic;
    QPointer<QQuickItem> item;
    Timer end;
};

TopNotice& topNotice()
{
    static TopNotice notice;
    return notice;
}

void removeTopNotice()
{
    delete topNotice().item; // before its controller, which its bindings read
    topNotice().logic.reset();
}

class GalleryViewLogic : public PageLogic {
    Q_OBJECT
    Q_PROPERTY(QStringList urls MEMBER m_urls CONSTANT)
    Q_PROPERTY(int initialIndex MEMBER m_index CONSTANT)
public:
    GalleryViewLogic(const QStringList& urls, int index) : m_urls(urls), m_index(index) {}

private:
    QStringList m_urls;
    int m_index;
};

class PreviewLogic : public PageLogic {
    Q_OBJECT
    Q_PROPERTY(QString picture MEMBER m_picture CONSTANT)
    Q_PROPERTY(bool cover MEMBER m_cover CONSTANT)
public:
    PreviewLogic(const QString& picture, bool cover) : m_picture(picture), m_cover(cover) {}

private:
    QString m_picture;
    bool m_cover;
};

} // namespace

Dialog::Dialog(DialogText text, DialogPicture picture) : m_text(std::move(text)), m_picture(std::move(picture)) {}

void Dialog::onInit()
{
    if (m_text.contentLogic)
        adopt(m_text.contentLogic);
}

void Dialog::change(DialogText text)
{
    text.content = m_text.content;
    text.contentLogic = m_text.contentLogic;
    m_text = std::move(text);
    emit changed();
}

void Dialog::setButtonColors(const QVariantList& colors)
{
    m_picture.buttonColors = colors;
    emit changed();
}

Task<Choice> Dialog::choice() const
{
    const QFuture<QVariant> closed = m_closed;
    const QVariant button = co_await closed;
    co_return Choice(button.toInt());
}

void Dialog::choose(int button)
{
    const auto mayClose = m_text.mayClose; // it may change the text
    if (!mayClose || mayClose(Choice(button)))
        close(button);
}

void Dialog::placeContent(QQuickItem* place)
{
    if (!hasContent())
        return;
    try {
        router().build(m_text.content, m_text.contentLogic.get(), place); // which gives it its width
    } catch (const std::exception& error) {
        qInfo("dialog without its content: %s", error.what());
    }
}

std::shared_ptr<Dialog> openDialog(DialogText text, std::optional<DialogPicture> picture)
{
    ShowOptions options;
    options.kind = PageKind::Dialog;
    options.dismissable = picture && picture->closesOutside;
    options.closesByBack = !picture && !text.title.isEmpty();
    const auto dialog = std::make_shared<Dialog>(std::move(text), picture.value_or(DialogPicture()));
    const char* page = picture ? "app/views/PictureDialog.qml" : "app/views/MessageDialog.qml";
    dialog->m_closed = router().show(page, dialog, options)->result();
    return dialog;
}

Task<Choice> showCommonDialog(DialogText text)
{
    text.title.clear();
    return openDialog(std::move(text))->choice();
}

Task<bool> confirm(QString question, QString no, QString yes)
{
    DialogText text;
    text.message = question;
    text.mainText = no;
    text.secondText = yes;
    const Choice choice = co_await showCommonDialog(text);
    co_return choice == Choice::Second;
}

Task<bool> confirmDelete(QString question)
{
    DialogText text;
    text.message = question;
    text.mainText = "取消";
    text.secondText = "删除";
    text.deletes = true;
    const Choice choice = co_await showCommonDialog(text);
    co_return choice == Choice::Second;
}

Task<> tell(QString message, QString button)
{
    DialogText text;
    text.message = message;
    text.mainText = button;
    co_await showCommonDialog(text);
}

Task<Choice> showAppDialog(DialogText text)
{
    return openDialog(std::move(text))->choice();
}

Task<Choice> showPictureDialog(DialogText text, DialogPicture picture)
{
    return openDialog(std::move(text), std::move(picture))->choice();
}

std::shared_ptr<RouteEntry> showBusyDialog(const QString& text)
{
    const auto logic = std::make_shared<BusyLogic>(text);
    return router().show("app/views/BusyDialog.qml", logic,
                         {.kind = PageKind::Busy, .dismissable = false, .closesByBack = true});
}

void showOverlayOnce(const QString& page, const std::shared_ptr<PageLogic>& logic, const QPointF& place)
{
    const auto entry = floating().lock();
    if (!entry || !entry->isOpen())
        floating() = router().show(page, logic, {.kind = PageKind::Floating, .place = place});
}

void hideFloatingOverlay()
{
    if (const auto entry = floating().lock())
        entry->close();
}

void showTopNotice(const QString& page, const std::shared_ptr<PageLogic>& logic)
{
    constexpr int shownMs = 60000;
    constexpr double aboveAll = 10000;
    const auto top = router().top();
    if (!top || !top->item() || !top->item()->window())
        return;
    removeTopNotice();
    TopNotice& notice = topNotice();
    QQmlEngine::setObjectOwnership(logic.get(), QQmlEngine::CppOwnership);
    notice.item = router().build(page, logic.get(), top->item()->window()->contentItem(), {{"z", aboveAll}});
    notice.logic = logic;
    notice.end = app().clock.after(shownMs, hideTopNotice);
}

void hideTopNotice()
{
    constexpr int fadeMs = 300;
    TopNotice& notice = topNotice();
    if (!notice.item)
        return;
    notice.item->setProperty("leaves", true);
    notice.end = app().clock.after(fadeMs, removeTopNotice);
}

void showImageGallery(const QStringList& urls, int initialIndex)
{
    const int last = std::max(0, int(urls.size()) - 1);
    router().show("app/views/ImageGalleryPage.qml",
                  std::make_shared<GalleryViewLogic>(urls, std::clamp(initialIndex, 0, last)));
}

void showImagePreview(const QString& picture, bool cover)
{
    router().show("app/views/ImagePreview.qml", std::make_shared<PreviewLogic>(picture, cover),
                  {.kind = PageKind::Dialog});
}

double dialogWidth(double screenWidth, double screenHeight)
{
    return screenWidth > screenHeight ? 272 : screenWidth * 0.8;
}

int estimateLineCount(int width, int fontSize, const QString& text)
{
    if (text.isEmpty() || width <= 0)
        return 0;
    int lines = 0;
    const QStringList parts = text.split('\n');
    for (const QString& part : parts) {
        double units = 0;
        for (const QChar unit : part)
            units += unit.unicode() < 0x80 ? 0.5 : 1;
        const double across = fontSize * (units == 0 ? 2 : units) / width;
        const int whole = int(across);
        lines += across - whole > double(fontSize) / width ? whole + 1 : whole;
    }
    return lines;
}

} // namespace portal

#include "dialogs.moc"
