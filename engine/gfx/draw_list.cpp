/*
 * Collects textured triangles in painting order and draws them in few GL calls. Begin empties the
 * list; Add, EnterMask and LeaveMask append items already moved to target pixels; Draw uploads
 * them if something new came or the surface is another, then draws. An item may join an earlier
 * call of the same state if that doesn't paint it under something it should cover. Masks live in
 * the stencil buffer, one bit for each level, so masked items must come between EnterMask and
 * LeaveMask.
 */
#include "engine/gfx/draw_list.h"

#include "engine/core/log.h"
#include "engine/gfx/program.h"
#include "engine/gfx/render_target.h"
#include "engine/gfx/surface.h"

#include <epoxy/gl.h>
#include <glm/geometric.hpp>

#include <cstddef>

namespace engine {
namespace {

constexpr uint32_t kNone = ~0u;
// How far back an item looks for a call to join. Farther there is little to win.
constexpr size_t kMostCallsBack = 12;
// Bounds the time spent on one item; past this many parts IsCovered simply answers yes.
constexpr int kMostPartsCompared = 64;

bool Holds(const Rect& outer, const Rect& inner)
{
    return inner.min.x >= outer.min.x && inner.min.y >= outer.min.y && inner.max.x <= outer.max.x &&
           inner.max.y <= outer.max.y;
}

bool Overlap(const Rect& a, const Rect& b)
{
    return a.min.x < b.max.x && b.min.x < a.max.x && a.min.y < b.max.y && b.min.y < a.max.y;
}

// How far an outline moved the corner out of the character's own box. Only the box lies on whole pixels.
glm::vec2 Growth(const Vertex& vertex, const VertexExtra& extra)
{
    // 0 within the box, -1 before it and 1 beyond it: a corner whose uv is below uv1 has moved by
    // -uv3.
    const auto side = [](float uv, float from, float to) { return uv < from ? -1.f : uv > to ? 1.f : 0.f; };
    return {extra.uv3.x * side(vertex.uv.x, extra.uv1.x, extra.uv2.x),
            extra.uv3.y * side(vertex.uv.y, extra.uv1.y, extra.uv2.y)};
}

} // namespace

// Everything from here on is in pixels of the target, from its lower left corner.
struct DrawList::Stream {
    // Stream 1 takes only meshes with extras, so there `extras` runs parallel to `vertices`; in
    // stream 0 it stays empty.
    std::vector<Vertex> vertices;
    std::vector<VertexExtra> extras;
    std::vector<uint32_t> indices; // in the order in which the items came
    std::vector<uint32_t> sorted;  // in the order of the calls
    unsigned array = 0;
    unsigned buffers[3] = {};
};

struct DrawList::Call {
    std::shared_ptr<Texture> texture;
    std::shared_ptr<Material> material;
    Stream* stream;
    Rect area; // nothing outside is drawn
    Rect bounds;
    Use use;
    uint8_t mask;
    // Head of a chain through m_parts, newest first, that ends in kNone.
    uint32_t lastPart = kNone;
    uint32_t firstIndex = 0;
    uint32_t indexCount = 0;
};

// The triangles of one item.
struct DrawList::Part {
    Rect bounds;
    uint32_t call;
    uint32_t previous; // in the same call
    uint32_t firstIndex;
    uint32_t indexCount;
};

DrawList::DrawList() : m_streams(new Stream[2]) {}

DrawList::~DrawList()
{
    // Names from another surface's context must not be deleted in this one, where they could
    // belong to other objects.
    if (!Surface::Current() || m_surface != Surface::Serial())
        return;
    for (int i = 0; i < 2; ++i) {
        glDeleteVertexArrays(1, &m_streams[i].array);
        glDeleteBuffers(3, m_streams[i].buffers);
    }
}

void DrawList::Begin(const Rect& view, glm::ivec2 pixels)
{
    m_view = view;
    m_pixels = pixels;
    for (int i = 0; i < 2; ++i) {
        m_streams[i].vertices.clear();
        m_streams[i].extras.clear();
        m_streams[i].indices.clear();
    }
    m_calls.clear();
    m_parts.clear();
    m_items = 0;
    m_isUploaded = false;
}

void DrawList::Add(const DrawItem& item)
{
    ++m_items;
    if (item.alpha > 0)
        Append(item, Use::Show);
}

Clip DrawList::EnterMask(const DrawItem& item)
{
    Clip inside = item.clip;
    // A mask is a run of ones, one for each level: 0, 1, 3, 7 up to 0xff. With bit 7 set all eight
    // are taken. The returned clip is for what lies inside: from 3 it carries 7.
    if (item.clip.mask & 0x80) {
        LogWarning("more than eight shaped masks in each other: the innermost has no effect");
        return inside;
    }
    Append(item, Use::EnterMask);
    inside.mask = uint8_t(item.clip.mask << 1 | 1);
    return inside;
}

void DrawList::LeaveMask(const DrawItem& item)
{
    // The same test as in EnterMask, so that a mask which wasn't entered isn't left. It needs the
    // clip that EnterMask was given, not the one it returned.
    if (!(item.clip.mask & 0x80))
        Append(item, Use::LeaveMask);
}

void DrawList::Append(const DrawItem& item, Use use)
{
    if (!item.mesh || item.mesh->IsEmpty() || m_view.IsEmpty())
        return;
    const Mesh& mesh = *item.mesh;
    Stream& stream = m_streams[mesh.HasExtras()];
    const glm::vec2 perUnit = glm::vec2(m_pixels) / m_view.Size();
    const glm::vec2 right = item.place[0] * perUnit;
    const glm::vec2 up = item.place[1] * perUnit;
    const glm::vec2 origin = (item.place[2] - m_view.min) * perUnit;
    // Rounding corners would bend a turned or slanted item, so only upright ones are snapped.
    const bool isCrisp = item.isCrisp && right.y == 0 && up.x == 0;
    const bool isPremultiplied = item.texture && item.texture->IsPremultiplied();
    // From 0 to 256, so that the shift by 8 leaves full alpha alone: 255 * 256 >> 8 is 255, and
    // half alpha gives 127.
    const int alpha = int(std::clamp(item.alpha, 0.f, 1.f) * 256 + 0.5f);

    const size_t first = stream.vertices.size();
    const std::vector<Vertex>& vertices = mesh.Vertices();
    stream.vertices.resize(first + vertices.size());
    Vertex* to = stream.vertices.data() + first;
    const VertexExtra* extra = mesh.HasExtras() ? mesh.Extras().data() : nullptr;
    Rect bounds{glm::vec2(1e9f), glm::vec2(-1e9f)};
    for (const Vertex& vertex : vertices) {
        glm::vec2 position = right * vertex.position.x + up * vertex.position.y + origin;
        if (isCrisp) {
            // The growth is taken off before rounding and put back after. A box corner at 10.3
            // that grew by -1.25 comes in as 9.05; 10.3 snaps to 10, and the result is 8.75.
            const glm::vec2 grown = extra ? glm::vec2(right.x, up.y) * Growth(vertex, *extra++) : glm::vec2(0);
            // Slightly above a half, so that corners which lie on halves all go the same way.
            position = glm::floor(position - grown + 0.505f) + grown;
        }
        bounds.min = glm::min(bounds.min, position);
        bounds.max = glm::max(bounds.max, position);
        Pixel colour = vertex.colour;
        colour.a = uint8_t(colour.a * alpha >> 8);
        // The texture's colours already contain its alpha, so the vertex colour must too, after
        // fading: red 200 at alpha 127 becomes 99.
        if (isPremultiplied)
            colour = {uint8_t(colour.r * colour.a / 255), uint8_t(colour.g * colour.a / 255),
                      uint8_t(colour.b * colour.a / 255), colour.a};
        *to++ = {position, vertex.uv, colour};
    }

    const Rect whole{glm::vec2(0), glm::vec2(m_pixels)};
    const Rect area = Rect{glm::floor((item.clip.area.min - m_view.min) * perUnit + 0.5f),
                           glm::floor((item.clip.area.max - m_view.min) * perUnit + 0.5f)}
                          .Common(whole);
    // Nothing to see. Only vertices were added so far, so shrinking the stream undoes the item.
    if (area.IsEmpty() || !Overlap(bounds, area)) {
        stream.vertices.resize(first);
        return;
    }
    if (mesh.HasExtras()) {
        // The outline's size in pixels.
        const glm::vec2 scale(glm::length(right), glm::length(up));
        stream.extras.insert(stream.extras.end(), mesh.Extras().begin(), mesh.Extras().end());
        for (size_t i = first; i < stream.extras.size(); ++i)
            stream.extras[i].uv3 *= scale;
    }

    m_isUploaded = false;
    Call* call = use == Use::Show ? CallFor(item, bounds, area, stream) : nullptr;
    if (!call) {
        Texture& texture = item.texture ? *item.texture : *Texture::White();
        Material& material = item.material ? *item.material : *Material::Default();
        // Where the area cuts nothing off, none is needed, and others can join.
        const bool isCut = !Holds(area, bounds);
        // The call shares ownership of texture and material, so the item's pointers need not last
        // until Draw.
        call = &m_calls.emplace_back(Call{texture.shared_from_this(), material.shared_from_this(), &stream,
                                          isCut ? area : whole, bounds, use, item.clip.mask});
    }
    call->bounds = {glm::min(call->bounds.min, bounds.min), glm::max(call->bounds.max, bounds.max)};
    const uint32_t firstIndex = uint32_t(stream.indices.size());
    for (const uint32_t index : mesh.Indices())
        if (index < vertices.size())
            stream.indices.push_back(uint32_t(first) + index);
    const uint32_t count = uint32_t(stream.indices.size()) - firstIndex;
    m_parts.push_back({bounds, uint32_t(call - m_calls.data()), call->lastPart, firstIndex, count});
    call->lastPart = uint32_t(m_parts.size() - 1);
    call->indexCount += count;
}

// The last call that the item can be part of. It may go before later calls when it overlaps nothing of them.
DrawList::Call* DrawList::CallFor(const DrawItem& item, const Rect& bounds, const Rect& area, const Stream& stream)
{
    const Texture* texture = item.texture ? item.texture : Texture::White().get();
    const Material* material = item.material ? item.material : Material::Default().get();
    const bool isCut = !Holds(area, bounds);
    // Looks from the newest call back. With calls A and B, an item like A joins A if it overlaps
    // nothing in B, though it is then painted before B. Overlapping A itself does no harm, as its
    // triangles come last there.
    for (size_t back = 1; back <= std::min(m_calls.size(), kMostCallsBack); ++back) {
        Call& call = m_calls[m_calls.size() - back];
        // No item may move across a change of the stencil.
        if (call.use != Use::Show)
            return nullptr;
        // A cut item needs exactly its own area; an uncut one fits any area that holds it whole.
        if (call.texture.get() == texture && call.material.get() == material && call.stream == &stream &&
            call.mask == item.clip.mask && (isCut ? call.area == area : Holds(call.area, bounds)))
            return &call;
        if (IsCovered(call, bounds))
            return nullptr;
    }
    return nullptr;
}

bool DrawList::IsCovered(const Call& call, const Rect& bounds) const
{
    if (!Overlap(call.bounds, bounds))
        return false;
    int compared = 0;
    // The call's bounds may enclose gaps, so its parts are tried one by one. Giving up counts as
    // covered: that can cost a draw call, but never the painting order.
    for (uint32_t part = call.lastPart; part != kNone; part = m_parts[part].previous)
        if (++compared > kMostPartsCompared || Overlap(m_parts[part].bounds, bounds))
            return true;
    return false;
}

DrawCounts DrawList::Counts() const
{
    DrawCounts counts;
    counts.items = m_items;
    counts.drawCalls = int(m_calls.size());
    counts.vertices = int(m_streams[0].vertices.size() + m_streams[1].vertices.size());
    return counts;
}

void DrawList::Upload()
{
    for (int i = 0; i < 2; ++i) {
        Stream& stream = m_streams[i];
        // Each call's triangles together.
        stream.sorted.resize(stream.indices.size());
        // First each call gets its range: calls of 6 and 12 indices start at 0 and 6. Then
        // indexCount grows from 0 as the place to fill next and ends at its old value, so Upload
        // can run again for another surface.
        uint32_t place = 0;
        for (Call& call : m_calls)
            if (call.stream == &stream) {
                call.firstIndex = place;
                place += call.indexCount;
                call.indexCount = 0;
            }
        // Parts are in painting order, which is thus kept within each call.
        for (const Part& part : m_parts) {
            Call& call = m_calls[part.call];
            if (call.stream != &stream)
                continue;
            std::copy_n(stream.indices.data() + part.firstIndex, part.indexCount,
                        stream.sorted.data() + call.firstIndex + call.indexCount);
            call.indexCount += part.indexCount;
        }

        // Once for each surface: the vertex array remembers the attributes, and later uploads only
        // replace the data.
        if (!stream.array) {
            glGenVertexArrays(1, &stream.array);
            glGenBuffers(3, stream.buffers);
            glBindVertexArray(stream.array);
            glBindBuffer(GL_ARRAY_BUFFER, stream.buffers[0]);
            const auto attribute = [](GLuint place, GLint size, GLenum type, size_t stride, size_t offset) {
                glEnableVertexAttribArray(place);
                glVertexAttribPointer(place, size, type, type == GL_UNSIGNED_BYTE, GLsizei(stride),
                                      reinterpret_cast<const void*>(offset));
            };
            attribute(0, 2, GL_FLOAT, sizeof(Vertex), offsetof(Vertex, position));
            attribute(1, 2, GL_FLOAT, sizeof(Vertex), offsetof(Vertex, uv));
            attribute(2, 4, GL_UNSIGNED_BYTE, sizeof(Vertex), offsetof(Vertex, colour));
            if (i == 1) {
                glBindBuffer(GL_ARRAY_BUFFER, stream.buffers[1]);
                attribute(3, 2, GL_FLOAT, sizeof(VertexExtra), offsetof(VertexExtra, uv1));
                attribute(4, 2, GL_FLOAT, sizeof(VertexExtra), offsetof(VertexExtra, uv2));
                attribute(5, 2, GL_FLOAT, sizeof(VertexExtra), offsetof(VertexExtra, uv3));
                attribute(6, 4, GL_FLOAT, sizeof(VertexExtra), offsetof(VertexExtra, tangent));
            }
            glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, stream.buffers[2]);
        }
        const auto send = [](GLenum target, unsigned buffer, const auto& data) {
            glBindBuffer(target, buffer);
            glBufferData(target, GLsizeiptr(data.size() * sizeof data[0]), data.data(), GL_DYNAMIC_DRAW);
        };
        // Bound first, since the binding of the index buffer belongs to the bound vertex array.
        glBindVertexArray(stream.array);
        send(GL_ARRAY_BUFFER, stream.buffers[0], stream.vertices);
        if (i == 1)
            send(GL_ARRAY_BUFFER, stream.buffers[1], stream.extras);
        send(GL_ELEMENT_ARRAY_BUFFER, stream.buffers[2], stream.sorted);
    }
}

DrawCounts DrawList::Draw(RenderTarget& target)
{
    DrawCounts counts = Counts();
    if (!Surface::Current() || m_calls.empty())
        return counts;
    // The old names mean nothing in another surface's context; 0 makes Upload create new ones, and
    // all data must go up again.
    if (m_surface != Surface::Serial()) {
        m_surface = Surface::Serial();
        m_isUploaded = false;
        for (int i = 0; i < 2; ++i)
            m_streams[i].array = 0;
    }
    if (!m_isUploaded) {
        Upload();
        m_isUploaded = true;
        counts.uploads = 1;
    }

    target.Bind();
    // The order of the calls alone decides what lies on top.
    glDisable(GL_DEPTH_TEST);
    glDisable(GL_CULL_FACE);
    glDepthMask(false);
    // The target may differ in size from what Begin was told, and the scissor counts the target's
    // pixels: at a stretch of 2 an area from 10 begins at 20.
    const glm::vec2 stretch = glm::vec2(target.Size()) / glm::vec2(m_pixels);
    const Rect whole{glm::vec2(0), glm::vec2(m_pixels)};
    for (const Call& call : m_calls) {
        if (call.area == whole) {
            glDisable(GL_SCISSOR_TEST);
        } else {
            const glm::ivec2 from = call.area.min * stretch, to = call.area.max * stretch;
            glEnable(GL_SCISSOR_TEST);
            glScissor(from.x, from.y, to.x - from.x, to.y - from.y);
        }

        const bool isMask = call.use != Use::Show;
        const int inside = call.mask << 1 | 1; // for what the mask masks
        if (call.mask || isMask) {
            glEnable(GL_STENCIL_TEST);
            // Passes only where the bits of all outer masks are set. Under mask 1, `inside` is 3
            // and the bit to write is 2: entering replaces it from 3, which sets it, and leaving
            // from 1, which clears it.
            glStencilFunc(GL_EQUAL, call.use == Use::EnterMask ? inside : call.mask, call.mask);
            glStencilOp(GL_KEEP, GL_KEEP, isMask ? GL_REPLACE : GL_KEEP);
            glStencilMask(isMask ? GLuint(inside & ~call.mask) : 0);
        } else {
            glDisable(GL_STENCIL_TEST);
        }
        glColorMask(!isMask, !isMask, !isMask, !isMask);

        Program& program = isMask ? Program::Named("UI/Mask") : Program::Of(*call.material);
        program.Use(isMask ? nullptr : call.material.get());
        // Append has multiplied the vertex colours already, so the source must not be multiplied
        // by alpha again.
        if (call.texture->IsPremultiplied() && program.Blends() == Program::Blending::Alpha)
            glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
        glUniform2f(program.Place("u_pixels"), float(m_pixels.x), float(m_pixels.y));
        const unsigned texture = call.texture->Id();
        glActiveTexture(GL_TEXTURE0);
        glBindTexture(GL_TEXTURE_2D, texture);
        glBindVertexArray(call.stream->array);
        glDrawElements(GL_TRIANGLES, GLsizei(call.indexCount), GL_UNSIGNED_INT,
                       reinterpret_cast<const void*>(size_t(call.firstIndex) * sizeof(uint32_t)));
    }
    // glClear and later drawing depend on this state: a colour or depth mask left off would keep a
    // clear from working.
    glBindVertexArray(0);
    glDisable(GL_SCISSOR_TEST);
    glDisable(GL_STENCIL_TEST);
    glColorMask(true, true, true, true);
    glDepthMask(true);
    return counts;
}

} // namespace engine
