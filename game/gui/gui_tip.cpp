#include "game/gui/gui_tip.h"

#include "game/gui/image_part.h"
#include "game/gui/rd_canvas.h"
#include "game/gui/text_part.h"
#include "game/gui/window_script.h"
#include "game/lua/lua_manager.h"

#include <algorithm>

namespace {

constexpr const char* kButtons[GUITip::ActionCount] = {"Use", "Drop", "UnEquip", "WarehouseBack", "AdvWarehouseBack"};

} // namespace

// The engine's object of one thing that is drawn.
struct GUITip::Part {
    TipEntry::Kind kind;
    engine::Ref<engine::ui::Image> line;
    ImagePart picture;
    TextPart text;
    TexturePtr texture;

    engine::ui::Box* Box() const
    {
        return line ? &line->Box() : picture ? &picture.Box() : text ? &text.Text().Box() : nullptr;
    }
    ~Part()
    {
        if (engine::ui::Box* const box = Box())
            box->Owner().DestroyNow();
    }
};

GUITip::GUITip(std::string ID, std::string_view layoutName) : RDWndBase(std::move(ID), RDGetWndDeskTop())
{
    Init(layoutName);
}

GUITip::GUITip(std::string ID, RDWndBase* parent, int x, int y, const ItemGUIData& item, std::string_view layoutName,
               const RDWndBase* itemCell)
    : RDWndBase(std::move(ID), parent)
{
    AddParam("GUID", item.ItemGUID);
    AddParam("ITEMID", item.ItemID);
    AddParam("GUIDATA", item.Handle);
    AddParam("ENTITY", int(item.ItemGUID == UINT64_MAX));
    if (itemCell) {
        AddParam("ITEMHANDLE", itemCell->GetGUIID());
        m_Owner = itemCell;
        SetWndParam(itemCell->GetWndParam());
    }
    SetPosM(x, y);
    Init(layoutName);
}

GUITip::~GUITip() = default;

void GUITip::Init(std::string_view layoutName)
{
    SetTipParam();
    OpenWindowScript(*this, layoutName.empty() ? "GUITipBase" : layoutName);
    RDWndBase* const clip = FindChildM("ClipWnd");
    m_clipWnd = clip;
    if (clip)
        SetContentSize(*clip, [tip = WndRef(this)] {
            const auto* const self = static_cast<const GUITip*>(tip.Get());
            return self ? RDSize{self->GetTipWidth(), self->GetTipHeight()} : RDSize();
        });
    // Only the first of several tips side by side is about the item that was tapped.
    const bool isFirst = GetIDM().ends_with('0');
    for (int action = Use; action < ActionCount; ++action)
        if (RDWndBase* const button = FindChildM(kButtons[action])) {
            button->SetVisibleM(button->GetVisibleM() && isFirst);
            button->SetOnPress([this, action](EventDataD&) { Actions[size_t(action)](*this); });
        }
    m_ScaleAndColor = LuaManager::Instance().GetLuaGlobal("TipsUseScaleAndColor", false);
    SetCurTip();
}

// ---- What the scripts know

void GUITip::DelParam(std::string_view name)
{
    if (const auto found = m_Param.find(name); found != m_Param.end())
        m_Param.erase(found);
}

const std::string* GUITip::GetParam(std::string_view name) const
{
    const auto found = m_Param.find(name);
    return found == m_Param.end() ? nullptr : &found->second;
}

void GUITip::SetTipParam()
{
    LuaTable table = LuaTable::New();
    for (const auto& [name, value] : m_Param)
        table.Set(name, value);
    LuaManager::Instance().SetVar("TipParam", table);
}

void GUITip::SetCurTip()
{
    LuaManager::Instance().SetLuaGlobal("CurTipPointer", GetGUIID());
}

// ---- What it says

void GUITip::SetStaticInfo(std::string text)
{
    m_StaticInfo = std::move(text);
    m_LayoutFunction.clear();
}

void GUITip::SetLayoutFunction(std::string function)
{
    m_LayoutFunction = std::move(function);
    m_StaticInfo.clear();
}

void GUITip::LayoutText()
{
    m_layout.draws.clear();
    m_isStale = true;
    SetCurTip();
    if (m_LayoutFunction.empty() && m_StaticInfo.empty())
        return;
    SetTipParam();
    const WndRef self = this; // the function may close it
    const std::string description =
        m_LayoutFunction.empty() ? m_StaticInfo : LuaManager::CallFunctionAndReturn<std::string>(m_LayoutFunction);
    if (description.empty() || !self)
        return;
    m_layout.fontSize = GetFontSize();
    m_layout.LayOut(ParseTipString(description));
    m_offset = {};
}

void GUITip::AddLine(int x, int y, int length, uint32_t color)
{
    if (length >= 1)
        m_layout.draws.push_back({TipEntry::Line, x, y, color, length});
    m_isStale = true;
}

void GUITip::AddText(std::string text, int x, int y, uint32_t color, std::string font)
{
    if (!text.empty())
        m_layout.draws.push_back({.kind = TipEntry::Text, .x = x, .y = y, .color = color, .info = text, .font = font});
    m_isStale = true;
}

void GUITip::AddImage(int64_t imageId, int x, int y, uint32_t color, int width, int height)
{
    if (imageId != 0)
        m_layout.draws.push_back({TipEntry::Picture, x, y, color, width, height, imageId});
    m_isStale = true;
}

RDSize GUITip::GetTipSize() const
{
    if (m_layout.width == 0 || m_layout.height == 0)
        return {};
    const RDWndBase* const back = FindChildM("BackImage");
    const RDSize behind = back ? back->GetSizeM() : RDSize();
    return {std::max(m_layout.width, behind.cx), std::max(m_layout.height, behind.cy)};
}

void GUITip::ShowCaptureContent()
{
    RDWndBase* const clip = m_clipWnd.Get();
    int growth = 0, top = 0;
    if (clip) {
        const RDSize size = clip->GetSizeM(), content{m_layout.width, m_layout.height};
        growth = std::max(content.cy - size.cy, 0);
        top = clip->GetPosM().y;
        clip->SetSizeM(std::max(size.cx, content.cx), std::max(size.cy, content.cy));
    }
    ForEachChild([&](RDWndBase& child) {
        if (child.UIType == ENUM_UITYPE_BUTTON)
            child.SetVisibleM(false);
        else if (growth > 0 && &child != clip && child.GetVisibleM() && child.GetPosM().y > top)
            child.SetPosM(child.GetPosM().x, child.GetPosM().y + growth);
    });
    if (RDWndBase* const back = FindChildM("BackImage"); back && growth > 0)
        back->SetSizeM(back->GetSizeM().cx, back->GetSizeM().cy + growth);
}

void GUITip::OnDestroy()
{
    m_parts.clear();
    if (RDWndBase* const owner = m_Owner.Get())
        owner->ClearTips(*this);
    m_Owner = {};
    RDWndBase::OnDestroy();
}

// ---- Drawing

void GUITip::DrawPostM()
{
    if (m_isStale)
        DrawList();
    RDWndBase::DrawPostM();
}

void GUITip::DrawList()
{
    const RDWndBase* const clip = m_clipWnd.Get();
    if (!clip || !clip->ComponentTransform)
        return;
    m_isStale = false;
    m_parts.resize(m_layout.draws.size());
    for (size_t i = 0; i < m_parts.size(); ++i) {
        const TipDraw& draw = m_layout.draws[i];
        if (!m_parts[i] || m_parts[i]->kind != draw.kind) {
            m_parts[i] = std::make_unique<Part>();
            m_parts[i]->kind = draw.kind;
        }
        m_isStale |= !Draw(draw, *m_parts[i], *clip->ComponentTransform);
    }
}

// False while its picture is loading, and always for a moving one.
bool GUITip::Draw(const TipDraw& draw, Part& part, engine::ui::Box& parent)
{
    constexpr float kLineWidth = 2;
    const RDPoint place = RDPoint{draw.x, draw.y} + m_offset;
    const glm::vec2 position(place.x, -place.y);
    switch (draw.kind) {
    case TipEntry::Line:
        if (!part.line) {
            part.line = engine::ui::Create("Line", &parent).Owner().Add<engine::ui::Image>();
            part.line->isPointerTarget = false;
        }
        part.line->SetColour(RDColor(draw.color).GetColor());
        part.line->Box().SetPosition(position);
        part.line->Box().SetSize({draw.width, kLineWidth});
        return true;
    case TipEntry::Text:
        if (!part.text)
            part.text.Create("Text", parent);
        part.text.SetFont(draw.font.empty() ? "system" : draw.font, GetFontSize());
        part.text.SetText(draw.info);
        part.text.SetColour(RDColor(draw.color));
        part.text.SetOutline(m_DrawGrow, GetTextOutlineSize(), GetTextGrowColorM());
        part.text.Place(place.x, place.y);
        return true;
    default:
        break;
    }
    if (!part.picture)
        part.picture.Create("Image", parent);
    if (part.texture.GetImageID() != draw.imgid)
        part.texture.SetImage(draw.imgid);
    const TexturePtr::Sprite sprite = part.texture.GetTexture(draw.imgid);
    part.picture.ShowSprite(sprite);
    if (!sprite)
        return false;
    part.picture.Place(float(place.x), float(place.y));
    part.picture.Image().SetColour(RDColor(m_ScaleAndColor ? draw.color : 0xffffffff).GetColor());
    if (draw.width == 0)
        part.picture.UseSpriteSize();
    else
        part.picture.Box().SetSize({draw.width, draw.height});
    return !part.texture.IsAminal();
}
