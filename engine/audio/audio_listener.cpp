#include "engine/audio/audio_listener.h"

#include "engine/audio/audio_source.h"
#include "engine/core/game_object.h"
#include "engine/core/scene_file.h"
#include "engine/gfx/camera.h"

#include <algorithm>

namespace engine {
namespace {

std::vector<AudioListener*>& Live()
{
    static auto* all = new std::vector<AudioListener*>;
    return *all;
}

} // namespace

ENGINE_COMPONENT(AudioListener)

AudioListener* AudioListener::Current()
{
    return Live().empty() ? nullptr : Live().back();
}

void AudioListener::OnEnable()
{
    Live().push_back(this);
}

void AudioListener::OnDisable()
{
    std::erase(Live(), this);
}

void AudioListener::OnLateFrame()
{
    if (Current() != this)
        return;
    const Camera* const eyes = Camera::Main();
    AudioSource::PlaceAll(Owner().Place().WorldPosition(), (eyes ? eyes->Owner() : Owner()).Place().WorldRotation());
}

} // namespace engine
