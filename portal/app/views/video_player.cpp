#include "portal/app/views/video_player.h"

#include <QAudioOutput>
#include <QMediaPlayer>
#include <QQmlEngine>

namespace portal {
namespace {

class QtVideoPlayer : public VideoPlayer {
public:
    explicit QtVideoPlayer(const QUrl& address)
    {
        m_player.setAudioOutput(&m_sound);
        connect(&m_player, &QMediaPlayer::durationChanged, this, &VideoPlayer::changed);
        connect(&m_player, &QMediaPlayer::playbackStateChanged, this, &VideoPlayer::changed);
        connect(&m_player, &QMediaPlayer::mediaStatusChanged, this, &VideoPlayer::changed);
        connect(&m_player, &QMediaPlayer::errorChanged, this, &VideoPlayer::changed);
        connect(&m_player, &QMediaPlayer::positionChanged, this, &VideoPlayer::moved);
        m_player.setSource(address);
    }

    double duration() const override { return double(m_player.duration()); }
    double position() const override { return double(m_player.position()); }
    bool playing() const override { return m_player.playbackState() == QMediaPlayer::PlayingState; }
    bool ready() const override
    {
        const auto status = m_player.mediaStatus();
        return status >= QMediaPlayer::LoadedMedia && status <= QMediaPlayer::EndOfMedia;
    }
    bool ended() const override { return m_player.mediaStatus() == QMediaPlayer::EndOfMedia; }
    bool failed() const override { return m_player.error() != QMediaPlayer::NoError; }
    void play() override { m_player.play(); }
    void pause() override { m_player.pause(); }
    void seek(double milliseconds) override { m_player.setPosition(qint64(milliseconds)); }
    void setMuted(bool muted) override { m_sound.setMuted(muted); }
    void showOn(QObject* output) override { m_player.setVideoOutput(output); }

private:
    QAudioOutput m_sound;
    QMediaPlayer m_player;
};

} // namespace

std::function<std::shared_ptr<VideoPlayer>(const QUrl& address)> VideoPlayer::make = [](const QUrl& address) {
    const auto player = std::make_shared<QtVideoPlayer>(address);
    QQmlEngine::setObjectOwnership(player.get(), QQmlEngine::CppOwnership);
    return player;
};

} // namespace portal
