// The ears: sounds with a place are heard from where its object is, and from the side on which the camera shows them.
// One at a time; the last one that became live hears. Main thread only.
#pragma once

#include "engine/core/behaviour.h"

namespace engine {

class AudioListener final : public Behaviour {
public:
    // None when nobody listens.
    static AudioListener* Current();

    void OnEnable() override;
    void OnDisable() override;
    void OnLateFrame() override;
};

} // namespace engine
