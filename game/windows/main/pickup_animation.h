// Things that fly: the icon of what was picked up goes from where it lay to the bag, and fades there.
#pragma once

#include "game/gui/image_part.h"
#include "game/gui/wnd_base.h"

#include <cstdint>
#include <list>

class PickupAnimation : public RDWndBase {
public:
    explicit PickupAnimation(RDWndBase* parent);

    // Units in a second; below 1 nothing flies.
    void Add(int64_t image, float scale, int speed, glm::vec2 from, glm::vec2 to);
    size_t Count() const { return m_flying.size(); }

    void RenderM() override;

private:
    struct Flight {
        int64_t image;
        float scale;
        glm::vec2 from, to;
        uint32_t start;
        float seconds;
        ImagePart part;
    };
    bool Step(Flight& flight); // false when it is over

    TexturePtr m_Texture;
    std::list<Flight> m_flying;
};
