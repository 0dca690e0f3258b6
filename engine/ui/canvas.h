// The plane that boxes are drawn on. A canvas fills what its camera draws to, or the screen, and turns units into
// pixels.
//
// Boxes are drawn depth first, later siblings above. A canvas in which nothing changed is drawn again as it is: nothing
// is walked, made or allocated.
#pragma once

#include "engine/gfx/camera.h"
#include "engine/gfx/draw_list.h"
#include "engine/ui/box.h"
#include "engine/ui/graphic.h"

#include <memory>
#include <vector>

namespace engine::ui {

class Canvas final : public Component {
public:
    enum class Scaling {
        Pixels,   // a unit is a pixel
        Expand,   // the largest scale at which the reference size is seen in full
        Physical, // 96 units are an inch
    };

    // Size() is in units, and the size of the canvas's own box.
    void SetScaling(Scaling scaling, glm::vec2 reference = {1280, 720});
    float PixelsPerUnit() const { return m_scale; }
    glm::vec2 Size() const { return m_size; }

    // Drawn when that camera draws, if the camera sees the layer of the canvas's object. None: over all cameras.
    void SetCamera(engine::Camera* camera);
    engine::Camera* Camera() const { return m_camera.Get(); }
    // Among the canvases of one camera: higher ones lie above.
    int Order() const { return m_order; }
    void SetOrder(int order);

    ui::Box& Box() const;

    // Brings everything up to date that will be drawn. Happens by itself in each frame.
    void Rebuild();
    // That, and draws it into the target.
    void Draw(RenderTarget& target);

    // What was done since the counts were cleared.
    struct Counts {
        int placedBoxes = 0;
        int meshes = 0;     // made anew
        int orderings = 0;  // the whole tree was walked
        int arrangings = 0; // the draw list was written anew
    };
    Counts counts;
    // What goes out with each drawing.
    DrawCounts DrawnCounts() const { return m_list.Counts(); }

    // The topmost pointer target under the point, or none. Masks above it must let the point through.
    Graphic* Hit(glm::vec2 pixel);
    glm::vec2 FromScreen(glm::vec2 pixel) const { return pixel / m_scale; }
    glm::vec2 ToScreen(glm::vec2 point) const { return point * m_scale; }

    // All live ones, the topmost first.
    static std::vector<Canvas*> All();

    void OnWake() override;
    void OnEnable() override;
    void OnDisable() override;
    void OnDestroy() override;

private:
    struct Item {
        enum Use : uint8_t { Show, EnterMask, LeaveMask } use;
        ui::Box* box;
        Graphic* graphic; // of a mask: none when it has the box's shape
    };

    bool TakeSize();
    void Update(ui::Box& box, bool placeAll, bool isEverywhere);
    void CollectItems(ui::Box& box);
    void Arrange();
    void Show(Graphic& graphic, const ui::Box& box, const Clip& clip);
    Clip EnterMask(const Item& mask, const Clip& clip, bool& hasStencil);
    static DrawItem MaskItem(const Item& mask, const Clip& clip);
    static Graphic* Hit(ui::Box& box, const Affine& toCanvas, glm::vec2 point);

    Scaling m_scaling = Scaling::Pixels;
    glm::vec2 m_reference{1280, 720};
    glm::vec2 m_size{0};
    glm::ivec2 m_pixels{0};
    float m_scale = 1;
    int m_order = 0;
    int m_layer = -1; // of the object, when it was arranged
    Ref<engine::Camera> m_camera;
    ui::Box* m_box = nullptr;
    uint32_t m_glyphs = 0; // their version as of the last walk
    bool m_isOrdered = false;
    bool m_isArranged = false;
    std::shared_ptr<void> m_steps; // of the frame

    std::vector<Item> m_items; // in drawing order
    DrawList m_list;
};

} // namespace engine::ui
