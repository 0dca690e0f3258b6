/*
 * Keeps a canvas's boxes, meshes, item list and draw list up to date and draws them, each stage
 * only when an earlier one calls for it. Rebuild() takes the size, lets Update() place boxes and
 * make meshes, lets CollectItems() flatten the tree into items after a change of order, and lets
 * Arrange() turn these into draw commands. Enabled canvases stand in one sorted list, which the
 * shared frame steps go through to rebuild and draw. Hit() goes by the tree itself and not by the
 * items.
 */
#include "engine/ui/canvas.h"

#include "engine/core/device.h"
#include "engine/core/log.h"
#include "engine/core/world.h"
#include "engine/gfx/font.h"
#include "engine/gfx/surface.h"
#include "engine/ui/mask.h"

#include <algorithm>
#include <limits>

namespace engine::ui {
namespace {

std::vector<Canvas*> s_canvases; // by order, the lowest first

void SortCanvases()
{
    // Stable, so among canvases of equal order the one enabled last stays above.
    std::stable_sort(s_canvases.begin(), s_canvases.end(),
                     [](const Canvas* a, const Canvas* b) { return a->Order() < b->Order(); });
}

// What all canvases need done in each frame. Lives as long as there is one.
struct FrameSteps {
    World::Hook rebuild = World::The().OnFrameStep(FrameStep::Rebuild, [] {
        // Goes by index and asks for the size each time, so the loop holds no iterator that a
        // canvas enabled or disabled meanwhile would invalidate.
        for (size_t i = 0; i < s_canvases.size(); ++i)
            s_canvases[i]->Rebuild();
    });
    FrameParts::Part withCamera = FrameParts::ForCameras(100, [](Camera& camera, RenderTarget& target) {
        for (size_t i = 0; i < s_canvases.size(); ++i)
            if (s_canvases[i]->Camera() == &camera && camera.Sees(s_canvases[i]->Owner()))
                s_canvases[i]->Draw(target);
    });
    FrameParts::Part overAll = FrameParts::OverAll([](RenderTarget& target) {
        for (size_t i = 0; i < s_canvases.size(); ++i)
            if (!s_canvases[i]->Camera())
                s_canvases[i]->Draw(target);
    });

    static std::shared_ptr<void> Share()
    {
        // Only a weak pointer is kept here. The canvases own the steps through m_steps, so the
        // hooks go when the last one lets go, and the next canvas makes new ones.
        static std::weak_ptr<FrameSteps> shared;
        std::shared_ptr<FrameSteps> steps = shared.lock();
        if (!steps)
            shared = steps = std::make_shared<FrameSteps>();
        return steps;
    }
};

} // namespace

void Canvas::SetScaling(Scaling scaling, glm::vec2 reference)
{
    m_scaling = scaling;
    // At least 1, as TakeSize() divides by it.
    m_reference = glm::max(reference, glm::vec2(1));
    // The answer can be dropped: the Placing that a new scale asks for reaches all live boxes, and
    // Update() renews the meshes not made for it.
    TakeSize();
}

void Canvas::SetCamera(engine::Camera* camera)
{
    m_camera = camera;
    Surface::Changed();
    TakeSize();
}

void Canvas::SetOrder(int order)
{
    if (order == m_order)
        return;
    m_order = order;
    Surface::Changed();
    SortCanvases();
}

ui::Box& Canvas::Box() const
{
    return *m_box;
}

std::vector<Canvas*> Canvas::All()
{
    // Reversed first, so that the stable sort by camera keeps higher orders in front. A canvas of
    // order 5 on a camera of order 0 still comes after one of order 0 on a camera of order 1.
    std::vector<Canvas*> all(s_canvases.rbegin(), s_canvases.rend());
    const auto height = [](const Canvas* canvas) {
        const engine::Camera* camera = canvas->Camera();
        return camera ? camera->order : std::numeric_limits<int>::max(); // without one it lies over all cameras
    };
    std::stable_sort(all.begin(), all.end(), [&](const Canvas* a, const Canvas* b) { return height(a) > height(b); });
    return all;
}

void Canvas::OnWake()
{
    m_box = BoxOf(Owner());
    if (!m_box)
        m_box = Owner().Add<ui::Box>();
    // Must be set before the size is taken: from now on the box ignores SetSize() and ends the
    // chain of ToCanvas().
    m_box->m_ownCanvas = this;
    TakeSize();
}

void Canvas::OnEnable()
{
    m_steps = FrameSteps::Share();
    Surface::Changed();
    s_canvases.push_back(this);
    SortCanvases();
}

void Canvas::OnDisable()
{
    Surface::Changed();
    std::erase(s_canvases, this);
    m_steps.reset();
}

void Canvas::OnDestroy()
{
    m_box->m_ownCanvas = nullptr;
}

// Answers whether the scale is another one. Without a picture (a minimised window), everything stays as it was.
bool Canvas::TakeSize()
{
    const engine::Camera* camera = Camera();
    const glm::ivec2 pixels = camera ? camera->PixelSize() : Screen::Size();
    if (!m_box || pixels.x <= 0 || pixels.y <= 0)
        return false;
    float scale = 1;
    // The smaller ratio, so that both sides of the reference fit. With 1920 by 1200 pixels and
    // 1280 by 720 as reference, the ratios are 1.5 and 1.67; the scale is 1.5 and the canvas 1280
    // by 800 units.
    if (m_scaling == Scaling::Expand)
        scale = std::min(float(pixels.x) / m_reference.x, float(pixels.y) / m_reference.y);
    else if (m_scaling == Scaling::Physical && Screen::DotsPerInch() > 0)
        scale = Screen::DotsPerInch() / 96;

    const bool isOther = scale != m_scale;
    // Asked for outright, because the size in units may stay equal. From 1280 by 720 to 1920 by
    // 1080 pixels, Expand changes only the scale, and Set() below would notice nothing.
    if (isOther || pixels != m_pixels)
        m_box->Ask(Box::Placing);
    m_scale = scale;
    m_pixels = pixels;
    m_size = glm::vec2(pixels) / scale;
    // Written directly, since SetSize() refuses a canvas's own box. Anchors set apart before the
    // canvas came must no longer add to the size.
    m_box->m_stretches = false;
    m_box->Set(m_box->m_size, m_size);
    return isOther;
}

void Canvas::Rebuild()
{
    bool isEverywhere = TakeSize();
    if (Device::drawsNothing)
        return;
    // Making texts may move the characters in their texture: then those made before it are made again.
    for (int round = 0; round < 3; ++round) {
        isEverywhere |= m_glyphs != GlyphAtlas::Version();
        // Noted before the meshes are made. If making them changes the version, the next round
        // sees it, or after the last round the next Rebuild().
        m_glyphs = GlyphAtlas::Version();
        const uint8_t work = m_box->m_work | m_box->m_workBelow;
        if (!isEverywhere && !work)
            break;
        m_isArranged = false;
        // Items point to boxes and graphics, so the list is made anew when any came, went or
        // moved. Other work leaves it as it is.
        m_isOrdered &= !(work & Box::Ordering);
        Update(*m_box, false, isEverywhere);
        isEverywhere = false;
    }
    if (!m_isOrdered) {
        m_isOrdered = true;
        ++counts.orderings;
        m_items.clear();
        CollectItems(*m_box);
    }
    if (!m_isArranged || m_layer != Owner().layer) {
        m_isArranged = true;
        m_layer = Owner().layer;
        Surface::Changed();
        Arrange();
    }
}

// Walks only where there is work, or everywhere.
void Canvas::Update(ui::Box& box, bool placeAll, bool isEverywhere)
{
    const bool isPlacing = placeAll || box.m_work & Box::Placing;
    const bool isMeshing = isEverywhere || isPlacing || box.m_work & Box::Meshing;
    // Cleared before anything is made, so work asked for during the walk stays for the next round.
    box.m_work = box.m_workBelow = 0;

    bool isResized = false;
    if (isPlacing) {
        ++counts.placedBoxes;
        const glm::vec2 size = box.Size();
        // Meshes are made around the pivot in the box's own space. A new size or pivot makes them
        // stale, while moving, turning or fading the box doesn't.
        isResized = size != box.m_drawnSize || box.m_pivot != box.m_drawnPivot;
        box.m_drawnSize = size;
        box.m_drawnPivot = box.m_pivot;
        if (&box == m_box) {
            box.m_toCanvas = box.ToCanvas();
            box.m_drawnAlpha = box.m_alpha;
        } else {
            // Relies on the parent having been placed first. This is also why placing is handed
            // down to all live children. Alphas multiply: 0.5 in 0.5 is drawn at 0.25.
            box.m_toCanvas = box.m_parent->m_toCanvas * box.ToParent();
            box.m_drawnAlpha = box.m_parent->m_drawnAlpha * box.m_alpha;
        }
    }
    if (isMeshing)
        for (size_t i = 0; i < box.m_graphics.size(); ++i) {
            Graphic& graphic = *box.m_graphics[i];
            graphic.m_isMeshStale |= isResized || !graphic.IsMadeFor(m_scale);
            // A graphic that isn't live keeps its stale mark for later.
            if (graphic.m_isMeshStale && graphic.IsLive()) {
                ++counts.meshes;
                graphic.MakeMesh();
            }
        }

    const std::span<ui::Box* const> children = box.Children();
    for (size_t i = 0; i < children.size(); ++i) {
        ui::Box& child = *children[i];
        // Children that aren't live keep their work bits, and Box::OnEnable() passes them on
        // later.
        if ((isPlacing || isEverywhere || child.m_work | child.m_workBelow) && child.IsLive())
            Update(child, isPlacing, isEverywhere);
    }
}

void Canvas::CollectItems(ui::Box& box)
{
    const Mask* mask = box.m_mask && box.m_mask->IsLive() ? box.m_mask : nullptr;
    const auto* shaped = mask && mask->HasShape() ? static_cast<const ShapeMask*>(mask) : nullptr;
    // The first graphic of the box gives the mask its shape. Without one, a mask with a shape cuts
    // nothing and is left out.
    Graphic* shape = shaped && !box.m_graphics.empty() ? box.m_graphics.front() : nullptr;
    if (shaped && !shape)
        mask = nullptr;

    // The box's own graphics come before the mask is entered, so it cuts only the children. Those
    // that aren't live are listed too, and Show() skips them. Without a shaped mask shape is null
    // and equals no graphic, so shaped isn't read.
    for (Graphic* graphic : box.m_graphics)
        if (graphic != shape || shaped->ShowsGraphic())
            m_items.push_back({Item::Show, &box, graphic});
    if (mask)
        m_items.push_back({Item::EnterMask, &box, shape});
    for (ui::Box* child : box.Children())
        if (child->IsLive())
            CollectItems(*child);
    if (mask)
        m_items.push_back({Item::LeaveMask, &box, shape});
}

// Writes the draw list anew.
void Canvas::Arrange()
{
    struct Entered {
        Clip outer;
        bool hasStencil;
    };
    static std::vector<Entered> entered; // keeps its memory
    entered.clear();
    ++counts.arrangings;
    m_list.Begin({{0, 0}, m_size}, m_pixels);
    Clip clip{{{0, 0}, m_size}, 0};
    for (const Item& item : m_items)
        switch (item.use) {
        case Item::Show:
            Show(*item.graphic, *item.box, clip);
            break;
        case Item::EnterMask:
            // The clip from outside is kept for each mask, even one that cuts nothing, so entering
            // and leaving stay paired.
            entered.push_back({clip, false});
            clip = EnterMask(item, clip, entered.back().hasStencil);
            break;
        case Item::LeaveMask:
            // Restored before the mask item is made, so that leaving hands over the same clip as
            // entering did.
            clip = entered.back().outer;
            if (entered.back().hasStencil)
                m_list.LeaveMask(MaskItem(item, clip));
            entered.pop_back();
            break;
        }
}

void Canvas::Show(Graphic& graphic, const ui::Box& box, const Clip& clip)
{
    constexpr float kInvisible = 0.5f / 255;
    if (!graphic.IsLive() || graphic.m_mesh.IsEmpty() || box.m_drawnAlpha < kInvisible ||
        box.m_toCanvas.Around(graphic.m_bounds).Common(clip.area).IsEmpty())
        return;
    DrawItem item;
    item.mesh = &graphic.m_mesh;
    item.texture = graphic.ShownTexture();
    item.material = graphic.m_material.get();
    item.place = box.m_toCanvas;
    item.alpha = box.m_drawnAlpha;
    item.isCrisp = graphic.IsCrisp();
    item.clip = clip;
    m_list.Add(item);
}

Clip Canvas::EnterMask(const Item& mask, const Clip& clip, bool& hasStencil)
{
    if (mask.graphic && (!mask.graphic->IsLive() || mask.graphic->m_mesh.IsEmpty()))
        return clip; // nothing there that could cut
    const Affine& place = mask.box->m_toCanvas;
    Clip inside = clip;
    inside.area = clip.area.Common(place.Around(mask.graphic ? mask.graphic->m_bounds : mask.box->Area()));
    if (inside.area.IsEmpty()) {
        inside.area = {}; // out of sight, with all that is in it
        return inside;
    }
    hasStencil = mask.graphic || !place.IsUpright();
    // An upright box only narrows the clip rectangle. A shape or a turned box goes through the
    // stencil, drawn with the clip from outside. The returns above leave hasStencil false, so
    // Arrange() won't leave a mask that was never entered.
    return hasStencil ? m_list.EnterMask(MaskItem(mask, clip)) : inside;
}

DrawItem Canvas::MaskItem(const Item& mask, const Clip& clip)
{
    static Mesh quad;
    DrawItem item;
    item.place = mask.box->m_toCanvas;
    item.clip = clip;
    if (mask.graphic) {
        item.mesh = &mask.graphic->m_mesh;
        item.texture = mask.graphic->ShownTexture();
    } else {
        const Rect area = mask.box->Area();
        quad.Clear();
        quad.AddQuad(area.min, area.max, {0, 0}, {1, 1}, {255, 255, 255, 255});
        item.mesh = &quad;
    }
    return item;
}

void Canvas::Draw(RenderTarget& target)
{
    // Takes in what changed since the frame's rebuild step. If nothing did, it costs little more
    // than a look at the size and the flags.
    Rebuild();
    m_list.Draw(target);
}

Graphic* Canvas::Hit(glm::vec2 pixel)
{
    // Places are computed anew on the way down, so changes since the last drawing already count.
    return IsLive() ? Hit(*m_box, m_box->ToCanvas(), FromScreen(pixel)) : nullptr;
}

Graphic* Canvas::Hit(ui::Box& box, const Affine& toCanvas, glm::vec2 point)
{
    Affine back;
    if (!toCanvas.Invert(back))
        return nullptr;
    const glm::vec2 own = back(point);
    const bool isInside = box.Area().Contains(own);
    // Children may reach beyond their parent, so they are tried even when the point lies outside
    // it, unless a live mask is there.
    if (isInside || !box.m_mask || !box.m_mask->IsLive()) {
        const std::span<ui::Box* const> children = box.Children();
        // Backwards, and before the box's own graphics: what is drawn last lies on top and is hit
        // first.
        for (size_t i = children.size(); i-- > 0;)
            if (children[i]->IsLive())
                if (Graphic* hit = Hit(*children[i], toCanvas * children[i]->ToParent(), point))
                    return hit;
    }
    if (isInside)
        for (size_t i = box.m_graphics.size(); i-- > 0;)
            if (box.m_graphics[i]->IsLive() && box.m_graphics[i]->isPointerTarget)
                return box.m_graphics[i];
    return nullptr;
}

} // namespace engine::ui
