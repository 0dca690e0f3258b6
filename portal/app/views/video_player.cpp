#include "portal/app/views/video_player.h"

#include <QAudioDevice>
#include <QAudioOutput>
#include <QBuffer>
#include <QMediaDevices>
#include <QMediaPlayer>
#include <QNetworkAccessManager>
#include <QNetworkReply>
#include <QPainter>
#include <QQmlEngine>
#include <QVideoFrame>
#include <QVideoSink>

#include <atomic>

namespace portal {
namespace {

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
        // The player would wait for the server, and the app with it: it gets the film when that is whole.
        QNetworkRequest request(address);
        request.setTransferTimeout();
        QNetworkReply* const reply = m_network.get(request);
        connect(reply, &QNetworkReply::finished, this, [this, reply] { onArrived(*reply); });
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
    bool failed() const override { return m_isLost || m_player.error() != QMediaPlayer::NoError; }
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
    void onArrived(QNetworkReply& reply)
    {
        reply.deleteLater();
        m_isLost = reply.error() != QNetworkReply::NoError;
        if (!m_isLost) {
            m_film.setData(reply.readAll());
            m_film.open(QIODevice::ReadOnly);
            m_player.setSourceDevice(&m_film, reply.url());
            if (m_plays)
                m_player.play();
        }
        emit changed();
    }

    std::atomic<bool> m_hasNews = false; // a picture that isn't shown yet
    QBuffer m_film;
    QVideoSink m_frames;
    QAudioOutput m_sound;
    QMediaPlayer m_player;
    QNetworkAccessManager m_network;
    bool m_plays = false, m_isLost = false;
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
