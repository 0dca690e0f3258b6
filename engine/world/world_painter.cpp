#include "engine/world/world_painter.h"

#include "engine/core/clock.h"
#include "engine/core/device.h"
#include "engine/core/world.h"
#include "engine/gfx/before_cameras.h"
#include "engine/gfx/mesh.h"
#include "engine/gfx/program.h"
#include "engine/gfx/texture.h"
#include "engine/world/copies.h"
#include "engine/world/image_effects.h"
#include "engine/world/mesh_levels.h"
#include "engine/world/particles.h"
#include "engine/world/scenery.h"

#include <epoxy/gl.h>
#include <glm/gtc/matrix_transform.hpp>
#include <glm/gtc/type_ptr.hpp>

#include <algorithm>
#include <array>

namespace engine {
namespace {

constexpr int kFirstSeenThrough = 2500;
constexpr glm::vec3 kShadowBox{100, 50, 100};
constexpr float kShadowGrain = 0.05f; // metres: smaller things don't show in a shadow
constexpr uint32_t kAllParts = ~0u;   // of a mesh
constexpr float kRoomToMove = 1.6f;   // that ModelRenderer::Around leaves to what bends

// What all shaders of the world know, as their block "Scene" lays it out.
struct SceneValues {
    glm::mat4 toScreen{1}, toShadow{1};
    glm::vec4 eye{0}, fog{0}, fogRange{0}, sky{0}, ground{0}, shade{0}, pixels{0};
};

struct Frustum {
    std::array<glm::vec4, 6> sides;

    explicit Frustum(const glm::mat4& toScreen)
    {
        const glm::mat4 rows = glm::transpose(toScreen);
        for (int i = 0; i < 3; ++i) {
            sides[size_t(i) * 2] = rows[3] + rows[i];
            sides[size_t(i) * 2 + 1] = rows[3] - rows[i];
        }
        for (glm::vec4& side : sides)
            side /= glm::length(glm::vec3(side));
    }
    // The sphere on its whole way along `path`.
    bool Sees(const Sphere& sphere, const glm::vec3& path) const
    {
        for (const glm::vec4& side : sides)
            if (const float at = glm::dot(glm::vec3(side), sphere.middle) + side.w;
                std::max(at, at + glm::dot(glm::vec3(side), path)) < -sphere.radius)
                return false;
        return true;
    }
    bool Sees(const Sphere& sphere) const
    {
        for (const glm::vec4& side : sides)
            if (glm::dot(glm::vec3(side), sphere.middle) + side.w < -sphere.radius)
                return false;
        return true;
    }
};

// A part of a model, or all of it for a slot beyond the last part.
struct Item {
    ModelRenderer::Slot how;
    uint32_t slot;
    float distance;
    const Material* material;
    ModelMesh* mesh;
    ModelRenderer* renderer; // none for a frozen one
    uint32_t place;          // among the copies
    int layer;
    bool isSkinned;
    bool isHidden = false; // only where others hide it

    bool IsSeenThrough() const { return how.queue >= kFirstSeenThrough; }
    // Through what is seen through one sees what is behind it, not its own inside.
    bool IsDrawnTwice() const { return IsSeenThrough() && how.writesDepth; }
    // One call of the driver draws both.
    bool GoesWith(const Item& other) const
    {
        return material == other.material && mesh == other.mesh && slot == other.slot && layer == other.layer &&
               isHidden == other.isHidden && isSkinned == other.isSkinned && renderer && other.renderer &&
               renderer->receivesShadows == other.renderer->receivesShadows &&
               renderer->lightMap == other.renderer->lightMap && !IsDrawnTwice();
    }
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
    unsigned spriteArray = 0, spriteBuffer = 0, empty = 0;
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
    std::vector<Item> items, shadows;
    Copies copies;
    std::vector<Frozen> frozen, drawn; // of this frame, and of the last picture
    std::vector<Frustum> seen;         // by the cameras of the last picture
    uint64_t seenFrame = 0;
    size_t drawnCount = 0; // in the last picture
    glm::mat4 toShadow{1};
    std::vector<ModelVertex> sprites;
    std::vector<const ParticleSystem*> systems;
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
    glGenVertexArrays(1, &held.empty);
    glGenVertexArrays(1, &held.spriteArray);
    glGenBuffers(1, &held.spriteBuffer);
    glBindVertexArray(held.spriteArray);
    glBindBuffer(GL_ARRAY_BUFFER, held.spriteBuffer);
    const auto add = [](GLuint place, GLint count, GLenum type, bool isPart, size_t offset) {
        glEnableVertexAttribArray(place);
        glVertexAttribPointer(place, count, type, isPart, sizeof(ModelVertex), reinterpret_cast<const void*>(offset));
    };
    add(0, 3, GL_FLOAT, false, offsetof(ModelVertex, position));
    add(2, 2, GL_FLOAT, false, offsetof(ModelVertex, uv));
    add(4, 4, GL_UNSIGNED_BYTE, true, offsetof(ModelVertex, colour));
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

const Light* LightOf(int layer)
{
    const Light* strongest = nullptr;
    for (const Light* light : Light::All())
        if (light->layers >> (layer & 31) & 1 && (!strongest || light->intensity > strongest->intensity))
            strongest = light;
    return strongest;
}

struct LayerLight {
    glm::vec4 way{0, -1, 0, 0}, colour{0};
};

// The pencil: keeps what is set already.
struct Pencil {
    State& state;
    std::array<LayerLight, 32> lights;
    Program* program = nullptr;
    const Material* material = nullptr;
    uint32_t version = 0;
    int placeOfObject = -1;
    int stencil = -1, cull = -1, depthTest = -1, writesDepth = -1;

    explicit Pencil(State& state) : state(state)
    {
        for (int layer = 0; layer < 32; ++layer)
            if (const Light* light = LightOf(layer))
                lights[size_t(layer)] = {glm::vec4(light->Owner().Place().Forward(), 0),
                                         glm::vec4(light->colour * light->intensity, 0)};
        glEnable(GL_DEPTH_TEST);
        glFrontFace(GL_CW);
        glColorMask(true, true, true, true);
        glActiveTexture(GL_TEXTURE0);
    }
    ~Pencil()
    {
        glDisable(GL_CULL_FACE);
        glFrontFace(GL_CCW);
        glDisable(GL_DEPTH_TEST);
        glDisable(GL_STENCIL_TEST);
        glDisable(GL_POLYGON_OFFSET_FILL);
        glDepthFunc(GL_LESS);
        glDepthMask(true);
        glBindVertexArray(0);
    }

    void Take(const Material& next)
    {
        if (&next == material && next.Version() == version)
            return;
        material = &next;
        version = next.Version();
        Program& wanted = Program::Of(next, "Model/StandardModel");
        wanted.Use(&next);
        if (&wanted != program) {
            program = &wanted;
            placeOfObject = program->Place("u_object");
        }
        Texture* texture = Texture::White().get();
        for (const Material::Value& value : next.Values())
            if (value.texture && (value.name == "_MainTex" || value.name == "_Albedo"))
                texture = value.texture.get();
        glBindTexture(GL_TEXTURE_2D, texture->Id());
    }

    void SetState(const ModelRenderer::Slot& slot)
    {
        if (std::exchange(cull, slot.cull) != slot.cull) {
            if (slot.cull == 0)
                glDisable(GL_CULL_FACE);
            else
                glEnable(GL_CULL_FACE);
            glCullFace(slot.cull == 1 ? GL_FRONT : GL_BACK);
        }
        if (std::exchange(depthTest, slot.depthTest) != slot.depthTest)
            glDepthFunc(slot.depthTest == 8 ? GL_ALWAYS : slot.depthTest == 5 ? GL_GREATER : GL_LEQUAL);
        if (std::exchange(writesDepth, int(slot.writesDepth)) != int(slot.writesDepth))
            glDepthMask(slot.writesDepth);
        if (std::exchange(stencil, slot.stencil) != slot.stencil) {
            if (slot.stencil == 0 || slot.stencil == 3)
                glDisable(GL_STENCIL_TEST);
            else
                glEnable(GL_STENCIL_TEST);
            glStencilMask(0xff);
            glStencilFunc(slot.stencil == 1 ? GL_ALWAYS : GL_EQUAL, slot.stencil == 1 ? 1 : 0, 0xff);
            glStencilOp(GL_KEEP, GL_KEEP, slot.stencil == 1 ? GL_REPLACE : slot.stencil == 4 ? GL_INCR : GL_KEEP);
        }
    }

    // So many copies, from that one in the list on.
    void Draw(const Item& item, const Material& look, uint32_t first, uint32_t count)
    {
        Take(look);
        SetState(item.how);
        const LayerLight& light = lights[size_t(item.layer & 31)];
        glm::vec4 object[3] = {light.way, light.colour, {first, item.how.copies, 0, 0}};
        object[1].w = item.isSkinned;
        if (item.renderer) {
            object[0].w = item.renderer->receivesShadows && Scenery::The().shadows.on;
            const std::vector<LightMap>& maps = Scenery::The().lightMaps;
            if (const auto map = size_t(item.renderer->lightMap); map < maps.size() && maps[map].colour) {
                object[2].z = 1;
                glActiveTexture(GL_TEXTURE0 + Program::kLightMapUnit);
                glBindTexture(GL_TEXTURE_2D, maps[map].colour->Id());
                glActiveTexture(GL_TEXTURE0);
            }
        }
        glUniform4fv(placeOfObject, 3, glm::value_ptr(object[0]));
        item.mesh->Bind();
        if (item.IsDrawnTwice()) {
            glColorMask(false, false, false, false);
            DrawPart(*item.mesh, item.slot, item.how.copies * count);
            glColorMask(true, true, true, true);
        }
        DrawPart(*item.mesh, item.slot, item.how.copies * count);
    }

    // Or all of it, beyond the last part.
    static void DrawPart(const ModelMesh& mesh, uint32_t slot, uint32_t copies)
    {
        const ModelMesh::Part whole{0, uint32_t(mesh.Indices().size())};
        const ModelMesh::Part& part = slot < mesh.Parts().size() ? mesh.Parts()[slot] : whole;
        glDrawElementsInstanced(GL_TRIANGLES, GLsizei(part.count), GL_UNSIGNED_INT,
                                reinterpret_cast<const void*>(size_t(part.first) * sizeof(uint32_t)), GLsizei(copies));
    }
};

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

ShadowView ViewOfShadows()
{
    const Scenery::Shadows& shadows = Scenery::The().shadows;
    const Light* light = LightOf(20); // that of the roles
    glm::vec3 way = light ? light->Owner().Place().Forward() : glm::vec3(0.3f, -1, 0.3f);
    if (way.y > -0.2f)
        way = glm::vec3(0.3f, -1, 0.3f);
    way = glm::normalize(way);
    const int side = shadows.fine ? 4096 : 2048;
    const glm::vec3 up = std::abs(way.z) < 0.9f ? glm::vec3(0, 0, 1) : glm::vec3(1, 0, 0);
    // In whole steps of the picture, so that edges don't crawl as the middle moves.
    const float reach = kShadowBox.x / 2;
    const glm::mat4 turn = glm::lookAt(glm::vec3(0), way, up);
    glm::vec3 middle = glm::vec3(turn * glm::vec4(shadows.middle, 1));
    const float step = kShadowBox.x / float(side);
    middle = glm::vec3(glm::floor(middle.x / step) * step, glm::floor(middle.y / step) * step, middle.z);
    const glm::mat4 toShadow = glm::ortho(middle.x - reach, middle.x + reach, middle.y - reach, middle.y + reach,
                                          -middle.z - kShadowBox.y, -middle.z + kShadowBox.y) *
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

void AddShadow(std::vector<Item>& shadows, const Item& item)
{
    Item& shadow = shadows.emplace_back(item);
    shadow.slot = kAllParts;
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
    const float pixel = 2 / camera.Projection()[1][1] / float(camera.PixelSize().y) * kRoomToMove;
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
        Item item{.distance = distance,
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
                Item& hidden = state.items.emplace_back(item);
                hidden.isHidden = true;
                hidden.how = {.queue = int16_t(item.how.queue - 1), .depthTest = 5, .stencil = 4, .writesDepth = false};
            }
        }
    }
    for (const Frozen& one : state.drawn)
        if (camera.layers >> (one.layer & 31) & 1)
            state.items.push_back({.how = {.queue = 3000},
                                   .slot = kAllParts,
                                   .distance = glm::distance(eye, glm::vec3(one.model->place[3])),
                                   .material = one.material.get(),
                                   .mesh = one.model->mesh.get(),
                                   .place = state.copies.Add(*one.model),
                                   .layer = one.layer,
                                   .isSkinned = !one.model->bones.empty()});
    std::ranges::sort(state.shadows, [](const Item& a, const Item& b) {
        return std::tie(a.mesh, a.renderer) < std::tie(b.mesh, b.renderer);
    });
    std::ranges::sort(state.items, [](const Item& a, const Item& b) {
        if (a.how.queue != b.how.queue)
            return a.how.queue < b.how.queue;
        if (a.IsSeenThrough() && a.distance != b.distance)
            return a.distance > b.distance;
        return std::tie(a.material, a.mesh, a.slot, a.renderer) < std::tie(b.material, b.mesh, b.slot, b.renderer);
    });
    for (const std::vector<Item>* const items : {&state.shadows, &state.items})
        for (const Item& item : *items)
            state.copies.List(item.place);
}

// Neighbours that are alike in one call.
template <class Draws>
void DrawAlike(const std::vector<Item>& items, uint32_t first, Draws draw)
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
    Pencil pencil(state);
    glEnable(GL_POLYGON_OFFSET_FILL);
    glPolygonOffset(2, 4);
    DrawAlike(state.shadows, first, [&](const Item& item, uint32_t from, uint32_t count) {
        pencil.Draw(item, ShadowMaterial(), from, count);
    });
    // From there to where the shaders look it up.
    state.toShadow = view.toShadow;
}

void AddSprite(std::vector<ModelVertex>& sprites, const glm::vec3& at, const glm::vec3& right, const glm::vec3& up,
               Pixel colour)
{
    constexpr glm::vec2 kCorners[] = {{0, 0}, {0, 1}, {1, 1}, {1, 1}, {1, 0}, {0, 0}};
    for (const glm::vec2& corner : kCorners) {
        ModelVertex& vertex = sprites.emplace_back();
        vertex.position = at + right * (corner.x * 2 - 1) + up * (corner.y * 2 - 1);
        vertex.uv = corner;
        vertex.colour = colour;
    }
}

void DrawSprites(Pencil& pencil, const std::shared_ptr<Material>& material)
{
    static const std::shared_ptr<Material> soft = Material::Create("World/Soft");
    State& state = pencil.state;
    if (state.sprites.empty())
        return;
    pencil.Take(material ? *material : *soft);
    pencil.SetState({0, 3100, 0, 4, 0, false, false, 1});
    glBindVertexArray(state.held.spriteArray);
    glBindBuffer(GL_ARRAY_BUFFER, state.held.spriteBuffer);
    glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(state.sprites.size() * sizeof(ModelVertex)), state.sprites.data(),
                 GL_STREAM_DRAW);
    glDrawArrays(GL_TRIANGLES, 0, GLsizei(state.sprites.size()));
    state.sprites.clear();
}

struct Sides {
    glm::vec3 right, up; // half of the width and of the height
};

Sides SidesOf(const ParticleSystem& system, const ParticleSystem::Particle& one, const Sides& camera,
              const glm::vec3& eye)
{
    using enum ParticleSystem::Facing;
    const glm::mat4& place = system.Owner().Place().ToWorld();
    if (system.facing == Way) {
        const glm::vec3 way = one.velocity, across = glm::cross(way, eye - one.position);
        if (glm::dot(across, across) < 1e-8f)
            return camera;
        return {glm::normalize(across), glm::normalize(way) * system.stretch};
    }
    Sides sides = camera;
    if (system.facing == Ground)
        sides = {{1, 0, 0}, {0, 0, 1}};
    else if (system.facing == Object)
        sides = {glm::normalize(glm::vec3(place[0])), glm::normalize(glm::vec3(place[1]))};
    const float turn = glm::radians(system.angle + system.spin * one.age);
    if (turn == 0)
        return sides;
    const float c = std::cos(turn), s = std::sin(turn);
    return {sides.right * c + sides.up * s, sides.up * c - sides.right * s};
}

// Its edges lie at the points, where the parts before and behind meet.
template <class Point>
void AddBand(std::vector<ModelVertex>& sprites, size_t count, const glm::vec3& eye, Point pointAt)
{
    struct Edge {
        glm::vec3 left, right;
        Pixel colour;
    } last{};
    for (size_t i = 0; i < count; ++i) {
        const auto [at, width, colour] = pointAt(i);
        const glm::vec3 way = std::get<0>(pointAt(std::min(i + 1, count - 1))) - std::get<0>(pointAt(i ? i - 1 : 0));
        const glm::vec3 across = glm::cross(way, eye - at);
        const glm::vec3 side = glm::dot(across, across) > 0 ? glm::normalize(across) * width / 2.f : glm::vec3(0);
        const Edge edge{at - side, at + side, ToPixel(colour)};
        if (i > 0)
            for (const auto& [place, u, pixel] : {std::tuple{last.left, 0.f, last.colour},
                                                  {edge.left, 0.f, edge.colour},
                                                  {edge.right, 1.f, edge.colour},
                                                  {edge.right, 1.f, edge.colour},
                                                  {last.right, 1.f, last.colour},
                                                  {last.left, 0.f, last.colour}}) {
                ModelVertex& vertex = sprites.emplace_back();
                vertex.position = place;
                vertex.uv = {u, 0.5f};
                vertex.colour = pixel;
            }
        last = edge;
    }
}

// Of those that fly now, wherever the object has gone meanwhile.
Sphere Around(const ParticleSystem& system, const glm::mat4& place, float scale)
{
    glm::vec3 lowest(system.Particles()[0].position), highest = lowest;
    for (const ParticleSystem::Particle& one : system.Particles()) {
        lowest = glm::min(lowest, one.position);
        highest = glm::max(highest, one.position);
    }
    const glm::vec3 middle = (lowest + highest) / 2.f;
    const float reach = glm::distance(lowest, highest) / 2,
                size = system.size * std::max(1.f, system.endSize) * std::max(1.f, system.stretch) * scale;
    if (system.inWorld)
        return {middle, reach + size};
    return {glm::vec3(place * glm::vec4(middle, 1)), reach * scale + size};
}

void DrawParticles(Pencil& pencil, const Camera& camera, const Frustum& frustum, const glm::vec3& eye)
{
    const glm::quat turn = camera.Owner().Place().WorldRotation();
    const Sides screen{turn * glm::vec3(1, 0, 0), turn * glm::vec3(0, 1, 0)};
    static const Gradient white;
    const auto colourOf = [](const Gradient& gradient, float part) {
        const Color colour = gradient.Evaluate(part);
        return glm::vec4(colour.r, colour.g, colour.b, colour.a);
    };
    std::vector<ModelVertex>& sprites = pencil.state.sprites;
    std::vector<const ParticleSystem*>& systems = pencil.state.systems;
    systems.clear();
    for (const ParticleSystem* system : ParticleSystem::All()) {
        if (!camera.Sees(system->Owner()) || system->Particles().empty())
            continue;
        const glm::mat4& place = system->Owner().Place().ToWorld();
        if (frustum.Sees(Around(*system, place, glm::length(glm::vec3(place[1])))))
            systems.push_back(system);
    }
    // They shine, so it doesn't matter which come first.
    std::ranges::sort(systems, {},
                      [](const ParticleSystem* system) { return std::pair(system->material.get(), system); });
    std::shared_ptr<Material> before;
    for (const ParticleSystem* system : systems) {
        const glm::mat4& place = system->Owner().Place().ToWorld();
        const float scale = glm::length(glm::vec3(place[1]));
        const Gradient& colour = system->colour ? *system->colour : white;
        if (before != system->material)
            DrawSprites(pencil, std::exchange(before, system->material));
        for (const ParticleSystem::Particle& one : system->Particles()) {
            const float part = one.age / one.lifetime;
            const float size = system->size * scale * glm::mix(1.f, system->endSize, part) / 2;
            const Sides sides = SidesOf(*system, one, screen, eye);
            AddSprite(sprites, system->inWorld ? one.position : glm::vec3(place * glm::vec4(one.position, 1)),
                      sides.right * size, sides.up * size, ToPixel(colourOf(colour, part)));
        }
    }
    DrawSprites(pencil, before);
    for (const LineRenderer* line : LineRenderer::All()) {
        if (!camera.Sees(line->Owner()))
            continue;
        const glm::mat4& place = line->Owner().Place().ToWorld();
        AddBand(sprites, line->points.size(), eye, [&](size_t i) {
            return std::tuple(glm::vec3(place * glm::vec4(line->points[i], 1)), line->width, line->colour);
        });
        DrawSprites(pencil, line->material);
    }
    for (const TrailRenderer* trail : TrailRenderer::All()) {
        if (!camera.Sees(trail->Owner()))
            continue;
        AddBand(sprites, trail->Points().size(), eye, [&](size_t i) {
            const TrailRenderer::Point& point = trail->Points()[i];
            const float part = point.age / trail->time, grown = std::min(float(i) / 8, 1.f); // it begins softly
            return std::tuple(point.position, trail->width * (1 - part * 0.8f),
                              colourOf(trail->colour, part) * glm::vec4(1, 1, 1, grown));
        });
        DrawSprites(pencil, trail->material);
    }
}

// ---- After the picture

void DrawWhole(const Held& held)
{
    glBindVertexArray(held.empty);
    glDrawArrays(GL_TRIANGLES, 0, 3);
    glBindVertexArray(0);
}

std::shared_ptr<RenderTarget> Glow(const Held& held, const RenderTarget& picture)
{
    const glm::ivec2 size = glm::max(picture.Size() / 4, 1);
    std::shared_ptr<RenderTarget> from, to;
    Program& program = Program::Named("World/Bright");
    program.Use();
    const int step = program.Place("u_step");
    for (int pass = 0; pass < 2; ++pass) {
        to = RenderTarget::Temporary(size, false);
        to->Bind();
        glBindTexture(GL_TEXTURE_2D, (pass ? *from : picture).AsTexture()->Id());
        glUniform4f(step, pass ? 0 : 1.2f / float(size.x), pass ? 1.2f / float(size.y) : 0, pass ? 0 : 0.72f, 0);
        DrawWhole(held);
        if (pass == 0)
            from = to;
    }
    return to;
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

void Apply(const State& state, const ImageEffects& effects, const RenderTarget& picture, RenderTarget& target)
{
    const std::shared_ptr<RenderTarget> glow = effects.bloom > 0 ? Glow(state.held, picture) : nullptr;
    target.Bind();
    Program& program = Program::Named("World/Effects");
    program.Use();
    glActiveTexture(GL_TEXTURE1);
    glBindTexture(GL_TEXTURE_2D, (glow ? glow->AsTexture() : picture.AsTexture())->Id());
    glActiveTexture(GL_TEXTURE0);
    glBindTexture(GL_TEXTURE_2D, picture.AsTexture()->Id());
    glUniform4f(program.Place("u_look"), effects.grey, effects.brightness, effects.contrast, effects.saturation);
    glUniform4f(program.Place("u_detail"), effects.sharpen, effects.bloom, effects.dark / 100, effects.dither);
    const glm::vec2 pixel = 1.f / glm::vec2(picture.Size());
    glUniform4f(program.Place("u_pixel"), pixel.x, pixel.y, effects.smoothsEdges, 0);
    DrawWhole(state.held);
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
    Pencil pencil(state);
    bool overlays = false, marks = false;
    DrawAlike(state.items, state.view.firstCopy, [&](const Item& item, uint32_t from, uint32_t count) {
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
    DrawParticles(pencil, camera, state.view.frustum, state.view.eye);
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
        shadows = ViewOfShadows();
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
        Apply(state, *effects, *picture, target);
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
