/*
 * Walks a canvas's items in drawing order and fills its draw list so that items of equal texture,
 * material and clip go out side by side. Show() sorts an item into a batch, Flush() writes the
 * batches to the list, and Enter() and Leave() keep the clip that later items get. No batch
 * reaches across a stencil mask, since both of these flush before they touch one. A run ends with
 * batches, shown items and cells empty, and the next one relies on that.
 */
#include "engine/ui/arranger.h"

#include "engine/ui/mask.h"

#include <algorithm>

namespace engine::ui {
namespace {

// Half a step of 255: an alpha of 0.001 is about a quarter of a step and would round to 0.
constexpr float Invisible = 0.5f / 255;

bool Holds(const Rect& outer, const Rect& inner)
{
    return inner.min.x >= outer.min.x && inner.min.y >= outer.min.y && inner.max.x <= outer.max.x &&
           inner.max.y <= outer.max.y;
}

} // namespace

void Arranger::Arrange(Canvas& canvas)
{
    static Arranger arranger; // keeps its memory from canvas to canvas
    arranger.Run(canvas);
}

void Arranger::Run(Canvas& canvas)
{
    m_list = &canvas.m_list;
    m_view = {{0, 0}, canvas.m_size};
    // A size below 1 counts as 1, so an empty canvas doesn't divide by zero.
    m_cellsPerUnit = glm::vec2(Columns, Rows) / glm::max(canvas.m_size, glm::vec2(1));
    m_clip = {};
    m_entered.clear();
    m_list->Begin(m_view, canvas.m_pixels);
    for (const Canvas::Item& item : canvas.m_items)
        switch (item.use) {
        case Canvas::Item::Show:
            Show(*item.graphic, *item.box);
            break;
        case Canvas::Item::EnterMask:
            Enter(item);
            break;
        case Canvas::Item::LeaveMask:
            Leave(item);
            break;
        }
    Flush();
}

void Arranger::Show(const Graphic& graphic, const Box& box)
{
    if (!graphic.IsLive() || graphic.m_mesh.IsEmpty() || box.m_drawnAlpha < Invisible)
        return;
    Rect place = box.m_toCanvas.Around(graphic.m_bounds);
    const Rect seen = place.Common(m_clip.area).Common(m_view);
    if (seen.IsEmpty())
        return;

    DrawItem item;
    item.mesh = &graphic.m_mesh;
    item.texture = const_cast<Graphic&>(graphic).ShownTexture();
    item.material = graphic.m_material.get();
    item.place = box.m_toCanvas;
    item.alpha = box.m_drawnAlpha;
    item.isCrisp = graphic.IsCrisp();
    item.clip = m_clip;
    if (Holds(m_clip.area, place))
        item.clip.area = Everywhere; // so it can go out with items of other windows

    // Whole pixels may lie half a unit beside the exact place.
    const glm::vec2 most(Columns - 1, Rows - 1);
    // On a canvas 1280 units wide, x from 100 to 200 is widened to 99.5 and 200.5, times 0.075,
    // and takes columns 7 to 15. The clamp keeps the index into m_lastBatch in range.
    const glm::ivec2 from = glm::clamp((seen.min - 0.5f) * m_cellsPerUnit, glm::vec2(0), most);
    const glm::ivec2 to = glm::clamp((seen.max + 0.5f) * m_cellsPerUnit, glm::vec2(0), most);
    uint16_t below = 0;
    for (int y = from.y; y <= to.y; ++y)
        for (int x = from.x; x <= to.x; ++x)
            below = std::max(below, m_lastBatch[size_t(y * Columns + x)]);

    // The batch last drawn here may itself be joined, as its items go out in the order they came.
    // Take two buttons apart from each other: the second picture finds its cells at 0 and goes
    // back to batch 0, its caption finds 1 and still joins batch 1, so four items make two
    // batches.
    const int lowest = std::max({int(below) - 1, int(m_batches.size()) - LookBack, 0});
    int batch = int(m_batches.size()) - 1;
    while (batch >= lowest &&
           !(m_batches[size_t(batch)].texture == item.texture && m_batches[size_t(batch)].material == item.material &&
             m_batches[size_t(batch)].clip == item.clip))
        --batch;

    const int index = int(m_shown.size());
    m_shown.push_back({item, -1});
    if (batch >= lowest) {
        m_shown[size_t(m_batches[size_t(batch)].last)].next = index;
        m_batches[size_t(batch)].last = index;
    } else {
        batch = int(m_batches.size());
        m_batches.push_back({item.texture, item.material, item.clip, index, index});
    }
    // A cell's number can't drop here, because the chosen batch is never below the highest one
    // found in these cells.
    for (int y = from.y; y <= to.y; ++y)
        std::fill_n(&m_lastBatch[size_t(y * Columns + from.x)], to.x - from.x + 1, uint16_t(batch + 1));
    // Cells hold the batch plus 1 in 16 bits. Flushing at 65534 batches keeps that from wrapping
    // to 0, which stands for none.
    if (m_batches.size() >= 0xfffe)
        Flush();
}

// Hands over what was collected, batch by batch.
void Arranger::Flush()
{
    for (const Batch& batch : m_batches)
        for (int i = batch.first; i >= 0; i = m_shown[size_t(i)].next)
            m_list->Add(m_shown[size_t(i)].item);
    // Without a batch no cell was written either, so there is nothing to reset.
    if (m_batches.empty())
        return;
    m_batches.clear();
    m_shown.clear();
    m_lastBatch.fill(0);
}

void Arranger::Enter(const Canvas::Item& mask)
{
    // Pushed before any return, so that Leave() finds an entry for each mask.
    m_entered.push_back({m_clip, false});
    if (mask.graphic && (!mask.graphic->IsLive() || mask.graphic->m_mesh.IsEmpty()))
        return; // nothing there that could cut
    const Affine& place = mask.box->m_toCanvas;
    const Rect shape = mask.graphic ? mask.graphic->m_bounds : mask.box->Area();
    if (mask.graphic || !place.IsUpright()) {
        if (m_clip.area.Common(place.Around(shape)).Common(m_view).IsEmpty()) {
            m_clip.area = {}; // all of it is out of sight
            return;
        }
        // What was collected lies below the mask and has to go out before the stencil changes.
        Flush();
        m_clip = m_list->EnterMask(MaskItem(mask, m_clip));
        m_entered.back().hasStencil = true;
    } else {
        m_clip.area = m_clip.area.Common(place.Around(shape));
    }
}

void Arranger::Leave(const Canvas::Item& mask)
{
    const Entered entered = m_entered.back();
    m_entered.pop_back();
    if (entered.hasStencil) {
        Flush();
        m_list->LeaveMask(MaskItem(mask, entered.outer));
    }
    m_clip = entered.outer;
}

DrawItem Arranger::MaskItem(const Canvas::Item& mask, const Clip& clip)
{
    DrawItem item;
    item.place = mask.box->m_toCanvas;
    item.clip = clip;
    if (mask.graphic) {
        item.mesh = &mask.graphic->m_mesh;
        item.texture = mask.graphic->ShownTexture();
    } else {
        const Rect area = mask.box->Area();
        m_quad.Clear();
        m_quad.AddQuad(area.min, area.max, {0, 0}, {1, 1}, {255, 255, 255, 255});
        item.mesh = &m_quad;
    }
    return item;
}

} // namespace engine::ui
