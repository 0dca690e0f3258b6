/*
 * Draws the live cameras in the world's Draw step, and only in frames where something changed.
 * Enabled cameras enter one shared list; draw functions sit in three others, for before each
 * camera, in each camera and over everything. Enabling a camera or registering a function also
 * takes a share of one hook that runs DrawAll. That compares the cameras with the last frame's,
 * asks the surface whether to draw, renders the sorted cameras and then the parts over them.
 */
#include "engine/gfx/camera.h"

#include "common/json.h"
#include "engine/core/device.h"
#include "engine/core/scene_file.h"
#include "engine/core/world.h"
#include "engine/gfx/before_cameras.h"
#include "engine/gfx/surface.h"

#include <epoxy/gl.h>
#include <glm/gtc/matrix_transform.hpp>

#include <algorithm>
#include <tuple>

namespace engine {
namespace {

std::vector<Camera*> s_cameras;

struct CameraPart {
    int order;
    std::function<void(Camera&, RenderTarget&)> draw;
};
struct BeforePart {
    std::function<void(Camera&)> draw;
};
struct OverAllPart {
    std::function<void(RenderTarget&)> draw;
};
// Weak, because the Part handed to the caller owns the entry: dropping it ends the drawing.
// Expired entries are passed over while drawing and erased at the next registration.
std::vector<std::weak_ptr<CameraPart>> s_cameraParts; // by order
std::vector<std::weak_ptr<BeforePart>> s_beforeParts;
std::vector<std::weak_ptr<OverAllPart>> s_overAllParts;

// Kept by whoever takes part in drawing, so that the step goes with the world that it belongs to.
std::shared_ptr<void> FrameHook()
{
    // All holders share one registration, or DrawAll would run several times a frame. When the
    // last one lets go, the weak pointer expires and the next to ask registers anew.
    static std::weak_ptr<void> shared;
    std::shared_ptr<void> hook = shared.lock();
    if (!hook)
        shared = hook = World::The().OnFrameStep(FrameStep::Draw, FrameParts::DrawAll);
    return hook;
}
std::vector<std::shared_ptr<void>> s_cameraHooks; // one for each live camera

// All that a camera's picture depends on, but for what it sees.
struct Look {
    uint32_t camera, layers, place;
    int order;
    Camera::Clear clear;
    glm::vec4 background;
    bool isOrthographic;
    float halfHeight, fieldOfView, nearest, farthest;
    const RenderTarget* target;

    explicit Look(const Camera& of)
        : camera(of.InstanceId()), layers(of.layers), place(of.Owner().Place().Version()), order(of.order),
          clear(of.clear), background(of.background), isOrthographic(of.isOrthographic), halfHeight(of.halfHeight),
          fieldOfView(of.fieldOfView), nearest(of.nearest), farthest(of.farthest), target(of.target.get())
    {
    }
    friend bool operator==(const Look&, const Look&) = default;
};

bool HaveCamerasChanged()
{
    // Kept from frame to frame. After the swap `last` holds the present looks and `now` the former
    // ones. A camera that comes or goes alters the list, so it counts as a change too.
    static std::vector<Look> last, now;
    now.clear();
    for (const Camera* camera : s_cameras)
        now.emplace_back(*camera);
    std::swap(last, now);
    return last != now;
}

// glClear obeys the write masks and the scissor, and earlier drawing may have narrowed them:
// DrawList::Draw leaves the stencil mask as its last masked call set it.
void ClearDepth()
{
    glDepthMask(GL_TRUE);
    glStencilMask(0xff);
    glDisable(GL_SCISSOR_TEST);
    glClear(GL_DEPTH_BUFFER_BIT | GL_STENCIL_BUFFER_BIT);
}

// Nobody reads it again: then it needn't be written back.
void ForgetDepth(const RenderTarget& target)
{
    constexpr GLenum kKinds[] = {GL_DEPTH_ATTACHMENT, GL_STENCIL_ATTACHMENT};
    glBindFramebuffer(GL_FRAMEBUFFER, target.Id());
    glInvalidateFramebuffer(GL_FRAMEBUFFER, 2, kKinds);
}

template <class PartType>
FrameParts::Part WithHook(std::shared_ptr<PartType> part)
{
    struct Both {
        std::shared_ptr<PartType> part;
        std::shared_ptr<void> hook;
    };
    return std::make_shared<Both>(Both{std::move(part), FrameHook()});
}

} // namespace

ENGINE_COMPONENT(Camera)

glm::ivec2 Camera::PixelSize() const
{
    return target ? target->Size() : Screen::Size();
}

glm::mat4 Camera::ToView() const
{
    // The driver's view looks along -z.
    const glm::mat4 place =
        glm::translate(glm::mat4(1), Owner().Place().WorldPosition()) * glm::mat4_cast(Owner().Place().WorldRotation());
    // The object's own scale is left out of `place`, so it doesn't change the picture. A point 20
    // in front of the camera has z = 20 after the inverse and -20 after the flip.
    return glm::scale(glm::mat4(1), glm::vec3(1, 1, -1)) * glm::inverse(place);
}

glm::mat4 Camera::Projection() const
{
    // At least one pixel each way, so that an empty target doesn't divide by zero. With 400 x 200
    // pixels the aspect is 2, and a halfHeight of 5 shows 10 to either side.
    const glm::vec2 size = glm::max(glm::vec2(PixelSize()), glm::vec2(1));
    const float aspect = size.x / size.y;
    if (isOrthographic)
        return glm::ortho(-halfHeight * aspect, halfHeight * aspect, -halfHeight, halfHeight, nearest, farthest);
    return glm::perspective(glm::radians(fieldOfView), aspect, nearest, farthest);
}

glm::vec3 Camera::ToScreen(const glm::vec3& worldPoint) const
{
    const glm::vec4 seen = ToView() * glm::vec4(worldPoint, 1);
    const glm::vec4 clip = Projection() * seen;
    // In perspective w is the distance in front, which is 0 in the camera's own plane. Such points
    // land in the middle of the picture.
    const glm::vec2 flat = clip.w != 0 ? glm::vec2(clip) / clip.w : glm::vec2(0);
    return glm::vec3((flat * 0.5f + 0.5f) * glm::vec2(PixelSize()), -seen.z);
}

void Camera::Ray(glm::vec2 pixel, glm::vec3& from, glm::vec3& way) const
{
    const glm::vec2 flat = pixel / glm::max(glm::vec2(PixelSize()), glm::vec2(1)) * 2.f - 1.f;
    // Undoes ToScreen at two depths, -1 for the nearest plane and 1 for the farthest. Pixel (100,
    // 50) of 400 x 200 has become (-0.5, -0.5). Each result needs its own division by w.
    const glm::mat4 back = glm::inverse(Projection() * ToView());
    const glm::vec4 near4 = back * glm::vec4(flat, -1, 1);
    const glm::vec4 far4 = back * glm::vec4(flat, 1, 1);
    from = glm::vec3(near4) / near4.w;
    way = glm::normalize(glm::vec3(far4) / far4.w - from);
}

void Camera::Render()
{
    if (Device::drawsNothing || !Surface::Current())
        return;
    // Holds the target until the end, even if a part gives the camera another one.
    const std::shared_ptr<RenderTarget> kept = target;
    for (size_t i = 0; i < s_beforeParts.size(); ++i)
        if (const std::shared_ptr<BeforePart> part = s_beforeParts[i].lock())
            part->draw(*this);
    // Chosen and bound only now, since the parts above may have bound targets of their own.
    Surface& surface = *Surface::Current();
    RenderTarget& to = kept ? *kept : clear == Clear::Colour ? surface.BufferIn(background) : surface.Buffer();
    if (kept)
        Surface::Changed(); // it may be shown somewhere
    if (kept && clear == Clear::Colour)
        to.Clear(background);
    else
        to.Bind();
    if (clear == Clear::Depth)
        ClearDepth();
    for (size_t i = 0; i < s_cameraParts.size(); ++i)
        if (const std::shared_ptr<CameraPart> part = s_cameraParts[i].lock())
            part->draw(*this, to);
}

// Goes by the order in which cameras were enabled, not by `order`; null when none fits.
Camera* Camera::Main()
{
    for (Camera* camera : s_cameras)
        if (!camera->target && camera->Owner().tag == "MainCamera")
            return camera;
    return nullptr;
}

void Camera::OnEnable()
{
    s_cameras.push_back(this);
    s_cameraHooks.push_back(FrameHook());
}

void Camera::OnDisable()
{
    std::erase(s_cameras, this);
    // All the hooks are the same one, so it doesn't matter whose share goes.
    s_cameraHooks.pop_back();
}

bool Camera::SetField(std::string_view name, const nlohmann::json& value)
{
    if (name == "layers") {
        layers = value.get<uint32_t>();
    } else if (name == "order") {
        order = value.get<int>();
    } else if (name == "clear") {
        const std::string what = value.get<std::string>();
        // Any other word means Colour.
        clear = what == "depth" ? Clear::Depth : what == "nothing" ? Clear::Nothing : Clear::Colour;
    } else if (name == "background") {
        for (int i = 0; i < 4; ++i)
            background[i] = value.at(size_t(i)).get<float>();
    } else if (name == "isOrthographic") {
        isOrthographic = value.get<bool>();
    } else if (name == "halfHeight") {
        halfHeight = value.get<float>();
    } else if (name == "fieldOfView") {
        fieldOfView = value.get<float>();
    } else if (name == "nearest") {
        nearest = value.get<float>();
    } else if (name == "farthest") {
        farthest = value.get<float>();
    } else {
        return false;
    }
    return true;
}

FrameParts::Part FrameParts::ForCameras(int order, std::function<void(Camera&, RenderTarget&)> draw)
{
    std::erase_if(s_cameraParts, [](const auto& one) { return one.expired(); });
    auto part = std::make_shared<CameraPart>(CameraPart{order, std::move(draw)});
    // The first part with a higher order, so equal orders draw in the order of registration: with
    // 0 and 100 present, a new 0 goes between them.
    const auto place = std::find_if(s_cameraParts.begin(), s_cameraParts.end(), [&](const auto& one) {
        const std::shared_ptr<CameraPart> other = one.lock();
        return other && other->order > order;
    });
    s_cameraParts.insert(place, part);
    return WithHook(std::move(part));
}

FrameParts::Part DrawBeforeCameras(std::function<void(Camera&)> draw)
{
    std::erase_if(s_beforeParts, [](const auto& one) { return one.expired(); });
    auto part = std::make_shared<BeforePart>(BeforePart{std::move(draw)});
    s_beforeParts.push_back(part);
    return WithHook(std::move(part));
}

FrameParts::Part FrameParts::OverAll(std::function<void(RenderTarget&)> draw)
{
    std::erase_if(s_overAllParts, [](const auto& one) { return one.expired(); });
    auto part = std::make_shared<OverAllPart>(OverAllPart{std::move(draw)});
    s_overAllParts.push_back(part);
    return WithHook(std::move(part));
}

void FrameParts::DrawAll()
{
    if (Device::drawsNothing || !Surface::Current())
        return;
    // Comes before WantsDrawing, so that a changed camera can still get this frame drawn.
    if (HaveCamerasChanged())
        Surface::Changed();
    if (!Surface::Current()->WantsDrawing())
        return;
    static std::vector<Ref<Camera>> cameras; // a copy: drawing may end cameras
    cameras.assign(s_cameras.begin(), s_cameras.end());
    // False sorts before true, so a camera of order 5 with a target goes before one of order -1
    // without. InstanceId settles ties, which keeps the sequence the same in each frame.
    std::sort(cameras.begin(), cameras.end(), [](const Ref<Camera>& a, const Ref<Camera>& b) {
        // Those with a target first: what they draw may be shown in the frame.
        return std::tuple(!a->target, a->order, a->InstanceId()) < std::tuple(!b->target, b->order, b->InstanceId());
    });
    for (const Ref<Camera>& camera : cameras)
        if (camera && camera->IsLive())
            camera->Render();
    cameras.clear();

    RenderTarget& frame = Surface::Current()->Buffer();
    frame.Bind();
    for (size_t i = 0; i < s_overAllParts.size(); ++i)
        if (const std::shared_ptr<OverAllPart> part = s_overAllParts[i].lock())
            part->draw(frame);
    // Only after the last part, as the contents of depth and stencil are undefined from here on.
    ForgetDepth(frame);
    Surface::Current()->HasDrawnAll();
}

} // namespace engine
