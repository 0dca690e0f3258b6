#include "game/gui/top_layer.h"

#include "game/base/now.h"
#include "game/gui/app_delegate.h"
#include "game/gui/color_utility.h"
#include "game/gui/gui_calls.h"
#include "game/gui/mouse_manager.h"
#include "game/gui/ui_manager.h"
#include "game/gui/wnd_base.h"
#include "game/index/resource_index.h"
#include "game/resources/resource_manager.h"
#include "game/session/game_status.h"

#include "engine/core/device.h"
#include "engine/gfx/surface.h"

#include <fmt/ranges.h>

#include <algorithm>

namespace {

constexpr uint32_t kCursorSpeed = 100; // milliseconds for each picture

std::vector<int64_t> TenFrom(int64_t first)
{
    std::vector<int64_t> ids(10);
    for (size_t i = 0; i < ids.size(); ++i)
        ids[i] = first + int64_t(i);
    return ids;
}

} // namespace

// ---- TopBase

TopBase::~TopBase()
{
    for (TopBase* child : m_ChildList)
        child->m_Parent = nullptr;
    if (m_Parent)
        m_Parent->Remove(*this);
    if (m_transform)
        m_transform->Owner().DestroyNow();
}

void TopBase::Add(TopBase& child)
{
    if (std::ranges::find(m_ChildList, &child) != m_ChildList.end())
        return;
    m_ChildList.push_back(&child);
    child.m_Parent = this;
}

void TopBase::Remove(TopBase& child)
{
    std::erase(m_ChildList, &child);
    child.m_Parent = nullptr;
}

void TopBase::CreateObj()
{
    engine::ui::Box* parent = m_ParentItem ? m_ParentItem->transform : m_Parent ? m_Parent->transform() : nullptr;
    m_transform = &engine::ui::Create(m_ID, parent);
    OnCreate(*m_transform);
}

void TopBase::Render()
{
    if (!m_transform && m_Visible)
        CreateObj();
    if (m_transform)
        m_transform->Owner().SetActive(m_Visible);
    if (!m_Visible)
        return;
    for (size_t i = 0; i < m_ChildList.size(); ++i)
        m_ChildList[i]->Render();
    DrawM();
}

void TopBase::DrawM()
{
    m_transform->SetPosition({m_Position.x, -m_Position.y});
    m_transform->SetPivot(m_Pivot);
    m_transform->SetSize({m_UISize.cx, m_UISize.cy});
}

// ---- TopImage

void TopImage::SetImageID(int64_t id)
{
    if (id != m_ImageID) {
        m_ImageID = id;
        m_Texture.SetImage(id);
    }
    m_ChangeAroundImage = false;
    if (std::exchange(m_around, {})[0] != 0 && m_image)
        m_image.Image().SetPlain();
    const auto sprite = id ? m_Texture.GetTexture(id) : nullptr;
    if (sprite) {
        const RDSize size = SizeOf(*sprite);
        SetSize(size.cx, size.cy);
    } else if (const GUIAtlas* picture = GUIAtlasDataPool::Instance().Get(id)) {
        SetSize(picture->Width, picture->Height);
    }
}

void TopImage::SetAroundImage(const std::array<int64_t, 9>& ids)
{
    m_ImageID = 0;
    m_around = ids;
    m_ChangeAroundImage = true;
    for (int64_t id : ids)
        m_Texture.AddImage(id);
}

void TopImage::DrawM()
{
    m_image.Image().SetColour(m_ImageColor.GetColor());
    m_image.Box().SetScale(m_scale);
    if (m_ChangeAroundImage) {
        std::array<RJImage::SpritePtr, 9> parts;
        std::ranges::transform(m_around, parts.begin(), [this](int64_t id) { return m_Texture.GetTexture(id); });
        if (std::ranges::all_of(parts, [](const auto& part) { return part != nullptr; })) {
            m_ChangeAroundImage = false;
            m_image.ShowSprite(parts[0]);
            m_image.Image().SetAroundImage(parts[1], parts[2], parts[3], parts[4], parts[5], parts[6], parts[7],
                                           parts[8], false);
        }
    } else if (m_around[0] == 0) {
        m_image.Show(m_Texture, m_ImageID);
    }
    TopBase::DrawM();
}

// ---- TopText

void TopText::OnCreate(engine::ui::Box& box)
{
    m_text.Create("Text", box);
    m_text.SetFont("system", 0);
}

void TopText::DrawM()
{
    m_text.SetOutline(m_UseTextGrow, 0, ColorUtility::COLOR_BLACK);
    m_text.Text().Box().SetSize({GetSize().cx, GetSize().cy});
    m_text.Text().SetWraps(m_HorizontalWrapMode == 0 && GetSize().cx > 0);
    TopBase::DrawM();
}

// ---- TopAnimate

void TopAnimate::SetAnimate(std::vector<int64_t> frameIds, uint32_t msPerFrame)
{
    m_AnimateID = std::move(frameIds);
    m_AnimiSpeed = msPerFrame;
    m_Texture.Clear();
    for (int64_t id : m_AnimateID)
        m_Texture.AddImage(id);
    m_CurFrame = m_AnimiUpdataTick = 0;
}

void TopAnimate::Play()
{
    m_CurFrame = m_AnimiUpdataTick = 0;
    m_PlayEnd = false;
    m_StartPlay = true;
    SetVisibleM(true);
}

void TopAnimate::UpdateData()
{
    if (m_AnimiSpeed == 0 || m_AnimateID.empty())
        return;
    if (m_AnimiUpdataTick == 0) {
        m_AnimiUpdataTick = Now();
        m_CurFrame = 0;
    }
    if (Now() - m_AnimiUpdataTick <= m_AnimiSpeed)
        return;
    m_AnimiUpdataTick = Now();
    if (++m_CurFrame < m_AnimateID.size())
        return;
    m_PlayEnd = m_StartPlay;
    m_CurFrame = m_StartPlay ? m_AnimateID.size() - 1 : 0;
}

void TopAnimate::DrawM()
{
    UpdateData();
    m_image.Image().SetColour(m_ImageColor.GetColor());
    m_image.Box().SetScale(m_scale);
    if (m_CurFrame < m_AnimateID.size() && m_AnimateID[m_CurFrame] > 0 &&
        m_image.Show(m_Texture, m_AnimateID[m_CurFrame])) {
        const RDSize size = SizeOf(*m_image.Image().Picture());
        SetSize(size.cx, size.cy);
    }
    TopBase::DrawM();
}

// ---- TopLayer

TopLayer::TopLayer(std::string ID, RDWndBase& window) : TopBase(std::move(ID))
{
    SetUIParent(&window);
    DLMessage.SetAnimate(TenFrom(3030860000), 100);
    DLMessage.SetPivot(0.5f, 1);
    ClickEffect.SetAnimate(TenFrom(3021900400), 50);
    ClickEffect.SetPivot(0.5f, 0.5f);
    HintImage.SetAroundImage(
        {1900190004, 1900190006, 1900190005, 1900190007, 1900190008, 1900190000, 1900190001, 1900190002, 1900190003});
    for (TopBase* part : std::initializer_list<TopBase*>{&DLMessage, &ClickEffect, &Mouse, &HintImage, &HintText}) {
        part->SetVisibleM(false);
        Add(*part);
    }
}

void TopLayer::Render()
{
    if (m_ShowClickEffect && ClickEffect.IsPlayEnd())
        m_ShowClickEffect = false;
    else if (!m_ShowClickEffect)
        ClickEffect.SetVisibleM(false);
    ShowDownload();
    StepCursor();
    StepHint();
    MouseManager::Instance().RenderMouseImg();
    TopBase::Render();
}

void TopLayer::ShowDownload()
{
    if (!ResourceManager::IsDownLoadingRes()) {
        DLMessage.SetVisibleM(false);
    } else if (GameStatus::Instance().m_IsEnterMap) {
        const glm::i64vec2 size(AppDelegate::GetVisibleSize());
        DLMessage.SetPos(int(size.x * m_DLMessageInfoX / 100), int(size.y - size.y * m_DLMessageInfoY / 100 + 20));
        DLMessage.SetVisibleM(true);
    }
}

void TopLayer::ProcessMouseInput(int msg, float x, float y, int)
{
    if (msg != LBUTTONDOWN)
        return;
    m_ShowClickEffect = !GuiCalls::IsRockActive();
    if (!m_ShowClickEffect)
        return;
    ClickEffect.SetPos(int(x), int(y));
    ClickEffect.Play();
}

void TopLayer::SetCursor(std::vector<engine::Picture> frames)
{
    m_cursor = std::move(frames);
    m_cursorFrame = 0;
    m_cursorTick = Now();
    m_isCursorStale = true;
}

void TopLayer::StepCursor()
{
    if (m_cursor.size() > 1 && Now() - m_cursorTick > kCursorSpeed) {
        m_cursorTick = Now();
        m_cursorFrame = (m_cursorFrame + 1) % m_cursor.size();
        m_isCursorStale = true;
    }
    if (!std::exchange(m_isCursorStale, false) || m_cursor.empty() || !engine::Surface::Current())
        return;
    engine::Surface::Current()->SetPointer(m_cursor[m_cursorFrame], {0, 0});
    engine::Screen::showsPointer = true; // it was the system's that had to go
}

// What a finger rests on says what it is until the finger goes.
void TopLayer::StepHint()
{
    constexpr uint32_t kRest = 500; // milliseconds
    UIManager& windows = UIManager::The();
    if (windows.MounseLBtnDown() != m_isHeld) {
        m_isHeld = m_isHintDue = !m_isHeld;
        m_pressTick = Now();
        HideHint();
    }
    if (m_isHintDue && Now() - m_pressTick >= kRest) {
        m_isHintDue = false;
        windows.RenderHintM();
    }
}

void TopLayer::DrawMouse(int x, int y, int64_t imageId, float scale)
{
    Mouse.SetImageID(imageId);
    Mouse.SetPos(x, y);
    Mouse.SetScale(scale, scale);
    Mouse.SetVisibleM(true);
}

void TopLayer::SetHintText(int x, int y, std::span<const std::string> lines, const RDColor& colour, int w, int h)
{
    HintText.SetText(fmt::format("{}", fmt::join(lines, "\n")));
    HintText.SetColor(colour);
    HintText.SetCurFont("system");
    HintText.SetPos(x, y);
    HintText.SetSize(w, h);
    HintText.SetVisibleM(true);
}

void TopLayer::SetHintImage(int x, int y, int w, int h)
{
    HintImage.SetPos(x, y);
    HintImage.SetSize(w, h);
    HintImage.SetVisibleM(true);
}

void TopLayer::HideHint()
{
    HintText.SetVisibleM(false);
    HintImage.SetVisibleM(false);
}
