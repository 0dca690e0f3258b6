#include "portal/app/views/movie_picture.h"

#include "portal/app/core/app_context.h"

#include <QFutureWatcher>
#include <QPainter>
#include <QQuickWindow>

namespace portal {

namespace {
constexpr int shortestFrame = 20; // ms; files that ask for less have
constexpr int usualFrame = 100;   // no time of their own
} // namespace

void MoviePicture::setUrl(const QUrl& url)
{
    if (m_url == url)
        return;
    m_url = url;
    m_reader.reset();
    m_next.stop();
    m_moves = false;
    m_frame = {};
    m_loading = !url.isEmpty();
    emit urlChanged();
    emit statusChanged();
    update();
    if (!m_loading)
        return;
    auto* watcher = new QFutureWatcher<QByteArray>(this);
    connect(watcher, &QFutureWatcherBase::finished, this, [this, watcher, url] {
        watcher->deleteLater();
        if (url == m_url)
            play(watcher->future().resultCount() > 0 ? watcher->result() : QByteArray());
    });
    watcher->setFuture(fetch(url));
}

void MoviePicture::play(const QByteArray& bytes)
{
    m_loading = false;
    m_bytes.close();
    m_bytes.setData(bytes);
    m_bytes.open(QIODevice::ReadOnly);
    m_reader = std::make_unique<QImageReader>(&m_bytes);
    m_moves = m_reader->imageCount() > 1;
    showNextFrame();
    emit statusChanged();
}

void MoviePicture::showNextFrame()
{
    QImage frame = m_reader->read();
    if (frame.isNull() && ready()) { // from the start again
        m_bytes.seek(0);
        m_reader = std::make_unique<QImageReader>(&m_bytes);
        frame = m_reader->read();
    }
    if (frame.isNull())
        return;
    m_frame = frame;
    update();
    const int delay = m_reader->nextImageDelay();
    if (m_moves && isVisible() && window())
        m_next = app().clock.after(delay < shortestFrame ? usualFrame : delay, [this] { showNextFrame(); });
}

// What nobody sees rests. Rows that a list has let go stay visible without a window, and may outlive the app.
void MoviePicture::itemChange(ItemChange change, const ItemChangeData& value)
{
    QQuickPaintedItem::itemChange(change, value);
    if ((change != ItemVisibleHasChanged && change != ItemSceneChange) || !m_moves)
        return;
    m_next.stop();
    if (isVisible() && window())
        showNextFrame();
}

void MoviePicture::paint(QPainter* painter)
{
    if (!ready())
        return;
    const qreal pixelRatio = window()->effectiveDevicePixelRatio();
    const QSize box = (size() * pixelRatio).toSize().expandedTo({1, 1});
    painter->drawImage(boundingRect(), layOut(m_frame, box, m_fit, m_radius * pixelRatio));
}

} // namespace portal
