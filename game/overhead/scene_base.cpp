#include "game/overhead/scene_base.h"

#include "game/base/timer_manager.h"
#include "game/gui/app_delegate.h"
#include "game/gui/rd_canvas.h"
#include "game/gui/ui_manager.h"
#include "game/overhead/scene_head.h"

#include "engine/core/device.h"
#include "engine/gfx/font.h"
#include "engine/gfx/surface.h"

#include <algorithm>
#include <bit>
#include <cmath>
#include <utility>

// ---- The sheet

void SceneSheet::Draw(const engine::Mesh& mesh, const engine::Rect& bounds, engine::Texture* texture,
                      engine::Material* material, const Place& place, float alpha, bool isCrisp)
{
    if (mesh.IsEmpty() || alpha <= 0 || place.Around(bounds).Common(view).IsEmpty())
        return;
    list.Add({&mesh, texture, material, place, alpha, isCrisp, {}});
}

// ---- Items

SceneBase::~SceneBase()
{
    for (SceneBase* child : m_children)
        child->m_parent = nullptr;
    if (m_parent)
        m_parent->Remove(*this);
}

void SceneBase::Changed()
{
    if (!std::exchange(Overhead::The().m_isStale, true))
        engine::Surface::Changed();
}

void SceneBase::Add(SceneBase& child)
{
    if (child.m_parent == this)
        return;
    if (child.m_parent)
        child.m_parent->Remove(child);
    m_children.push_back(&child);
    child.m_parent = this;
    Changed();
}

void SceneBase::Remove(SceneBase& child)
{
    if (child.m_parent != this)
        return;
    std::erase(m_children, &child);
    child.m_parent = nullptr;
    Changed();
}

void SceneBase::CheckIndex(SceneBase& behind, SceneBase& before)
{
    const auto from = std::ranges::find(m_children, &behind), to = std::ranges::find(m_children, &before);
    if (from == m_children.end() || to >= from)
        return;
    std::rotate(to, from, from + 1);
    Changed();
}

void SceneBase::SetPos(const glm::vec3& worldPoint)
{
    Set(m_position, Overhead::The().ToUI(worldPoint));
}

void SceneBase::Draw(SceneSheet& sheet, const SceneSheet::Place& parent, float alpha)
{
    if (!IsShown() || m_shown <= 0)
        return;
    SceneSheet::Place place = parent;
    place.origin = parent(glm::vec2(m_position.x + m_offset.x, -(m_position.y + m_offset.y)));
    if (m_angle != 0) {
        const float turn = glm::radians(m_angle);
        const glm::vec2 x(std::cos(turn), -std::sin(turn));
        place.x = parent.Direction(x);
        place.y = parent.Direction({-x.y, x.x});
    }
    place.x *= m_scale.x;
    place.y *= m_scale.y;
    alpha *= m_alpha * m_shown;
    DrawOwn(sheet, place, alpha);
    for (SceneBase* child : m_children)
        child->Draw(sheet, place, alpha);
}

// ---- The layers

Overhead& Overhead::The()
{
    static auto* const s_overhead = new Overhead; // roles may outlive the statics
    return *s_overhead;
}

namespace {

// Name and bar of a role mostly ask for the same point.
struct {
    glm::vec3 point{0};
    RDPoint shown;
    bool isKnown = false;
} s_last;

} // namespace

void Overhead::TakeView(const engine::Camera& camera)
{
    s_last.isKnown = false;
    m_toClip = camera.Projection() * camera.ToView();
    m_toUnits = glm::vec2(camera.PixelSize()) / glm::vec2(AppDelegate::scaleX, AppDelegate::scaleY);
}

RDPoint Overhead::ToUI(const glm::vec3& worldPoint) const
{
    constexpr RDPoint kOutOfSight{-100000, -100000};
    if (s_last.isKnown && s_last.point == worldPoint)
        return s_last.shown;
    const glm::vec4 clip = m_toClip * glm::vec4(worldPoint, 1);
    if (clip.w <= 0)
        return kOutOfSight;
    const glm::vec2 point = (glm::vec2(clip.x, -clip.y) / clip.w * 0.5f + 0.5f) * m_toUnits;
    if (!(std::abs(point.x) < 1e5f && std::abs(point.y) < 1e5f))
        return kOutOfSight;
    s_last = {worldPoint, {int32_t(point.x + 0.5f), int32_t(point.y + 0.5f)}, true};
    return s_last.shown;
}

void Overhead::Open()
{
    constexpr int kBelowWindows = 99;
    m_part =
        engine::FrameParts::ForCameras(kBelowWindows, [this](engine::Camera& camera, engine::RenderTarget& target) {
            const RDCanvas* const scene = UIManager::The().GetSceneM();
            if (ShowRender && scene && scene->CameraComponent() == &camera)
                Arrange(camera.PixelSize(), AppDelegate::scaleX).list.Draw(target);
        });
}

SceneSheet& Overhead::Arrange(glm::ivec2 pixels, float pixelsPerUnit)
{
    if (!std::exchange(m_isStale, false) && m_glyphs == engine::GlyphAtlas::Version() && pixels == m_pixels &&
        pixelsPerUnit == m_sheet.pixelsPerUnit)
        return m_sheet;
    m_pixels = pixels;
    m_sheet.pixelsPerUnit = pixelsPerUnit;
    m_sheet.view = {{0, 0}, glm::vec2(pixels) / pixelsPerUnit};
    MarkEqualBars();
    MakeRoomForNames();
    // Writing texts may move the characters in their texture: then those written before are written again.
    for (int round = 0; round < 3 && (round == 0 || m_glyphs != engine::GlyphAtlas::Version()); ++round) {
        m_glyphs = engine::GlyphAtlas::Version();
        m_sheet.list.Begin(m_sheet.view, pixels);
        SceneSheet::Place corner;
        corner.origin = {0, m_sheet.view.max.y};
        for (SceneBase& layer : m_layers)
            layer.Draw(m_sheet, corner, 1);
    }
    return m_sheet;
}

// Of bars that look alike and lie on each other only the topmost is drawn.
void Overhead::MarkEqualBars()
{
    const auto& heads = Layer(OverheadLayer::Head).m_children;
    const size_t places = std::bit_ceil(heads.size() * 2 + 1);
    m_bars.assign(places, 0);
    for (size_t i = heads.size(); i-- > 0;) {
        auto& bar = static_cast<SceneHead&>(*heads[i]);
        if (!bar.GetVisibleM())
            continue;
        const uint64_t look = bar.Look() | 1ull << 63; // never 0
        size_t place = (look * 0x9e3779b97f4a7c15ull >> 32) & (places - 1);
        while (m_bars[place] && m_bars[place] != look)
            place = (place + 1) & (places - 1);
        bar.SetSameVisibleM(!m_bars[place]);
        m_bars[place] = look;
    }
}

// Names that lie on each other can't be read, so in a crowd some give way: the player's own and his target's stay, then
// those of people to talk to, then whoever stands nearest.
void Overhead::MakeRoomForNames()
{
    constexpr int kAcross = 64, kHigh = 8; // cells in a row, a bit each; units of its height
    constexpr int kFirm = 24;              // units that somebody has to stand nearer to take a place
    constexpr uint32_t kPause = 10;        // frames in which nobody looked: then there is nothing to fade
    // Like what names say it is looked at in every third frame.
    static bool s_isFading = false;
    static uint32_t s_last = 0;
    const uint32_t frame = TimerManager::Instance().m_FrameCount;
    if (frame % 3 != 0 && frame - s_last < kPause) {
        m_isStale |= s_isFading;
        return;
    }
    const float step = frame - std::exchange(s_last, frame) < kPause ? 0.25f : 1;
    s_isFading = false;
    const int width = std::max(int(m_sheet.view.max.x), 1), down = int(m_sheet.view.max.y) / kHigh + 1;
    m_taken.assign(size_t(down), 0);
    const auto place = [&](SceneBase& name) {
        const RDRect words = name.m_visible ? name.Words() : RDRect();
        const RDPoint at = name.m_position + name.m_offset;
        const int left = std::max(at.x + words.left, 0), right = std::min(at.x + words.right, width - 1),
                  top = std::max(at.y + words.top, 0) / kHigh,
                  bottom = std::min((at.y + words.bottom) / kHigh, down - 1);
        if (words.GetWidth() <= 0 || left > right || top > bottom)
            return;
        const int from = left * kAcross / width, to = right * kAcross / width;
        const uint64_t cells = (~0ull >> (kAcross - 1 - (to - from))) << from;
        int covered = 0;
        for (int row = top; row <= bottom; ++row)
            covered += std::popcount(m_taken[size_t(row)] & cells);
        // Who has his place lets others come a little closer than who looks for one.
        name.m_givesWay = covered * (name.m_givesWay ? 12 : 5) > (to - from + 1) * (bottom - top + 1);
        if (!name.m_givesWay)
            for (int row = top; row <= bottom; ++row)
                m_taken[size_t(row)] |= cells;
        const float wanted = name.m_givesWay ? 0 : 1;
        if (name.m_shown == wanted)
            return;
        name.m_shown += std::clamp(wanted - name.m_shown, -step, step);
        m_isStale = s_isFading = true; // it goes on
    };
    const auto rank = [](const SceneBase* name) {
        return name->m_position.y + (name->m_givesWay ? 0 : kFirm) + (name->m_isAhead ? 1 << 20 : 0);
    };
    size_t left[2];
    for (const size_t kind : {0, 1}) {
        auto& names = Layer(kind ? OverheadLayer::Name : OverheadLayer::NpcName).m_children;
        // They hardly change places from one frame to the next.
        for (size_t i = 1; i < names.size(); ++i)
            for (size_t at = i; at > 0 && rank(names[at - 1]) > rank(names[at]); --at)
                std::swap(names[at - 1], names[at]);
        for (left[kind] = names.size(); left[kind] > 0 && names[left[kind] - 1]->m_isAhead; --left[kind])
            place(*names[left[kind] - 1]);
    }
    for (const size_t kind : {0, 1})
        while (left[kind]-- > 0)
            place(*Layer(kind ? OverheadLayer::Name : OverheadLayer::NpcName).m_children[left[kind]]);
}
