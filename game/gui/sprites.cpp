#include "game/gui/sprites.h"

#include "game/gui/wnd_base.h"
#include "game/index/resource_index.h"

#include "engine/core/clock.h"
#include "engine/ui/button.h"

#include <algorithm>

// ---- GBase

GBase::GBase(std::string_view ID, RDWndBase* parent)
{
    engine::ui::Box& box = engine::ui::Create(ID, parent ? parent->ChildTransform : nullptr);
    box.Reset({0.5f, 0.5f});
    m_box = &box;
}

GBase::~GBase()
{
    if (m_box)
        m_box->Owner().DestroyNow();
}

void GBase::SetPosition(float x, float y)
{
    if (m_box)
        m_box->SetPosition({x, y});
}

glm::vec2 GBase::GetPosition() const
{
    return m_box ? m_box->Position() : glm::vec2(0);
}

void GBase::SetSize(float width, float height)
{
    if (m_box)
        m_box->SetSize({width, height});
}

glm::vec2 GBase::GetSize() const
{
    return m_box ? m_box->Size() : glm::vec2(0);
}

void GBase::SetPivot(float x, float y)
{
    if (m_box)
        m_box->SetPivot({x, y});
}

void GBase::SetScale(float scale)
{
    if (m_box)
        m_box->SetScale(glm::vec2(scale));
}

void GBase::SetRotation(float degrees)
{
    if (m_box)
        m_box->SetAngle(degrees);
}

void GBase::SetOpacity(int opacity)
{
    if (m_box)
        m_box->SetAlpha(float(std::clamp(opacity, 0, 255)) / 255);
}

void GBase::RunAction(int ease, float seconds, float x, float y)
{
    m_glide = Glide{ease, seconds, {x, y}};
}

void GBase::StopAllActions()
{
    m_glide.reset();
}

void GBase::Render()
{
    if (!m_box)
        return;
    m_box->Owner().SetActive(m_visible);
    if (!m_glide)
        return;
    const double now = engine::Clock::Now();
    if (!m_glide->start) {
        m_glide->start = now;
        m_glide->from = m_box->Position();
    }
    const float part = float(now - *m_glide->start) / m_glide->seconds;
    if (part < 1) {
        const float way = action::tweenfunc::tweenTo(part, m_glide->ease);
        m_box->SetPosition(glm::mix(m_glide->from, m_glide->to, way));
    } else {
        m_box->SetPosition(m_glide->to);
        m_glide.reset();
    }
}

// ---- GSprite

GSprite::GSprite(std::string_view ID, RDWndBase* parent) : GBase(ID, parent)
{
    m_image.CreateOn(*Box());
}

void GSprite::SetImageID(int64_t id)
{
    if (id == m_ImageID && !m_isFrame)
        return;
    m_ImageID = id;
    m_isFrame = false;
    m_Texture.SetImage(id);
    if (const GUIAtlas* const picture = id ? GUIAtlasDataPool::Instance().Get(id) : nullptr)
        SetSize(float(picture->Width), float(picture->Height));
}

void GSprite::SetWireframe(const RDRect& rectangle, const RDColor& colour)
{
    // Only its border is seen.
    static const std::shared_ptr<engine::Sprite> s_frame = [] {
        engine::Picture white({3, 3});
        for (int i = 0; i < 9; ++i)
            white.At(i % 3, i / 3) = {255, 255, 255, 255};
        const auto frame = engine::Sprite::FromTexture(engine::Texture::Create("Images/background", std::move(white)));
        frame->border = {1, 1, 1, 1};
        return frame;
    }();
    m_isFrame = true;
    SetPosition(float(rectangle.left), float(rectangle.top));
    SetSize(float(rectangle.GetWidth()), float(rectangle.GetHeight()));
    SetColor(colour);
    if (m_image) {
        m_image.ShowSprite(s_frame);
        m_image.Image().SetKind(engine::ui::ImageKind::Sliced);
        m_image.Image().SetFillsCentre(false);
    }
}

void GSprite::SetColor(const RDColor& colour)
{
    if (m_image)
        m_image.Image().SetColour(colour.GetColor());
}

void GSprite::Render()
{
    GBase::Render();
    if (!m_isFrame && m_image && m_image.Show(m_Texture, m_ImageID))
        m_image.Image().SetKind(engine::ui::ImageKind::Simple);
}

// ---- GButton

GButton::GButton(std::string_view ID, RDWndBase* parent) : GSprite(ID, parent)
{
    m_image.Image().isPointerTarget = true;
    Box()->Owner().Add<engine::ui::Button>()->onClick = [this] {
        if (const auto click = m_Click)
            click(*this);
    };
}
