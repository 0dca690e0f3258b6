#include "game/gui/controls/wnd_stage.h"

using engine::GameObject;

void WndStage::Build(engine::ui::Box& picture, std::string_view name)
{
    static int s_next = 1000;
    m_X = std::exchange(s_next, s_next + 10);
    m_Image = picture.Owner().Add<engine::ui::TextureImage>();
    m_Image->isPointerTarget = false;
    m_Image->SetEnabled(false); // until something was drawn

    m_Root = GameObject::Create(name);
    m_Root->KeepAcrossScenes();
    m_Camera = GameObject::Create("Camera", m_Root.Get())->Add<engine::Camera>();
    m_Camera->Owner().Place().SetPosition({m_X, 0, 0});
    m_Camera->isOrthographic = true;
    m_Camera->nearest = 10;
    m_Camera->SetEnabled(false);
}

void WndStage::Clear()
{
    if (m_Root)
        m_Root->Destroy();
    m_Root = nullptr;
}

bool WndStage::Film(RDSize size, int pixels)
{
    const auto side = [pixels](int64_t length) { return int(std::clamp<int64_t>(length * pixels, 0, 4096)); };
    const glm::ivec2 wanted(side(size.cx), side(size.cy));
    if (wanted.x <= 0 || wanted.y <= 0 || (m_Camera->target && m_Camera->target->Size() == wanted))
        return false;
    m_Camera->target = engine::RenderTarget::Temporary(wanted);
    m_Camera->halfHeight = float(size.cy) / 200;
    m_Image->SetTexture(m_Camera->target->AsTexture());
    m_Image->Box().SetSize({size.cx, size.cy});
    return true;
}
