/*
 * Works out where boxes lie and tells the canvas what has to be redone. Places are computed on
 * demand along the chain of parents: ToParent() rests on anchor, pivot and the parent's size, and
 * ToCanvas() multiplies the steps up to the box where the canvas begins. Changes travel the same
 * way as bits, which Note() leaves in the box and in those above it for Canvas::Update() to follow
 * down and clear. Child lists are only marked stale, and collected again when Children() is asked.
 */
#include "engine/ui/box.h"

#include "engine/core/log.h"
#include "engine/ui/canvas.h"

#include <cmath>

namespace engine::ui {
// ---- Affine

bool Affine::Invert(Affine& inverse) const
{
    // The signed area that the unit square is moved to: negative when mirrored, near 0 when
    // flattened. On failure the result is left untouched. It must be another object than this one,
    // whose axes are still read after the first is written.
    const float area = x.x * y.y - x.y * y.x;
    if (std::abs(area) < 1e-12f)
        return false;
    inverse.x = glm::vec2(y.y, -x.y) / area;
    inverse.y = glm::vec2(-y.x, x.x) / area;
    inverse.origin = -inverse.Direction(origin);
    return true;
}

Rect Affine::Around(const Rect& rect) const
{
    const glm::vec2 a = (*this)(rect.min);
    const glm::vec2 c = (*this)(rect.max);
    // Two opposite corners are enough while the sides stay straight. Minimum and maximum are still
    // needed, since a negative scale swaps the corners.
    if (IsUpright())
        return {glm::min(a, c), glm::max(a, c)};
    const glm::vec2 b = (*this)(glm::vec2(rect.min.x, rect.max.y));
    const glm::vec2 d = (*this)(glm::vec2(rect.max.x, rect.min.y));
    return {glm::min(glm::min(a, b), glm::min(c, d)), glm::max(glm::max(a, b), glm::max(c, d))};
}

// ---- Box: measures

void Box::SetAnchors(glm::vec2 from, glm::vec2 to)
{
    Set(m_anchorFrom, from);
    Set(m_anchorTo, to);
    // From here on m_size means something else: with anchors apart it is what the box has beyond
    // its stretched part. A box of 100 in a parent of 400 that is anchored from 0 to 1 becomes 500
    // wide.
    m_stretches = from != to && !m_ownCanvas;
}

void Box::FillParent(float margin)
{
    SetAnchors({0, 0}, {1, 1});
    // With margin 10 in a parent 400 wide, this gives 400 - 20 = 380. A pivot of (0, 1) then gets
    // the position (10, -10), in from the upper left corner.
    Set(m_size, glm::vec2(-2 * margin));
    // The anchor is the pivot's own place in the parent; the margin moves it by what the pivot leaves over.
    SetPosition((glm::vec2(1) - m_pivot * 2.f) * margin);
}

void Box::Reset(glm::vec2 pivot)
{
    // Comes first, because it ends the stretching: SetSize() would otherwise store the size less
    // the stretched part.
    SetAnchor({0, 1});
    SetPivot(pivot);
    SetPosition({0, 0});
    SetSize({0, 0});
    SetScale({1, 1});
    SetAngle(0);
}

glm::vec2 Box::StretchedSize() const
{
    return m_parent ? (m_anchorTo - m_anchorFrom) * m_parent->Size() : glm::vec2(0);
}

glm::vec2 Box::AnchorPoint() const
{
    if (!m_parent)
        return {0, 0};
    // A stretched box hangs on the point between its anchors that matches its pivot. The result
    // counts from the parent's pivot: anchor (1, 0) under pivot (0, 1) and size 400 by 300 gives
    // (400, -300).
    const glm::vec2 anchor = m_stretches ? glm::mix(m_anchorFrom, m_anchorTo, m_pivot) : m_anchorFrom;
    return (anchor - m_parent->m_pivot) * m_parent->Size();
}

Affine Box::ToParent() const
{
    Affine place;
    place.origin = LocalPosition();
    if (m_angle == 0) {
        place.x.x = m_scale.x;
        place.y.y = m_scale.y;
    } else {
        const float angle = glm::radians(m_angle);
        const float c = std::cos(angle), s = std::sin(angle);
        place.x = glm::vec2(c, s) * m_scale.x;
        place.y = glm::vec2(-s, c) * m_scale.y;
    }
    return place;
}

Affine Box::ToCanvas() const
{
    if (m_ownCanvas || !m_parent) {
        Affine place;
        // Puts the canvas's lower left corner at (0, 0), whatever the pivot. What lies above the
        // canvas's own box doesn't count.
        place.origin = m_pivot * Size();
        return place;
    }
    return m_parent->ToCanvas() * ToParent();
}

Canvas* Box::Canvas() const
{
    for (const Box* box = this; box; box = box->m_parent)
        if (box->m_ownCanvas)
            return box->m_ownCanvas;
    return nullptr;
}

bool Box::FromScreen(glm::vec2 pixel, glm::vec2& own) const
{
    const ui::Canvas* canvas = Canvas();
    Affine back;
    if (!canvas || !ToCanvas().Invert(back))
        return false;
    own = back(canvas->FromScreen(pixel));
    return true;
}

bool Box::ToScreen(glm::vec2 own, glm::vec2& pixel) const
{
    const ui::Canvas* canvas = Canvas();
    if (!canvas)
        return false;
    pixel = canvas->ToScreen(ToCanvas()(own));
    return true;
}

std::optional<glm::vec4> Box::ScreenArea() const
{
    const ui::Canvas* canvas = Canvas();
    if (!canvas)
        return std::nullopt;
    const Rect around = ToCanvas().Around(Area());
    const glm::vec2 from = canvas->ToScreen(around.min);
    // Position and size, not two corners.
    return glm::vec4(from, canvas->ToScreen(around.max) - from);
}

// ---- Box: the tree

// Everything above learns that there is work below, so that the canvas walks only where something changed.
void Box::Note(uint8_t work)
{
    m_work |= work;
    // May stop at the first box that has all these bits, since whoever set them there told those
    // above as well.
    for (Box* above = m_parent; above && (above->m_workBelow & work) != work; above = above->m_parent)
        above->m_workBelow |= work;
}

void Box::FindParent()
{
    const GameObject* parent = Owner().Parent();
    m_parent = parent ? BoxOf(*parent) : nullptr;
}

void Box::OnWake()
{
    FindParent();
    m_isAwake = true;
    if (m_parent)
        m_parent->m_childrenStale = true;
}

// What changed while it was inactive was told no further than to the highest inactive box.
void Box::OnEnable()
{
    // Calls Note() and not Ask(), which would return early if the bits were already set while the
    // boxes above never heard of them.
    Note(uint8_t(m_work | m_workBelow | Placing | Ordering));
}

void Box::OnDisable()
{
    // Told to the parent, because Canvas::Update() passes over children that aren't live.
    if (m_parent)
        m_parent->Ask(Ordering);
}

void Box::OnDestroy()
{
    if (!m_parent)
        return;
    m_parent->m_childrenStale = true;
    m_parent->Ask(Ordering);
}

void Box::OnHierarchyChanged()
{
    Box* before = m_parent;
    FindParent();
    // The old parent must drop the box from its list and be ordered again, or the canvas would go
    // on drawing it there.
    if (before && before != m_parent) {
        before->m_childrenStale = true;
        before->Ask(Ordering);
    }
    if (m_parent)
        m_parent->m_childrenStale = true;
    Note(uint8_t(m_work | m_workBelow | Placing | Ordering));
}

std::span<Box* const> Box::Children() const
{
    if (m_childrenStale) {
        m_childrenStale = false;
        m_children.clear();
        const GameObject& owner = Owner();
        for (size_t i = 0; i < owner.ChildCount(); ++i)
            // One that never woke hasn't been seen yet; it comes by itself when it does.
            if (Box* child = BoxOf(*owner.Child(i)); child && child->m_isAwake && !child->IsDestroyed())
                m_children.push_back(child);
    }
    return m_children;
}

Box* BoxOf(const GameObject& object)
{
    for (const std::unique_ptr<Component>& held : object.Components())
        if (Component& component = *held; typeid(component) == typeid(Box)) // final, so this is all of a cast
            return static_cast<Box*>(&component);
    return nullptr;
}

Box& Create(std::string_view name, Box* parent)
{
    GameObject* object = GameObject::Create(name, parent ? &parent->Owner() : nullptr);
    Box* box = object->Add<Box>();
    box->FindParent(); // those of inactive parents wake later, but are measured before
    return *box;
}

} // namespace engine::ui
