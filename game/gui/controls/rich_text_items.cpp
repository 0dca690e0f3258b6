#include "game/gui/controls/rich_text_items.h"

#include "game/base/timer_manager.h"
#include "game/gui/color_utility.h"
#include "game/gui/controls/rich_text_view.h"
#include "game/gui/controls/wnd_image.h"
#include "game/gui/controls/wnd_rich_edit.h"

#include <algorithm>

// ---- RichEditRenderItem

RichEditRenderItem::RichEditRenderItem(int id, RDWndRichEdit& parent) : m_parent(&parent), m_ID(id) {}

const std::string& RichEditRenderItem::GetStr() const
{
    static const std::string none;
    return none;
}

int RichEditRenderItem::GetPosY() const
{
    return m_y - m_parent->m_contentTop;
}

RDRect RichEditRenderItem::PressArea() const
{
    return {m_x, GetPosY(), m_x + m_width, GetPosY() + m_height};
}

void RichEditRenderItem::SetCurClickSelect(bool on)
{
    m_CurClickSelect = on && m_CanClickSelect;
    m_bSelect |= m_CurClickSelect;
}

// ---- TextItem

bool TextItem::Render()
{
    if (!m_view)
        m_view = m_parent->TakeView();
    const bool isFilled = m_FillBackColor.Color() != 0;
    TextPart& text = m_view->text;
    text.SetFont(m_parent->GetFontIDM(), m_parent->GetFontSize());
    text.SetOutline(m_parent->GetUseTextGrow() && !isFilled, m_parent->GetTextOutlineSize(),
                    m_parent->GetTextGrowColorM());
    text.SetText(m_TextString);
    text.SetColour(m_TextColor);
    text.Place(m_x, m_y);

    std::array<TextBackground::Shape, 3> shapes;
    const auto line = [&](int y) { return TextBackground::Shape{0, y, m_width, 2, m_TextColor}; };
    if (isFilled)
        shapes[0] = {0, -1 + FontCfgDataPool::GetBaseFontOffsetY(text.Font()), m_width + 5, m_height + 2,
                     m_FillBackColor};
    if (m_bSelect && m_ShowUnderline)
        shapes[1] = line(m_height + 1);
    else if (!m_bSelect && m_DataType == LINKDATA_DELLINE)
        shapes[1] = line(m_height / 2);
    if (m_bUnderLine)
        shapes[2] = line(m_height);
    if (!m_view->background && shapes != decltype(shapes)())
        m_view->background = text.Text().Owner().Add<TextBackground>();
    if (m_view->background)
        m_view->background->SetShapes(shapes);
    return false;
}

std::unique_ptr<TextItem> TextItem::CutOff(size_t from)
{
    auto rest = std::make_unique<TextItem>(m_ID, *m_parent);
    rest->m_TextString = m_TextString.substr(from);
    rest->m_TextColor = m_TextColor;
    rest->m_FillBackColor = m_FillBackColor;
    rest->m_bUnderLine = m_bUnderLine;
    rest->m_ShowUnderline = m_ShowUnderline;
    rest->m_Type = m_Type;
    rest->m_DataType = m_DataType;
    rest->m_bSelect = m_bSelect;
    m_TextString.resize(from);
    return rest;
}

void TextItem::Hide()
{
    if (m_view)
        m_parent->GiveView(std::move(m_view));
}

void AutoColorTextItem::SetColorIndex(const AutoColors& table)
{
    m_AutoColorIdx.clear();
    std::ranges::copy_if(table, std::back_inserter(m_AutoColorIdx), [](int number) { return number != -1; });
}

bool AutoColorTextItem::Render()
{
    constexpr uint32_t kInterval = 1000;
    const uint32_t now = TimerManager::Instance().g_curTime;
    if (!m_AutoColorIdx.empty() && now - m_LastChangeColorTick > kInterval) {
        m_LastChangeColorTick = now;
        m_CurColorIdx = (m_CurColorIdx + 1) % int(m_AutoColorIdx.size());
        const int number = m_AutoColorIdx[size_t(m_CurColorIdx)];
        if (number >= 0 && number < ColorUtility::COLORTABLE_COUNT)
            m_TextColor = ColorUtility::COLORTABLE[size_t(number)];
    }
    TextItem::Render();
    return !m_AutoColorIdx.empty();
}

// ---- ImageItem

bool ImageItem::Render()
{
    if (!m_image) {
        m_image.Create("Image", m_parent->ContentBox());
        m_Texture.SetImage(ImageID);
    }
    m_image.Show(m_Texture, ImageID);
    m_image.Place(float(m_x + ImageOffsetX), float(m_y + ImageOffsetY));
    if (!m_image.HasSprite())
        return true;
    m_image.UseSpriteSize();
    m_image.Box().SetScale(glm::vec2(ImageScale));
    return false;
}

// ---- ButtonItem

ButtonItem::ButtonItem(int id, RDWndRichEdit& parent) : RichEditRenderItem(id, parent)
{
    m_CanClickSelect = m_bSelect = true;
}

RDRect ButtonItem::PressArea() const
{
    const int x = m_x + m_ButtonImageOffsetX, y = GetPosY() + m_ButtonImageOffsetY;
    return {x, y, x + std::max(m_ButtonWidth, m_width), y + std::max(m_ButtonHeight, m_height)};
}

void ButtonItem::AddEXImage(int64_t imageID, int x, int y, int order)
{
    Add({imageID, {}, x, y, order});
}

void ButtonItem::AddEXText(std::string text, int x, int y, int order)
{
    Add({0, std::move(text), x, y, order});
}

void ButtonItem::Add(Extra extra)
{
    constexpr int kMost = 10;
    const auto isAlike = [isImage = extra.imageID != 0](const Extra& one) { return (one.imageID != 0) == isImage; };
    if (std::ranges::count_if(m_extras, isAlike) >= kMost)
        m_extras.erase(std::ranges::find_if(m_extras, isAlike));
    m_extras.push_back(std::move(extra));
    Hide(); // made anew with it
    m_parent->Changed();
}

bool ButtonItem::Render()
{
    if (!m_box) {
        m_box = &engine::ui::Create("Button", &m_parent->ContentBox());
        m_image.Create("Image", *m_box);
        m_text.Create("Text", *m_box);
        m_Texture.SetImage(m_ImageID);
        for (const Extra& extra : m_extras) {
            engine::ui::Box* box = nullptr;
            if (extra.imageID != 0) {
                ImagePart& image = m_extraImages.emplace_back();
                image.Create("Image", *m_box);
                box = &image.Box();
            } else {
                TextPart& text = m_extraTexts.emplace_back();
                text.Create("Text", *m_box);
                text.SetText(extra.text);
                box = &text.Text().Box();
            }
            box->SetPosition({extra.x, -extra.y});
            box->Owner().SetSiblingIndex(size_t(std::max(extra.order, 0)));
        }
    }
    m_box->SetPosition({m_x, -m_y});

    const bool isLit = m_curSelect && m_CanClickSelect && TexturePtr::CheckImageID(m_ImageID + 1);
    bool isLoading = false;
    const auto show = [&](ImagePart& image, int64_t id) {
        if (image.Show(m_Texture, id) && image.HasSprite())
            image.UseSpriteSize();
        isLoading |= id != 0 && !image.HasSprite();
    };
    show(m_image, m_ImageID == 0 ? 0 : m_ImageID + isLit);
    m_image.Place(float(m_ButtonImageOffsetX), float(m_ButtonImageOffsetY));
    m_text.TakeLook(*m_parent);
    m_text.SetColour(m_TextColor);
    m_text.SetText(m_TextString);
    m_text.Place(m_TextOffsetX, m_TextOffsetY);
    size_t image = 0;
    for (const Extra& extra : m_extras)
        if (extra.imageID != 0)
            show(m_extraImages[image++], extra.imageID);
    for (TextPart& text : m_extraTexts)
        text.TakeLook(*m_parent);
    return isLoading;
}

void ButtonItem::Hide()
{
    if (m_box)
        m_box->Owner().DestroyNow();
    m_box = nullptr;
    m_image = {};
    m_text = {};
    m_extraImages.clear();
    m_extraTexts.clear();
}

// ---- BubbleItem

void BubbleItem::PlayAnim(bool on)
{
    m_bPlayAnim = on;
    m_Counter = TimerManager::Instance().g_curTime;
    m_parent->Changed();
}

bool BubbleItem::Show(Part part, int64_t imageID, int x, float scaleX, float scaleY)
{
    ImagePart& image = m_parts[part];
    if (image.Show(m_Texture, imageID) && image.HasSprite())
        image.UseSpriteSize();
    image.Place(float(x), 0);
    image.Box().SetScale({scaleX, scaleY});
    return image.HasSprite();
}

bool BubbleItem::Render()
{
    if (!m_box) {
        m_box = &engine::ui::Create("Bubble", &m_parent->ContentBox());
        for (ImagePart& part : m_parts)
            part.Create("Image", *m_box);
        m_text.Create("Text", *m_box);
    }
    m_box->SetPosition({m_x, -m_y});

    bool isLoading = false;
    if (std::abs(m_fScaleX - 1) > 0.01f || std::abs(m_fScaleY - 1) > 0.01f) {
        constexpr int kEnd = 5, kTailWidth = 10;
        isLoading |=
            !Show(Tail, m_ImageID + (m_bRight ? 3 : 2), m_bRight ? m_ButtonWidth + kEnd : -kTailWidth, 1, m_fScaleY);
        isLoading |= !Show(Left, m_ImageID - 1, -kEnd, 1, m_fScaleY);
        isLoading |= !Show(Right, m_ImageID + 1, m_ButtonWidth, 1, m_fScaleY);
        isLoading |= !Show(Middle, m_ImageID, 0, m_fScaleX, m_fScaleY);
        if (m_PlayImageID > 0) {
            constexpr uint32_t kFrameTime = 200;
            isLoading |= !Show(Speaker, m_PlayImageID + (m_bPlayAnim ? m_AnimFrame : 0), kEnd, 1, 1);
            const uint32_t now = TimerManager::Instance().g_curTime;
            if (m_bPlayAnim && now - m_Counter > kFrameTime) {
                m_Counter = now;
                m_AnimFrame = m_AnimFrame < 0 ? m_AnimFrame + 1 : -3;
            }
        }
    } else {
        isLoading |= !Show(Tail, m_ImageID, 0, 1, 1);
    }
    m_text.TakeLook(*m_parent);
    m_text.SetColour(m_TextColor);
    m_text.SetText(m_TextString);
    m_text.Place(m_TextOffsetX, m_TextOffsetY);
    return isLoading || m_bPlayAnim;
}

void BubbleItem::Hide()
{
    if (m_box)
        m_box->Owner().DestroyNow();
    m_box = nullptr;
    std::ranges::fill(m_parts, ImagePart());
    m_text = {};
}

// ---- Other windows

WindowItem::~WindowItem()
{
    if (RDWndBase* window = m_window.Get())
        window->CloseM();
}

bool WindowItem::Render()
{
    if (RDWndBase* window = m_window.Get())
        window->SetPosM(m_x, GetPosY() - m_parent->GetTopPos());
    return false;
}

void RDWnd2DImageItem::SetImage(RDWndImage* image)
{
    m_window = image;
    m_parent->Changed();
}

void ChatLineItem::SetTextBox(RDWndRichEdit* box)
{
    m_window = box;
    m_parent->Changed();
}

RDWndRichEdit* ChatLineItem::GetTextBox() const
{
    return static_cast<RDWndRichEdit*>(m_window.Get());
}

// ---- TextBackground

void TextBackground::FillMesh(engine::Mesh& mesh)
{
    for (const Shape& shape : m_shapes)
        if (shape.width > 0)
            mesh.AddQuad({shape.x, -shape.y - shape.height}, {shape.x + shape.width, -shape.y}, {0, 0}, {1, 1},
                         engine::ToPixel(shape.colour.GetColor()));
}
