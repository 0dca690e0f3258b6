// Where an interface object is: a rectangle that hangs on its parent's. Every interface object has exactly one box,
// made by Create().
//
// Lengths are canvas units, x to the right and y up. The pivot is the point of the box that Position() places, that it
// turns and scales about, and that is (0, 0) for whatever is drawn in it. Reading costs nothing; writing an equal value
// changes nothing. Main thread only.
#pragma once

#include "engine/core/game_object.h"
#include "engine/gfx/rect.h"

#include <glm/mat3x2.hpp>
#include <glm/vec2.hpp>

#include <span>
#include <string_view>
#include <vector>

namespace engine::ui {

class Canvas;
class Graphic;
class Mask;

// Moves, turns and scales points of a plane.
struct Affine {
    glm::vec2 x{1, 0}, y{0, 1}, origin{0, 0};

    glm::vec2 operator()(glm::vec2 point) const { return x * point.x + y * point.y + origin; }
    glm::vec2 Direction(glm::vec2 way) const { return x * way.x + y * way.y; }
    Affine operator*(const Affine& first) const
    {
        return {Direction(first.x), Direction(first.y), (*this)(first.origin)};
    }
    // False for one that flattens everything.
    bool Invert(Affine& inverse) const;
    // Straight rectangles stay straight.
    bool IsUpright() const { return x.y == 0 && y.x == 0; }
    // The smallest straight rectangle around the moved one.
    Rect Around(const Rect& rect) const;
    operator glm::mat3x2() const { return glm::mat3x2(x, y, origin); }
};

class Box final : public Component {
public:
    // The pivot's place, from the anchor.
    glm::vec2 Position() const { return m_position; }
    void SetPosition(glm::vec2 position) { Set(m_position, position); }
    // The pivot's place, from the parent's pivot.
    glm::vec2 LocalPosition() const { return m_position + AnchorPoint(); }
    void SetLocalPosition(glm::vec2 position) { SetPosition(position - AnchorPoint()); }

    glm::vec2 Size() const { return m_stretches ? m_size + StretchedSize() : m_size; }
    // Has no effect on a canvas's own box, which is as large as the canvas.
    void SetSize(glm::vec2 size)
    {
        if (!m_ownCanvas)
            Set(m_size, m_stretches ? size - StretchedSize() : size);
    }

    // 0 to 1 from the lower left. A new pivot keeps Position(), so the box moves.
    glm::vec2 Pivot() const { return m_pivot; }
    void SetPivot(glm::vec2 pivot) { Set(m_pivot, pivot); }

    // The point of the parent, 0 to 1 from its lower left, that the box hangs on. Where the two corners lie apart, the
    // box grows and shrinks with its parent.
    void SetAnchor(glm::vec2 anchor) { SetAnchors(anchor, anchor); }
    void SetAnchors(glm::vec2 from, glm::vec2 to);
    // Grows with the parent from now on, with this margin on each side.
    void FillParent(float margin = 0);

    glm::vec2 Scale() const { return m_scale; }
    void SetScale(glm::vec2 scale) { Set(m_scale, scale); }
    // Degrees, counter-clockwise.
    float Angle() const { return m_angle; }
    void SetAngle(float degrees) { Set(m_angle, degrees); }

    // Back to how Create() makes it, with this point as pivot: at the parent's upper left corner, size 0.
    void Reset(glm::vec2 pivot = {0, 1});

    // Of everything in the box and below it, 0 to 1.
    float Alpha() const { return m_alpha; }
    void SetAlpha(float alpha) { Set(m_alpha, alpha); }

    // The rectangle in its own space, where the pivot is (0, 0).
    Rect Area() const
    {
        const glm::vec2 size = Size();
        return {-m_pivot * size, (glm::vec2(1) - m_pivot) * size};
    }

    // From its own space to the canvas's, whose origin is the lower left corner. Always up to date.
    Affine ToCanvas() const;
    // Between pixels of the screen, as Input has them, and its own space. False without a canvas, or when the box is
    // flat.
    bool FromScreen(glm::vec2 pixel, glm::vec2& own) const;
    bool ToScreen(glm::vec2 own, glm::vec2& pixel) const;

    Box* Parent() const { return m_parent; }
    ui::Canvas* Canvas() const;
    // In drawing order: later ones lie above. Those that were never active are left out. Don't keep it beyond changes
    // to the tree.
    std::span<Box* const> Children() const;
    // What is drawn in the box, below its children, in this order.
    std::span<Graphic* const> Graphics() const { return m_graphics; }

    std::optional<glm::vec4> ScreenArea() const override;

    void OnWake() override;
    void OnEnable() override;
    void OnDisable() override;
    void OnDestroy() override;
    void OnHierarchyChanged() override;

private:
    friend class ui::Canvas;
    friend class Graphic;
    friend class Mask;
    friend Box& Create(std::string_view name, Box* parent);

    // What is to be done before the next drawing.
    enum Work : uint8_t {
        Placing = 1,  // the box or its alpha changed
        Meshing = 2,  // something drawn in it changed
        Ordering = 4, // boxes, graphics or masks came, went or changed places
    };

    template <class Value>
    void Set(Value& mine, const Value& value)
    {
        if (mine == value)
            return;
        mine = value;
        Ask(Placing);
    }
    void Ask(uint8_t work)
    {
        if ((m_work & work) != work)
            Note(work);
    }
    void Note(uint8_t work);
    void FindParent();
    glm::vec2 AnchorPoint() const;
    glm::vec2 StretchedSize() const;
    Affine ToParent() const;

    glm::vec2 m_position{0}, m_size{0}, m_pivot{0, 1}, m_anchorFrom{0, 1}, m_anchorTo{0, 1}, m_scale{1};
    float m_angle = 0;
    float m_alpha = 1;
    bool m_stretches = false;
    bool m_isAwake = false;
    mutable bool m_childrenStale = false;
    uint8_t m_work = 0;
    uint8_t m_workBelow = 0;

    Box* m_parent = nullptr;
    ui::Canvas* m_ownCanvas = nullptr; // where a canvas begins
    Mask* m_mask = nullptr;
    mutable std::vector<Box*> m_children;
    std::vector<Graphic*> m_graphics;

    // As of the last drawing.
    Affine m_toCanvas;
    glm::vec2 m_drawnSize{0}, m_drawnPivot{0};
    float m_drawnAlpha = 1;
};

// A new object with a box. It hangs by its upper left corner on the parent's upper left corner and has size 0, so (x,
// -y) is a place counted from the top left. Takes the parent's layer. Without a parent it becomes a root, for a canvas.
Box& Create(std::string_view name, Box* parent = nullptr);

// The object's box, or none.
Box* BoxOf(const GameObject& object);

} // namespace engine::ui
