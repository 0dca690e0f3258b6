// The one video of a game version that may play. It is silent while its page isn't on the screen.
#pragma once

#include <memory>

namespace portal {

class VersionVideo {
public:
    virtual ~VersionVideo() = default;
    virtual bool isPlaying() const = 0;
    virtual void play() = 0;
    virtual void pause() = 0;
};

// The player on the shown page; it is forgotten when it goes.
void setVersionVideo(const std::shared_ptr<VersionVideo>& video);
// Resumes only what was paused here: a video that the user paused stays so.
void pauseVersionVideo();
void resumeVersionVideo();

} // namespace portal
