// What happens to the world's picture after a camera drew it. Beside a Camera; the interface isn't touched. All at rest
// cost nothing.
#pragma once

#include "engine/core/behaviour.h"

namespace engine {

class RenderTarget;

class ImageEffects final : public Component {
public:
    float grey = 0;       // 0 to 1
    float brightness = 1; // factors
    float contrast = 1;
    float saturation = 1;
    float sharpen = 0; // 0 to 1
    float bloom = 0;   // what is added of the bright parts' glow
    float dark = 0;    // 0 to 100: night comes in from the edges
    bool dither = false;
    bool smoothsEdges = false;

    bool IsAtRest() const
    {
        return grey == 0 && brightness == 1 && contrast == 1 && saturation == 1 && sharpen == 0 && bloom == 0 &&
               dark == 0 && !dither && !smoothsEdges;
    }
    // Draws the picture into the target with these changes.
    void Apply(const RenderTarget& picture, RenderTarget& target) const;
    // By the fields' names.
    bool SetField(std::string_view name, const nlohmann::json& value) override;
};

} // namespace engine
