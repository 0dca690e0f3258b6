#include "portal/app/views/video_player.h"

#include "portal/app/core/app_context.h"
#include "portal/app/core/helpers.h"

#include <QAudioDevice>
#include <QAudioOutput>
#include <QMediaDevices>
#include <QMediaPlayer>
#include <QNetworkAccessManager>
#include <QNetworkReply>
#include <QPainter>
#include <QQmlEngine>
#include <QTemporaryFile>
#include <QThread>
#include <QVideoFrame>
#include <QVideoSink>

#include <atomic>
#include <condition_variable>
#include <mutex>

namespace portal {
namespace {

constexpr auto unreadable = "视频加载错误，可返回再进入重新加载";
constexpr auto unkept = "存储空间不足，清理后可返回再进入重新加载";
constexpr qint64 portion = 1 << 20; // tells the player what most films are, and lasts for a while

// A film that still arrives. The player's own thread waits here for more; the app's never does.
class ArrivingFile : public QFile {
public:
    void setArrived(qint64 arrived, qint64 whole)
    {
        const std::lock_guard lock(m_mutex);
        m_arrived = arrived;
        m_whole = whole;
        m_news.notify_all();
    }
    qint64 size() const override { return m_whole; }
    bool atEnd() const override { return arrivedBehind(pos()) <= 0; }
    bool hasRunOut() const { return m_hasRunOut; } // for the app's thread, which has read all that was there

protected:
    qint64 readData(char* to, qint64 most) override
    {
        const qint64 there = arrivedBehind(pos());
        return there > 0 ? QFile::readData(to, std::min(most, there)) : -1;
    }

private:
    qint64 arrivedBehind(qint64 place) const
    {
        std::unique_lock lock(m_mutex);
        if (QThread::currentThread() == thread())
            m_hasRunOut |= m_arrived == place && m_arrived < m_whole;
        else if (m_arrived <= place && place < m_arrived + portion) // for an index far behind nobody waits
            m_news.wait(lock, [&] { // a film that outruns its line rests now and then rather than stammer
                return m_arrived >= std::min<qint64>(place + portion, m_whole);
            });
        return m_arrived - place;
    }

    mutable std::mutex m_mutex;
    mutable std::condition_variable m_news;
    qint64 m_arrived = 0;
    std::atomic<qint64> m_whole = 0;
    mutable bool m_hasRunOut = false;
};

class QtVideoPlayer : public VideoPlayer {
public:
    explicit QtVideoPlayer(const QUrl& address) : m_address(address)
    {
        if (!QMediaDevices::defaultAudioOutput().isNull()) // else it dies with the first sound
            m_player.setAudioOutput(&m_sound);
        m_player.setVideoSink(&m_frames);
        connect(&m_player, &QMediaPlayer::durationChanged, this, &VideoPlayer::changed);
        connect(&m_player, &QMediaPlayer::playbackStateChanged, this, &VideoPlayer::changed);
        connect(&m_player, &QMediaPlayer::mediaStatusChanged, this, &VideoPlayer::changed);
        connect(&m_player, &QMediaPlayer::errorOccurred, this, [this] {
            if (m_isWhole)
                giveUp(unreadable, m_player.errorString());
        });
        connect(&m_player, &QMediaPlayer::positionChanged, this, &VideoPlayer::moved);
        // Frames come on the player's own thread, which converts them. While the app is busy it converts no more: a
        // thread that is late never rests, and lets nobody stop it.
        connect(
            &m_frames, &QVideoSink::videoFrameChanged, this,
            [this] {
                if (m_hasNews.exchange(true))
                    return;
                // A copy: what the signal names is emptied by stop() meanwhile.
                const QImage picture = m_frames.videoFrame().toImage();
                QMetaObject::invokeMethod(this, [this, picture] {
                    m_hasNews = false;
                    show(picture);
                });
            },
            Qt::DirectConnection);
    }
    ~QtVideoPlayer() override { stop(); } // its thread ends before what it calls

    double duration() const override { return double(m_player.duration()); }
    double position() const override { return m_sought.value_or(double(m_player.position())); }
    bool playing() const override { return m_player.playbackState() == QMediaPlayer::PlayingState && !ended(); }
    bool ready() const override { return !m_film.isOpen() || (m_player.hasVideo() && !m_sought); }
    bool ended() const override { return m_fault.isEmpty() && m_player.mediaStatus() == QMediaPlayer::EndOfMedia; }
    QString fault() const override { return m_fault; }
    double arrived() const override { return m_arrived; }
    void play() override
    {
        m_plays = true;
        if (!m_film.isOpen())
            fetch();
        else if (ended())
            begin(); // the player's own second start often ends at once
        else if (!m_sought)
            m_player.play();
    }
    void pause() override
    {
        m_plays = false;
        m_player.pause();
    }
    void seek(double milliseconds) override
    {
        if (m_isWhole)
            return m_player.setPosition(qint64(milliseconds));
        m_sought = milliseconds; // the place may not be there yet
        m_player.pause();
        emit changed();
    }
    void setMuted(bool muted) override { m_sound.setMuted(muted); }

private:
    // The player would wait for the server, and the app with it: it gets a file.
    void fetch()
    {
        ensureDirectory(app().globals.writablePath);
        if (!m_film.open())
            return giveUp(unkept, "no room in " + app().globals.writablePath);
        constexpr qint64 pieceSize = 4 << 20; // of what waits to be written
        QNetworkRequest request(m_address);
        request.setTransferTimeout();
        QNetworkReply* const reply = m_network.get(request);
        reply->setReadBufferSize(pieceSize);
        connect(reply, &QNetworkReply::readyRead, this, [this, reply] { keep(*reply); });
        connect(reply, &QNetworkReply::downloadProgress, this, [this](qint64 received, qint64 total) {
            m_arrived = total > 0 ? double(received) / double(total) : 0;
            emit changed();
        });
        connect(reply, &QNetworkReply::finished, this, [this, reply] { onArrived(*reply); });
        emit changed();
    }
    void keep(QNetworkReply& reply)
    {
        const QByteArray piece = reply.readAll();
        if (m_film.write(piece) != piece.size() || !m_film.flush()) {
            giveUp(unkept, "no room in " + app().globals.writablePath);
            return reply.abort();
        }
        const qint64 whole = reply.header(QNetworkRequest::ContentLengthHeader).toLongLong();
        m_shown.setArrived(m_film.size(), whole);
        if (!m_shown.isOpen() && m_film.size() >= portion && m_film.size() < whole)
            begin();
    }
    void onArrived(QNetworkReply& reply)
    {
        reply.deleteLater();
        if (reply.error() == QNetworkReply::NoError)
            keep(reply); // the rest
        if (!m_fault.isEmpty())
            return;
        if (reply.error() != QNetworkReply::NoError)
            return giveUp(unreadable, reply.errorString());
        m_isWhole = true;
        m_shown.setArrived(m_film.size(), m_film.size());
        if (picture().isNull()) // some films say late what they are
            begin();
        if (m_sought) {
            m_player.setPosition(qint64(*std::exchange(m_sought, {})));
            if (m_plays)
                m_player.play();
        }
        emit changed();
    }
    void begin()
    {
        if (!m_shown.isOpen()) {
            m_shown.setFileName(m_film.fileName());
            m_shown.open(QFile::ReadOnly | QFile::Unbuffered);
            QFile::remove(m_film.fileName()); // nothing of it stays when the app is killed
        }
        m_player.setSource({});
        m_shown.seek(0);
        m_player.setSourceDevice(&m_shown, m_address);
        if (!m_isWhole && m_shown.hasRunOut()) { // before its sound was found
            stop();
            m_player.setSource({});
        } else if (m_plays && !m_sought)
            m_player.play();
    }
    void stop()
    {
        m_shown.setArrived(0, 0); // nobody waits for more
        m_player.stop();
    }
    void giveUp(const char* fault, const QString& why)
    {
        qInfo("the video can't be shown: %s", qUtf8Printable(why));
        m_fault = fault;
        stop();
        m_film.resize(0);
        emit changed();
    }

    const QUrl m_address;
    bool m_plays = false, m_isWhole = false;
    std::optional<double> m_sought; // once the film is whole
    QString m_fault;
    double m_arrived = 0;
    std::atomic<bool> m_hasNews = false;                     // a picture that isn't shown yet
    QTemporaryFile m_film{app().globals.localPath("/film")}; // memory is too small for a long one
    ArrivingFile m_shown;                                    // the same one, as the player reads it
    QVideoSink m_frames;
    QAudioOutput m_sound;
    QMediaPlayer m_player;
    QNetworkAccessManager m_network;
};

} // namespace

std::function<std::shared_ptr<VideoPlayer>(const QUrl& address)> VideoPlayer::make = [](const QUrl& address) {
    const auto player = std::make_shared<QtVideoPlayer>(address);
    QQmlEngine::setObjectOwnership(player.get(), QQmlEngine::CppOwnership);
    return player;
};

void VideoPlayer::show(const QImage& picture)
{
    if (picture.isNull())
        return; // the last one stays when the film ends
    m_picture = picture;
    emit painted();
}

void VideoPicture::setPlayer(VideoPlayer* player)
{
    if (player == m_player)
        return;
    if (m_player)
        disconnect(m_player, nullptr, this, nullptr);
    m_player = player;
    if (player)
        connect(player, &VideoPlayer::painted, this, [this] { update(); });
    update();
    emit playerChanged();
}

void VideoPicture::paint(QPainter* painter)
{
    if (!m_player || m_player->picture().isNull())
        return;
    const QImage& picture = m_player->picture();
    QRectF place(QPointF(0, 0), QSizeF(picture.size()).scaled(size(), Qt::KeepAspectRatio));
    place.moveCenter(boundingRect().center());
    painter->setRenderHint(QPainter::SmoothPixmapTransform);
    painter->drawImage(place, picture);
}

} // namespace portal
