/*
 * Steers one video player for the page: play and pause, sound, controls that hide themselves,
 * seeking and the full screen. The small view and the full-screen one are two objects over the
 * same player, so the film goes on between them. What the user wants is kept in m_wanted, apart
 * from pauses that come from scrolling or leaving the app.
 */
#include "portal/games/video_view.h"

#include "portal/app/core/app_context.h"
#include "portal/app/core/screen.h"
#include "portal/app/views/dialogs.h"

namespace portal {
namespace {

constexpr auto muteKey = "RJ_VOLUME_DISABLE"; // how videos begin

// For all videos, until the app ends.
std::optional<bool>& mutedNow()
{
    static std::optional<bool> muted;
    return muted;
}

} // namespace

VideoViewLogic::VideoViewLogic(const std::shared_ptr<VideoPlayer>& player, bool fullScreen)
    : m_player(player), m_fullScreen(fullScreen)
{
    connect(player.get(), &VideoPlayer::moved, this, &VideoViewLogic::changed);
    // Only a small view goes back to the stored preference. The full-screen one takes over the
    // sound as it is now.
    if (!fullScreen)
        mutedNow() = app().prefs.getBool(muteKey, true);
    player->setMuted(muted());
}

void VideoViewLogic::onInit()
{
    on<AppLeftEvent>([this](const AppLeftEvent&) {
        if (!m_player->playing())
            return;
        // Set only if it was playing, so the return doesn't start a video that the user had
        // paused.
        m_goesOn = true;
        m_player->pause();
    });
    on<AppResumedEvent>([this](const AppResumedEvent&) {
        if (std::exchange(m_goesOn, false))
            m_player->play();
    });
}

void VideoViewLogic::onClose()
{
    if (m_fullScreen)
        setPortrait();
}

bool VideoViewLogic::muted() const
{
    return mutedNow().value_or(true);
}

void VideoViewLogic::setInSight(bool inSight)
{
    // The exchange runs even during full screen, so m_inSight stays right while the player is left
    // alone.
    if (std::exchange(m_inSight, inSight) == inSight || m_elsewhere)
        return;
    if (!inSight)
        m_player->pause();
    else if (m_wanted && !m_player->ended())
        m_player->play();
}

void VideoViewLogic::showControls(bool shown)
{
    constexpr int shownMs = 3000;
    // Each call stops the old timer, so showing the controls again gives them a full three
    // seconds.
    m_hides.stop();
    if (shown)
        m_hides = after(shownMs, [this] { showControls(false); });
    if (std::exchange(m_controlsShown, shown) != shown)
        emit changed();
}

void VideoViewLogic::togglePlay()
{
    // A paused video plays at once. A playing one needs its controls visible first, so a first tap
    // shows them and the next one pauses.
    if (!m_player->playing()) {
        m_wanted = true;
        m_player->play();
    } else if (!m_controlsShown) {
        showControls(true);
    } else {
        m_wanted = false;
        m_player->pause();
        showControls(false);
    }
}

void VideoViewLogic::toggleControls()
{
    if (m_player->playing())
        showControls(!m_controlsShown);
}

void VideoViewLogic::toggleMute()
{
    mutedNow() = !muted();
    m_player->setMuted(muted());
    emit changed();
    // Either answer stores the key, and the question doesn't come again.
    if (!app().prefs.containsKey(muteKey))
        spawnOnce("default", [this] { return askForDefault(); });
}

Task<> VideoViewLogic::askForDefault()
{
    const bool agreed = co_await confirm("是否默认打开声音播放？", "否", "是");
    // The question is about sound but the key is about silence, hence the negation.
    app().prefs.setBool(muteKey, !agreed);
}

void VideoViewLogic::toggleFullScreen()
{
    if (m_fullScreen)
        close();
    else
        spawnOnce("full screen", [this] { return watchFullScreen(); });
}

Task<> VideoViewLogic::watchFullScreen()
{
    // Set before the other view opens, so that losing sight of this one doesn't pause the shared
    // player.
    m_elsewhere = true;
    setLandscape();
    const auto whole = std::make_shared<VideoViewLogic>(m_player, true);
    const QFuture<QVariant> closed = router().show("games/VideoPage.qml", whole)->result();
    co_await closed;
    m_elsewhere = false;
    // The user may have paused or resumed over there; scrolling must respect that from now on.
    m_wanted = m_player->playing();
    emit changed(); // the sound may have been switched there
}

void VideoViewLogic::drag(double position)
{
    m_dragged = position;
    showControls(true);
    emit changed();
}

void VideoViewLogic::drop()
{
    // Below zero means that nothing is being dragged. A drop without a drag then doesn't seek.
    const double target = std::exchange(m_dragged, -1);
    if (target >= 0)
        m_player->seek(target);
    emit changed();
}

QString VideoViewLogic::timeText(double milliseconds) const
{
    return formatVideoTime(milliseconds);
}

QString formatVideoTime(double milliseconds)
{
    const int seconds = std::max(0, int(milliseconds / 1000));
    const QString rest =
        QString("%1:%2").arg(seconds / 60 % 60, 2, 10, QChar('0')).arg(seconds % 60, 2, 10, QChar('0'));
    // 3599 seconds read "59:59", and 3600 read "1:00:00".
    return seconds < 3600 ? rest : QString::number(seconds / 3600) + ':' + rest;
}

} // namespace portal
