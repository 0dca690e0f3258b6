// What the interface hands over to be drawn, in order from back to front. Main thread only.
//
// Items with equal texture, material and clip go out in one draw call when nothing between them overlaps. What isn't
// begun anew is drawn again as it was, at no cost for its items.
#pragma once

#include "engine/gfx/material.h"
#include "engine/gfx/mesh.h"
#include "engine/gfx/rect.h"
#include "engine/gfx/texture.h"

#include <glm/mat3x2.hpp>
#include <glm/vec2.hpp>

#include <cstdint>
#include <memory>
#include <vector>

namespace engine {

class RenderTarget;

struct Clip {
    Rect area = kEverywhere; // in the list's units, straight
    uint8_t mask = 0;        // shaped masks around it: one bit for each, so 1, 3, 7, ...; see DrawList::EnterMask

    friend bool operator==(const Clip&, const Clip&) = default;
};

struct DrawItem {
    const Mesh* mesh = nullptr;   // read during the call only
    Texture* texture = nullptr;   // none is white
    Material* material = nullptr; // none is the default
    glm::mat3x2 place{1};         // from the mesh's units to the list's
    float alpha = 1;
    bool isCrisp = false; // texts: corners go to whole pixels, unless turned
    Clip clip;
};

struct DrawCounts {
    int items = 0;
    int drawCalls = 0;
    int vertices = 0;
    int uploads = 0; // 1 when the vertices were sent to the driver, 0 when they were still there
};

class DrawList {
public:
    DrawList();
    ~DrawList();
    DrawList(const DrawList&) = delete;
    DrawList& operator=(const DrawList&) = delete;

    // Forgets all items. `view` is what will be seen, `pixels` how large that will be on the target.
    void Begin(const Rect& view, glm::ivec2 pixels);

    void Add(const DrawItem& item);

    // A mask in the shape of the item's picture (where its alpha is above a hundredth) within the masks of its clip.
    // Answers the clip for what it masks. The mask itself is not seen; add it as an item for that. Leave it, with the
    // same item, after the last thing inside. At most eight in each other; a deeper one has no effect, which is told.
    Clip EnterMask(const DrawItem& item);
    void LeaveMask(const DrawItem& item);

    // To the bound target's size. Nothing happens without a surface.
    DrawCounts Draw(RenderTarget& target);

    // Those of the items so far, as Draw would make them.
    DrawCounts Counts() const;

private:
    enum class Use : uint8_t { Show, EnterMask, LeaveMask };
    struct Stream;
    struct Call;
    struct Part;
    void Append(const DrawItem& item, Use use);
    Call* CallFor(const DrawItem& item, const Rect& bounds, const Rect& area, const Stream& stream);
    bool IsCovered(const Call& call, const Rect& bounds) const;
    void Upload();

    Rect m_view;
    glm::ivec2 m_pixels{0};
    std::unique_ptr<Stream[]> m_streams; // plain meshes, and those with extras
    std::vector<Call> m_calls;
    std::vector<Part> m_parts; // in the order in which they came
    int m_items = 0;
    uint32_t m_surface = 0; // that the buffers belong to
    bool m_isUploaded = false;
};

} // namespace engine
