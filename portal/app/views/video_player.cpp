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
#include <QVideoFrame>
#include <QVideoSink>

#include <atomic>

namespace portal {
namespace {

constexpr auto unreadable = "视频加载错误，可返回再进入重新加载";
constexpr auto unkept = "存储空间不足，清理后可返回再进入重新加载";

class QtVideoPlayer : public VideoPlayer {
public:
    explicit QtVideoPlayer(const QUrl& address)
    {
        if (!QMediaDevices::defaultAudioOutput().isNull()) // else it dies with the first sound
            m_player.setAudioOutput(&m_sound);
        m_player.setVideoSink(&m_frames);
        connect(&m_player, &QMediaPlayer::durationChanged, this, &VideoPlayer::changed);
        connect(&m_player, &QMediaPlayer::playbackStateChanged, this, &VideoPlayer::changed);
        connect(&m_player, &QMediaPlayer::mediaStatusChanged, this, &VideoPlayer::changed);
        connect(&m_player, &QMediaPlayer::errorChanged, this, &VideoPlayer::changed);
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
        fetch(address);
    }
    ~QtVideoPlayer() override { m_player.stop(); } // its thread ends before what it calls

    double duration() const override { return double(m_player.duration()); }
    double position() const override { return double(m_player.position()); }
    bool playing() const override { return m_player.playbackState() == QMediaPlayer::PlayingState && !ended(); }
    bool ready() const override
    {
        const auto status = m_player.mediaStatus();
        return status >= QMediaPlayer::LoadedMedia && status <= QMediaPlayer::EndOfMedia;
    }
    bool ended() const override { return m_player.mediaStatus() == QMediaPlayer::EndOfMedia; }
    QString fault() const override { return m_player.error() != QMediaPlayer::NoError ? QString(unreadable) : m_fault; }
    double arrived() const override { return m_arrived; }
    void play() override
    {
        m_plays = true;
        m_player.play();
    }
    void pause() override
    {
        m_plays = false;
        m_player.pause();
    }
    void seek(double milliseconds) override { m_player.setPosition(qint64(milliseconds)); }
    void setMuted(bool muted) override { m_sound.setMuted(muted); }

private:
    // The player would wait for the server, and the app with it: it gets the film when that is whole.
    void fetch(const QUrl& address)
    {
        ensureDirectory(app().globals.writablePath);
        if (!m_film.open())
            return giveUp(unkept, "no room in " + app().globals.writablePath);
        constexpr qint64 pieceSize = 4 << 20; // of what waits to be written
        QNetworkRequest request(address);
        request.setTransferTimeout();
        QNetworkReply* const reply = m_network.get(request);
        reply->setReadBufferSize(pieceSize);
        connect(reply, &QNetworkReply::readyRead, this, [this, reply] { keep(*reply); });
        connect(reply, &QNetworkReply::downloadProgress, this, [this](qint64 received, qint64 total) {
            m_arrived = total > 0 ? double(received) / double(total) : 0;
            emit changed();
        });
        connect(reply, &QNetworkReply::finished, this, [this, reply] { onArrived(*reply); });
    }
    void keep(QNetworkReply& reply)
    {
        const QByteArray piece = reply.readAll();
        if (m_film.write(piece) == piece.size())
            return;
        giveUp(unkept, "no room in " + app().globals.writablePath);
        reply.abort();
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
        if (!m_film.flush())
            return giveUp(unkept, "no room in " + app().globals.writablePath);
        m_film.seek(0);
        m_player.setSourceDevice(&m_film, reply.url());
        if (m_plays)
            m_player.play();
        emit changed();
    }
    void giveUp(const char* fault, const QString& why)
    {
        qInfo("the video can't be shown: %s", qUtf8Printable(why));
        m_fault = fault;
        m_film.resize(0);
        emit changed();
    }

    bool m_plays = false;
    QString m_fault;
    double m_arrived = 0;
    std::atomic<bool> m_hasNews = false;                     // a picture that isn't shown yet
    QTemporaryFile m_film{app().globals.localPath("/film")}; // memory is too small for a long one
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
