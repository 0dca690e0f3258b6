#include "portal/app/views/form_page.h"

#include "portal/app/core/toast.h"
#include "portal/app/views/photos.h"

#include <QQmlEngine>

namespace portal {

PictureRow::PictureRow(int most) : m_most(most)
{
    QQmlEngine::setObjectOwnership(this, QQmlEngine::CppOwnership);
}

void PictureRow::pick()
{
    if (!std::exchange(m_isPicking, true))
        spawn(shared_from_this(), [this] { return choose(); });
}

Task<> PictureRow::choose()
{
    constexpr qsizetype largest = 2 << 20;
    constexpr int thumbnailSide = 320;
    const auto ended = qScopeGuard([this] { m_isPicking = false; });
    const int room = m_most == 1 ? 1 : m_most - int(m_files.size());
    QList<QByteArray> picked = co_await pickPhotos(room);
    const bool hasLarge = picked.removeIf([](const QByteArray& file) { return file.size() > largest; }) > 0;
    if (hasLarge)
        showToast("截图不得超过2M");
    if (picked.isEmpty())
        co_return;
    QVariantList thumbnails;
    for (const QByteArray& file : picked) {
        const QFuture<QImage> reading = readPhoto(file, thumbnailSide);
        const QImage thumbnail = co_await reading;
        thumbnails += thumbnail;
    }
    if (m_most == 1) {
        m_files.clear();
        m_thumbnails.clear();
    }
    m_files += picked;
    m_thumbnails += thumbnails;
    emit changed();
}

void PictureRow::remove(int index)
{
    if (index < 0 || index >= m_files.size())
        return;
    m_files.removeAt(index);
    m_thumbnails.removeAt(index);
    emit changed();
}

Task<> FormPageLogic::run(std::function<Task<>()> step, Telling telling)
{
    setBusy(true);
    const auto ended = qScopeGuard([this] { setBusy(false); });
    try {
        co_await step();
    } catch (const std::exception& error) {
        logException(error);
        showErrorToast(error, telling == Centred);
    }
}

void FormPageLogic::setBusy(bool busy)
{
    if (std::exchange(m_busy, busy) != busy)
        emit busyChanged();
}

} // namespace portal
