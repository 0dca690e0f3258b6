#include "engine/world/world_painter.h"

#include "engine/core/clock.h"
#include "engine/core/device.h"
#include "engine/core/world.h"
#include "engine/gfx/before_cameras.h"
#include "engine/gfx/program.h"
#include "engine/gfx/texture.h"
#include "engine/world/copies.h"
#include "engine/world/frustum.h"
#include "engine/world/image_effects.h"
#include "engine/world/mesh_levels.h"
#include "engine/world/particles.h"
#include "engine/world/pencil.h"
#include "engine/world/scenery.h"
#include "engine/world/sprites.h"

#include <epoxy/gl.h>
#include <glm/gtc/matrix_transform.hpp>
#include <glm/gtc/type_ptr.hpp>

#include <algorithm>
#include <array>

namespace engine {
namespace {

// Metres: half of the box that shadows fall in, and how far away they are seen.
constexpr float kShadowReach = 25, kShadowDepth = 50, kShadowSight = 60;
constexpr float kShadowGrain = 0.05f; // metres: smaller things don't show in a shadow

// What all shaders of the world know, as their block "Scene" lays it out.
struct SceneValues {
    glm::mat4 toScreen{1}, toShadow{1};
    glm::vec4 eye{0}, fog{0}, fogRange{0}, sky{0}, ground{0}, shade{0}, pixels{0};
};

struct Frozen {
    std::shared_ptr<const FrozenModel> model;
    std::shared_ptr<Material> material;
    int layer;
};

// What the driver holds.
struct Held {
    uint32_t surface = 0;
    unsigned values = 0;
    unsigned shadowTexture = 0, shadowTarget = 0;
    int shadowSide = 0;
};

// Of the camera that draws.
struct View {
    glm::mat4 toScreen{1};
    Frustum frustum{toScreen};
    glm::vec3 eye{0};
    uint32_t firstCopy = 0; // of those that it sees
    bool isEmpty = true;
    std::shared_ptr<RenderTarget> picture; // that image effects wait for
};

struct State {
    View view;
    std::vector<DrawnItem> items, shadows;
    Copies copies;
    std::vector<Frozen> frozen, drawn; // of this frame, and of the last picture
    std::vector<Frustum> seen;         // by the cameras of the last picture
    uint64_t seenFrame = 0;
    size_t drawnCount = 0; // in the last picture
    glm::mat4 toShadow{1};
    uint64_t look = 0;
    Held held;
    SceneValues values;
};

State& The()
{
    static auto* state = new State;
    return *state;
}

// ---- What has changed since the last picture

void Mix(uint64_t& sum, const void* bytes, size_t size)
{
    for (size_t i = 0; i < size; ++i)
        sum = (sum ^ static_cast<const uint8_t*>(bytes)[i]) * 1099511628211u;
}

uint64_t LookOfScenery()
{
    uint64_t sum = 14695981039346656037u;
    const Scenery& scenery = Scenery::The();
    const Scenery::Fog& fog = scenery.fog;
    const float values[] = {float(fog.on),
                            fog.colour.r,
                            fog.colour.g,
                            fog.colour.b,
                            fog.from,
                            fog.to,
                            scenery.sky.r,
                            scenery.sky.g,
                            scenery.sky.b,
                            scenery.ground.r,
                            scenery.ground.g,
                            scenery.ground.b,
                            float(scenery.shadows.on),
                            float(scenery.shadows.fine),
                            scenery.shadows.middle.x,
                            scenery.shadows.middle.y,
                            scenery.shadows.middle.z,
                            scenery.shadows.colour.r};
    Mix(sum, values, sizeof values);
    for (const Light* light : Light::All()) {
        Mix(sum, &light->colour, sizeof light->colour);
        Mix(sum, &light->intensity, sizeof light->intensity);
        const uint32_t version = light->Owner().Place().Version();
        Mix(sum, &version, sizeof version);
    }
    if (const Camera* camera = Camera::Main())
        if (const ImageEffects* effects = camera->Owner().Get<ImageEffects>()) {
            const float look[] = {effects->grey,       effects->brightness,    effects->contrast,
                                  effects->saturation, effects->sharpen,       effects->bloom,
                                  effects->dark,       float(effects->dither), float(effects->smoothsEdges)};
            Mix(sum, look, sizeof look);
        }
    return sum;
}

void LookForChanges()
{
    if (Device::drawsNothing || !Surface::Current()) {
        The().frozen.clear();
        return;
    }
    bool changed = !The().frozen.empty() || !The().drawn.empty() || !LineRenderer::All().empty();
    // Who moved last mostly still does: then nobody else needs to be asked.
    static size_t s_mover = 0;
    const std::vector<ModelRenderer*>& all = ModelRenderer::All();
    if (s_mover < all.size() && all[s_mover]->HasChanged())
        changed = true;
    else
        for (size_t i = 0; i < all.size(); ++i)
            if (all[i]->HasChanged()) {
                changed = true;
                s_mover = i;
            }
    for (const ParticleSystem* system : ParticleSystem::All())
        changed |= system->IsAlive();
    const uint64_t look = LookOfScenery();
    changed |= std::exchange(The().look, look) != look;
    if (changed)
        Surface::Changed();
}

// ---- Drawing

void Prepare(Held& held)
{
    if (held.surface == Surface::Serial())
        return;
    held = {};
    held.surface = Surface::Serial();
    glGenBuffers(1, &held.values);
    glBindBuffer(GL_UNIFORM_BUFFER, held.values);
    glBufferData(GL_UNIFORM_BUFFER, sizeof(SceneValues), nullptr, GL_DYNAMIC_DRAW);
}

void PrepareShadow(Held& held, int side)
{
    if (held.shadowSide == side)
        return;
    if (held.shadowTexture) {
        glDeleteTextures(1, &held.shadowTexture);
        glDeleteFramebuffers(1, &held.shadowTarget);
    }
    held.shadowSide = side;
    glGenTextures(1, &held.shadowTexture);
    glActiveTexture(GL_TEXTURE0 + Program::kShadowUnit);
    glBindTexture(GL_TEXTURE_2D, held.shadowTexture);
    glTexStorage2D(GL_TEXTURE_2D, 1, GL_DEPTH_COMPONENT24, side, side);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_COMPARE_MODE, GL_COMPARE_REF_TO_TEXTURE);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_COMPARE_FUNC, GL_LEQUAL);
    glActiveTexture(GL_TEXTURE0);
    glGenFramebuffers(1, &held.shadowTarget);
    glBindFramebuffer(GL_FRAMEBUFFER, held.shadowTarget);
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_TEXTURE_2D, held.shadowTexture, 0);
    const GLenum none = GL_NONE;
    glDrawBuffers(1, &none);
    glReadBuffer(GL_NONE);
}

void SendValues(const Held& held, const SceneValues& values)
{
    glBindBuffer(GL_UNIFORM_BUFFER, held.values);
    glBufferSubData(GL_UNIFORM_BUFFER, 0, sizeof values, &values);
    glBindBufferBase(GL_UNIFORM_BUFFER, 0, held.values);
}

// In one colour, each point once.
const Material& HiddenLook(const Material& look)
{
    static const std::shared_ptr<Material> hidden = Material::Create("Game/Hidden");
    hidden->Set("_OccludeColor", look.Get("_OccludeColor"));
    return *hidden;
}

const Material& ShadowMaterial()
{
    static const std::shared_ptr<Material> material = Material::Create("Game/CastShadow");
    return *material;
}

struct ShadowView {
    glm::mat4 toShadow;
    int side;
    glm::vec3 fall; // as far as a shadow reaches
};

// The box follows what the camera sees of the ground.
ShadowView ViewOfShadows(const View& view)
{
    const Scenery::Shadows& shadows = Scenery::The().shadows;
    const Light* light = Light::On(20); // that of the roles
    glm::vec3 way = light ? light->Owner().Place().Forward() : glm::vec3(0.3f, -1, 0.3f);
    if (way.y > -0.2f)
        way = glm::vec3(0.3f, -1, 0.3f);
    way = glm::normalize(way);
    const glm::vec3 up = std::abs(way.z) < 0.9f ? glm::vec3(0, 0, 1) : glm::vec3(1, 0, 0);
    const glm::mat4 turn = glm::lookAt(glm::vec3(0), way, up), back = glm::inverse(view.toScreen);
    glm::vec3 lowest(1e9f), highest(-1e9f);
    for (const glm::vec2 corner : {glm::vec2(-1, -1), {1, -1}, {-1, 1}, {1, 1}}) {
        const glm::vec4 near = back * glm::vec4(corner, -1, 1), far = back * glm::vec4(corner, 1, 1);
        const glm::vec3 from = near / near.w, ray = glm::normalize(glm::vec3(far / far.w) - from);
        const float ground = (shadows.middle.y - from.y) / ray.y;
        const glm::vec3 seen = from + ray * (ground > 0 && ground < kShadowSight ? ground : kShadowSight);
        lowest = glm::min(lowest, glm::vec3(turn * glm::vec4(seen, 1)));
        highest = glm::max(highest, glm::vec3(turn * glm::vec4(seen, 1)));
    }
    const bool isWide = std::max(highest.x - lowest.x, highest.y - lowest.y) > 2 * kShadowReach;
    const float reach = isWide ? 2 * kShadowReach : kShadowReach;
    const int side = shadows.fine ? 2048 : 1024;
    // In whole steps of the picture, so that edges don't crawl as the middle moves.
    const float step = 2 * reach / float(side);
    const glm::vec3 middle = glm::floor((lowest + highest) / 2.f / step) * step;
    const glm::mat4 toShadow = glm::ortho(middle.x - reach, middle.x + reach, middle.y - reach, middle.y + reach,
                                          -middle.z - kShadowDepth, -middle.z + kShadowDepth) *
                               turn;
    return {toShadow, side, way * (20 / -way.y)};
}

bool ThrowsShadow(ModelRenderer& renderer)
{
    for (size_t slot = 0; slot < renderer.Materials().size(); ++slot)
        if (renderer.Materials()[slot] && renderer.SlotOf(slot).isShadow)
            return true;
    return false;
}

// Nothing in a window does: its camera needs none.
bool SeesShadows(const Camera& camera)
{
    return Scenery::The().shadows.on && std::ranges::any_of(ModelRenderer::All(), [&](const ModelRenderer* renderer) {
               return renderer->receivesShadows && camera.Sees(renderer->Owner());
           });
}

void AddShadow(std::vector<DrawnItem>& shadows, const DrawnItem& item)
{
    DrawnItem& shadow = shadows.emplace_back(item);
    shadow.slot = DrawnItem::kAllParts;
    shadow.mesh = &MeshLevels::For(*item.renderer->Mesh(), kShadowGrain);
}

// What the camera sees, and whose shadows may fall into its picture.
void Collect(State& state, const Camera& camera, const std::optional<ShadowView>& shadows)
{
    const auto& [toScreen, frustum, eye, firstCopy, isEmpty, picture] = state.view;
    state.items.clear();
    state.shadows.clear();
    state.copies.Clear();
    const Frustum lit(shadows ? shadows->toShadow : glm::mat4(1));
    // What a point of the picture covers, one metre away.
    const float pixel = 2 / camera.Projection()[1][1] / float(camera.PixelSize().y) * ModelRenderer::kRoomToMove;
    for (ModelRenderer* renderer : ModelRenderer::All()) {
        if (!renderer->Mesh())
            continue;
        ModelMesh& mesh = *renderer->Mesh();
        const bool isShown = camera.Sees(renderer->Owner()) && renderer->castShadows != CastShadows::Only;
        if (!isShown && !shadows)
            continue;
        const Sphere around = renderer->Around();
        const bool isSeen = isShown && frustum.Sees(around);
        const bool isLit =
            shadows && ThrowsShadow(*renderer) && frustum.Sees(around, shadows->fall) && lit.Sees(around);
        if (!isSeen && !isLit)
            continue;
        const float distance = glm::distance(eye, around.middle);
        const float grain = pixel * (camera.isOrthographic ? 1 : std::max(distance - around.radius, 0.f));
        DrawnItem item{.distance = distance,
                       .mesh = &MeshLevels::For(mesh, grain * mesh.Around().radius / around.radius),
                       .renderer = renderer,
                       .place = state.copies.Add(*renderer),
                       .layer = renderer->Owner().layer,
                       .isSkinned = renderer->IsSkinned()};
        for (item.slot = 0; item.slot < renderer->Materials().size(); ++item.slot) {
            item.material = renderer->Materials()[item.slot].get();
            if (!item.material)
                continue;
            item.how = renderer->SlotOf(item.slot);
            if (item.how.isShadow) {
                if (isLit)
                    AddShadow(state.shadows, item);
                continue;
            }
            if (!isSeen)
                continue;
            state.items.push_back(item);
            if (item.how.stencil == 3) { // before any of its parts stands, where something else is nearer
                DrawnItem& hidden = state.items.emplace_back(item);
                hidden.isHidden = true;
                hidden.how = {.queue = int16_t(item.how.queue - 1), .depthTest = 5, .stencil = 4, .writesDepth = false};
            }
        }
    }
    for (const Frozen& one : state.drawn)
        if (camera.layers >> (one.layer & 31) & 1)
            state.items.push_back({.how = {.queue = 3000},
                                   .slot = DrawnItem::kAllParts,
                                   .distance = glm::distance(eye, glm::vec3(one.model->place[3])),
                                   .material = one.material.get(),
                                   .mesh = one.model->mesh.get(),
                                   .place = state.copies.Add(*one.model),
                                   .layer = one.layer,
                                   .isSkinned = !one.model->bones.empty()});
    std::ranges::sort(state.shadows, [](const DrawnItem& a, const DrawnItem& b) {
        return std::tie(a.mesh, a.renderer) < std::tie(b.mesh, b.renderer);
    });
    std::ranges::sort(state.items, [](const DrawnItem& a, const DrawnItem& b) {
        if (a.how.queue != b.how.queue)
            return a.how.queue < b.how.queue;
        if (a.IsSeenThrough() && a.distance != b.distance)
            return a.distance > b.distance;
        return std::tie(a.material, a.mesh, a.slot, a.renderer) < std::tie(b.material, b.mesh, b.slot, b.renderer);
    });
    for (const std::vector<DrawnItem>* const items : {&state.shadows, &state.items})
        for (const DrawnItem& item : *items)
            state.copies.List(item.place);
}

// Neighbours that are alike in one call.
template <class Draws>
void DrawAlike(const std::vector<DrawnItem>& items, uint32_t first, Draws draw)
{
    for (size_t from = 0, to; from < items.size(); from = to) {
        for (to = from + 1; to < items.size() && items[from].GoesWith(items[to]);)
            ++to;
        draw(items[from], first + uint32_t(from), uint32_t(to - from));
    }
}

// Seen from the light: how far each ray gets.
void DrawShadows(State& state, const ShadowView& view, uint32_t first)
{
    PrepareShadow(state.held, view.side);
    glBindFramebuffer(GL_FRAMEBUFFER, state.held.shadowTarget);
    glViewport(0, 0, view.side, view.side);
    glDisable(GL_SCISSOR_TEST);
    glDepthMask(true);
    glClear(GL_DEPTH_BUFFER_BIT);
    SceneValues values;
    values.toScreen = view.toShadow;
    SendValues(state.held, values);
    Pencil pencil;
    glEnable(GL_POLYGON_OFFSET_FILL);
    glPolygonOffset(2, 4);
    DrawAlike(state.shadows, first, [&](const DrawnItem& item, uint32_t from, uint32_t count) {
        pencil.Draw(item, ShadowMaterial(), from, count);
    });
    // From there to where the shaders look it up.
    state.toShadow = view.toShadow;
}

// None when they change nothing.
const ImageEffects* EffectsOf(const Camera& camera)
{
    const ImageEffects* const effects = camera.Owner().Get<ImageEffects>();
    return effects && effects->IsEnabled() && !effects->IsAtRest() ? effects : nullptr;
}

std::shared_ptr<RenderTarget> Copy(const RenderTarget& target)
{
    std::shared_ptr<RenderTarget> copy = RenderTarget::Temporary(target.Size(), false);
    glBindFramebuffer(GL_READ_FRAMEBUFFER, target.Id());
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, copy->Id());
    glDisable(GL_SCISSOR_TEST);
    const glm::ivec2 size = target.Size();
    glBlitFramebuffer(0, 0, size.x, size.y, 0, 0, size.x, size.y, GL_COLOR_BUFFER_BIT, GL_NEAREST);
    return copy;
}

// ---- One camera

void BeginPicture(State& state)
{
    if (std::exchange(state.seenFrame, Clock::FrameCount() + 1) == Clock::FrameCount() + 1)
        return;
    state.seen.clear();
    state.drawnCount = 0;
    state.drawn.swap(state.frozen);
    state.frozen.clear();
}

void DrawItems(State& state, Camera& camera, RenderTarget& target)
{
    const Scenery& scenery = Scenery::The();
    SceneValues& values = state.values;
    values.toScreen = state.view.toScreen;
    values.toShadow = state.toShadow;
    values.eye = glm::vec4(state.view.eye, float(std::fmod(Clock::GameTime(), 3600)));
    values.fog = glm::vec4(scenery.fog.colour, scenery.fog.on);
    values.fogRange = {scenery.fog.from, 1 / std::max(0.01f, scenery.fog.to - scenery.fog.from), 0, 0};
    values.sky = glm::vec4(scenery.sky, 1);
    values.ground = glm::vec4(scenery.ground, 1);
    values.shade = glm::vec4(scenery.shadows.colour, 1);
    values.pixels = glm::vec4(target.Size(), 0, 0);
    SendValues(state.held, values);
    Pencil pencil;
    bool overlays = false, marks = false;
    DrawAlike(state.items, state.view.firstCopy, [&](const DrawnItem& item, uint32_t from, uint32_t count) {
        if (const bool lies = item.how.queue >= 2450 && !item.IsSeenThrough(); lies != overlays) {
            overlays = lies;
            (lies ? glEnable : glDisable)(GL_POLYGON_OFFSET_FILL); // over what has the same depth
            glPolygonOffset(-1, -1);
        }
        marks |= item.how.stencil != 0;
        pencil.Draw(item, item.isHidden ? HiddenLook(*item.material) : *item.material, from, count);
    });
    glDisable(GL_POLYGON_OFFSET_FILL);
    if (marks) { // the interface has its own use for them
        glStencilMask(0xff);
        glClear(GL_STENCIL_BUFFER_BIT);
    }
    DrawSprites(pencil, camera, state.view.frustum);
}

// Shadows, and the world itself when its picture is changed on the way into the camera's target.
void DrawBefore(Camera& camera)
{
    State& state = The();
    BeginPicture(state);
    const glm::mat4 toScreen = camera.Projection() * camera.ToView();
    state.view = {toScreen, Frustum(toScreen), camera.Owner().Place().WorldPosition()};
    state.seen.push_back(state.view.frustum);
    std::optional<ShadowView> shadows;
    if (SeesShadows(camera))
        shadows = ViewOfShadows(state.view);
    Collect(state, camera, shadows);
    state.drawnCount += state.items.size();
    state.view.isEmpty = state.items.empty() && ParticleSystem::All().empty() && LineRenderer::All().empty() &&
                         TrailRenderer::All().empty();
    if (state.view.isEmpty)
        return;
    Prepare(state.held);
    const uint32_t first = state.copies.Send();
    state.view.firstCopy = first + uint32_t(state.shadows.size());
    if (shadows)
        DrawShadows(state, *shadows, first);
    else if (!state.held.shadowSide)
        PrepareShadow(state.held, 16); // the shaders look into it all the same

    if (!EffectsOf(camera) || camera.clear != Camera::Clear::Colour)
        return;
    state.view.picture = RenderTarget::Temporary(camera.PixelSize());
    state.view.picture->Clear(camera.background);
    DrawItems(state, camera, *state.view.picture);
    constexpr GLenum kUnread[] = {GL_DEPTH_ATTACHMENT, GL_STENCIL_ATTACHMENT};
    glInvalidateFramebuffer(GL_FRAMEBUFFER, 2, kUnread);
}

void DrawWorld(Camera& camera, RenderTarget& target)
{
    State& state = The();
    if (state.view.isEmpty)
        return;
    const ImageEffects* const effects = EffectsOf(camera);
    std::shared_ptr<RenderTarget> picture = std::exchange(state.view.picture, nullptr);
    if (!picture) {
        DrawItems(state, camera, target);
        if (effects) // over what other cameras drew
            picture = Copy(target);
    }
    if (picture)
        effects->Apply(*picture, target);
}

} // namespace

std::shared_ptr<void> WorldPainter::Part()
{
    struct Both {
        FrameParts::Part before = DrawBeforeCameras(DrawBefore);
        FrameParts::Part drawing = FrameParts::ForCameras(0, DrawWorld);
        World::Hook changes = World::The().OnFrameStep(FrameStep::Rebuild, LookForChanges);
    };
    static std::weak_ptr<Both> shared;
    std::shared_ptr<Both> part = shared.lock();
    if (!part)
        shared = part = std::make_shared<Both>();
    return part;
}

void WorldPainter::Add(const std::shared_ptr<const FrozenModel>& model, const std::shared_ptr<Material>& material,
                       int layer)
{
    The().frozen.push_back({model, material, layer});
}

bool WorldPainter::WasSeen(const Sphere& sphere)
{
    const std::vector<Frustum>& seen = The().seen;
    return seen.empty() || std::ranges::any_of(seen, [&](const Frustum& one) { return one.Sees(sphere); });
}

size_t WorldPainter::DrawnCount()
{
    return The().drawnCount;
}

} // namespace engine
