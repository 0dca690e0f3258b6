// The one video of a game version that may play. It is silent while its page isn't on the screen.
#pragma once

#include "portal/app/views/video_player.h"

namespace portal {

// The player on the shown page; it is forgotten when it goes.
void setVersionVideo(const std::shared_ptr<VideoPlayer>& video);
// Resumes only what was paused here: a video that the user paused stays so.
void pauseVersionVideo();
void resumeVersionVideo();

} // namespace portal
