#include "portal/login/album.h"

#include "portal/app/core/app_context.h"

#include <QBuffer>
#include <QQuickItemGrabResult>
#include <QQuickWindow>

namespace portal {

Task<QByteArray> capture(QPointer<QQuickItem> item, double sharpness)
{
    const QSharedPointer<QQuickItemGrabResult> grab = item->grabToImage((item->size() * sharpness).toSize());
    if (!grab)
        co_return QByteArray();
    const Answer<bool> ready;
    QObject::connect(grab.get(), &QQuickItemGrabResult::ready, &app().clock, [ready] { ready.give(true); });
    item->window()->update();        // a page at rest draws no frame of its own
    constexpr int patienceMs = 1000; // a window that isn't on the screen draws nothing
    const Timer limit = app().clock.after(patienceMs, [ready] { ready.give(false); });
    const QFuture<bool> drawn = ready.future();
    const bool isDrawn = co_await drawn;
    if (!isDrawn)
        co_return QByteArray();
    QByteArray png;
    QBuffer buffer(&png);
    grab->image().save(&buffer, "PNG");
    co_return png;
}

Task<bool> saveToAlbum(QByteArray picture, QString name)
{
    const QVariant arguments = QVariantMap{{"imageBytes", picture}, {"quality", 100}, {"name", name}};
    try {
        const QVariant answer = co_await app().bridge.call("saveImageToGallery", arguments);
        co_return answer.toMap()["isSuccess"].toBool();
    } catch (const std::exception& error) {
        qInfo("the picture %s isn't saved: %s", qUtf8Printable(name), error.what());
    }
    co_return false;
}

Task<> saveCard(QPointer<QQuickItem> card, double sharpness)
{
    const QByteArray picture = co_await capture(card, sharpness);
    if (picture.isEmpty())
        co_return;
    const QString name = QString::number(app().clock.now().toMSecsSinceEpoch());
    const bool isSaved = co_await saveToAlbum(picture, name);
    showToast(isSaved ? "保存成功" : "保存失败");
}

} // namespace portal
