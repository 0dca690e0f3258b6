/*
 * Remembers the shown page's player without owning it, and whether it was paused here.
 */
#include "portal/games/version_video.h"

#include <utility>

namespace portal {
namespace {
std::weak_ptr<VideoPlayer> current;
bool wasPlaying = false;
} // namespace

void setVersionVideo(const std::shared_ptr<VideoPlayer>& video)
{
    current = video;
    wasPlaying = false;
}

void pauseVersionVideo()
{
    const auto video = current.lock();
    if (!video || !video->playing())
        return;
    wasPlaying = true;
    video->pause();
}

void resumeVersionVideo()
{
    const auto video = current.lock();
    // The exchange comes last: it clears the note only when there is a paused player to resume.
    if (video && !video->playing() && std::exchange(wasPlaying, false))
        video->play();
}

} // namespace portal
