#include "portal/app/views/dialogs.h"

#include "portal/app/core/app_context.h"

#include <QDebug>

namespace portal {

namespace {

class DialogLogic : public PageLogic {
    Q_OBJECT
    Q_PROPERTY(QString title READ title CONSTANT)
    Q_PROPERTY(QString message READ message CONSTANT)
    Q_PROPERTY(QString mainText READ mainText CONSTANT)
    Q_PROPERTY(QString secondText READ secondText CONSTANT)
    Q_PROPERTY(bool hasContent READ hasContent CONSTANT)
    Q_PROPERTY(QString picture READ picture CONSTANT)
    Q_PROPERTY(bool centred READ centred CONSTANT)
    Q_PROPERTY(bool closeBelow READ closeBelow CONSTANT)
    Q_PROPERTY(QVariantList buttonColors READ buttonColors CONSTANT)
public:
    DialogLogic(DialogText text, DialogPicture picture) : m_text(std::move(text)), m_picture(std::move(picture)) {}

    QString title() const { return m_text.title; }
    QString message() const { return m_text.message; }
    QString mainText() const { return m_text.mainText; }
    QString secondText() const { return m_text.secondText; }
    bool hasContent() const { return !m_text.content.isEmpty(); }
    QString picture() const { return m_picture.name; }
    bool centred() const { return m_picture.centred; }
    bool closeBelow() const { return m_picture.closeBelow; }
    QVariantList buttonColors() const { return m_picture.buttonColors; }

    Q_INVOKABLE void choose(int button)
    {
        if (!m_text.mayClose || m_text.mayClose(Choice(button)))
            close(button);
    }
    Q_INVOKABLE void placeContent(QQuickItem* place)
    {
        if (!hasContent())
            return;
        try {
            router().build(m_text.content, m_text.contentLogic.get(), place, {{"width", place->width()}});
        } catch (const std::exception& error) {
            qInfo("dialog without its content: %s", error.what());
        }
    }

private:
    DialogText m_text;
    DialogPicture m_picture;
};

Task<Choice> showDialog(QString page, DialogText text, DialogPicture picture)
{
    ShowOptions options;
    options.kind = PageKind::Dialog;
    options.dismissable = picture.closesOutside;
    const QFuture<QVariant> closed =
        router().show(page, std::make_shared<DialogLogic>(text, picture), options)->result();
    const QVariant button = co_await closed;
    co_return Choice(button.toInt());
}

std::weak_ptr<RouteEntry>& floating()
{
    static std::weak_ptr<RouteEntry> entry;
    return entry;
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

} // namespace

Task<Choice> showCommonDialog(DialogText text)
{
    text.title.clear();
    return showDialog("app/views/MessageDialog.qml", std::move(text), {});
}

Task<Choice> showAppDialog(DialogText text)
{
    return showDialog("app/views/MessageDialog.qml", std::move(text), {});
}

Task<Choice> showPictureDialog(DialogText text, DialogPicture picture)
{
    return showDialog("app/views/PictureDialog.qml", std::move(text), std::move(picture));
}

std::shared_ptr<RouteEntry> showBusyDialog()
{
    return router().show("app/views/BusyDialog.qml", nullptr, {.kind = PageKind::Busy, .dismissable = false});
}

void showOverlayOnce(const QString& page, const std::shared_ptr<PageLogic>& logic, const QPointF& place)
{
    if (floating().expired())
        floating() = router().show(page, logic, {.kind = PageKind::Floating, .place = place});
}

void hideFloatingOverlay()
{
    if (const auto entry = floating().lock())
        entry->close();
}

void showImageGallery(const QStringList& urls, int initialIndex)
{
    const int last = std::max(0, int(urls.size()) - 1);
    router().show("app/views/ImageGalleryPage.qml",
                  std::make_shared<GalleryViewLogic>(urls, std::clamp(initialIndex, 0, last)));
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
