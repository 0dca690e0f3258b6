#include "game/gui/controls/wnd_check.h"

#include "game/gui/control_factory.h"
#include "game/index/resource_index.h"
#include "game/util/values/string_parse.h"

namespace {

constexpr FormRow<RDWndCheck> kCheckRows[] = {
    {"image", [](RDWndCheck& c, FormValue v) { c.SetImageID(ConvertUtil::ToInt64(v)); }},
    {"text", [](RDWndCheck& c, FormValue v) { c.SetText(v); }},
    {"text_color", [](RDWndCheck& c, FormValue v) { c.SetTextColorM(FormColor(v)); }},
    {"checked", [](RDWndCheck& c, FormValue v) { Switch(v, [&](bool on) { c.SetCheckM(on); }); }},
    {"auto_change", [](RDWndCheck& c, FormValue v) { Switch(v, [&](bool on) { c.SetAutoChange(on); }); }},
};

constexpr FormRow<RDWndRadio> kRadioRows[] = {
    {"image", [](RDWndRadio& r, FormValue v) { r.SetImageID(ConvertUtil::ToInt64(v)); }},
};

} // namespace

GUI_CONTROL(Check){
    .layout = ENUM_UITYPE_CHECKBOX,
    .fromLayout = [](const UIWndProperty& record, RDWndBase* parent) -> RDWndBase* {
        return new RDWndCheck(record.UIID, parent, record.ImageID, record.Title, record.PosX, record.PosY,
                              record.AlignType);
    },
    .form = CtrlCheck,
    .fromForm = [](const std::string& ID, RDWndBase* parent, const FormValues&) -> RDWndBase* {
        return new RDWndCheck(ID, parent, 0, "checkBox", 0, 0);
    },
    .update = [](RDWndBase& window, const FormValues& values) { ApplyForm(window, values, kCheckRows); },
};
GUI_CONTROL(Radio){
    .layout = ENUM_UITYPE_RADIO,
    .fromLayout = [](const UIWndProperty& record, RDWndBase* parent) -> RDWndBase* {
        return new RDWndRadio(record.UIID, parent, record.PosX, record.PosY, record.ImageID, record.AlignType);
    },
    .form = CtrlRadio,
    .fromForm = [](const std::string& ID, RDWndBase* parent, const FormValues&) -> RDWndBase* {
        return new RDWndRadio(ID, parent, 0, 0, 0);
    },
    .update = [](RDWndBase& window, const FormValues& values) { ApplyForm(window, values, kRadioRows); },
};

RDWndCheck::RDWndCheck(std::string ID, RDWndBase* parent, int64_t image, std::string title, int x, int y,
                       uint32_t flags)
    : RDWndBase(std::move(ID), parent, flags)
{
    UIType = ENUM_UITYPE_CHECKBOX;
    SetTextM(std::move(title));
    SetPosM(x, y);
    RDWndCheck::SetImageID(image);
    CalculateSize();
}

void RDWndCheck::SetText(std::string text)
{
    SetTextM(std::move(text));
    CalculateSize();
}

void RDWndCheck::SetStyle(std::string_view, std::string_view)
{
    CalculateSize();
}

void RDWndCheck::SetImageScale(float x, float y)
{
    m_ImageScaleX = x;
    m_ImageScaleY = y;
    CalculateSize();
}

void RDWndCheck::InitialDataM(std::string_view)
{
    CalculateSize();
}

void RDWndCheck::SetOnCheckChange(EventHandler handler)
{
    SetEventM(check_change, std::move(handler));
}

void RDWndCheck::SetImageID(int64_t id)
{
    if (id == 0)
        return;
    m_ImageID = id;
    m_ImageUpdata = false;
    UpdataImageData();
}

void RDWndCheck::UpdataImageData()
{
    const GUIAtlasDataPool& atlas = GUIAtlasDataPool::Instance();
    if (!atlas.Has(m_ImageID))
        return;
    for (int i = 0; i < 2; ++i) {
        m_iStatusImage[i] = atlas.Has(m_ImageID + i) ? m_ImageID + i : 0;
        if (m_iStatusImage[i])
            m_Texture.AddImage(m_iStatusImage[i]);
    }
    m_ImageUpdata = true;
}

bool RDWndCheck::LButtonUpM(uint32_t, RDPoint point, int)
{
    if (!GetEnableM() || !m_UISize.PointInSize(point.x, point.y))
        return false;
    if (m_AutoChange)
        m_check = !m_check;
    RaiseEventM(check_change);
    return false;
}

UIWndProperty RDWndCheck::GetUIWndProperty() const
{
    UIWndProperty record = RDWndBase::GetUIWndProperty();
    record.UIType = ENUM_UITYPE_CHECKBOX;
    record.SizeX = m_UISize.cx;
    record.SizeY = m_UISize.cy;
    record.Title = GetTextM();
    record.TextColor = m_TextColor;
    record.WndParam = {m_check, m_AutoChange, m_EventParam};
    return record;
}

void RDWndCheck::UpdataByProperty(const UIWndProperty& record)
{
    RDWndBase::UpdataByProperty(record);
    if (record.UIType != ENUM_UITYPE_CHECKBOX)
        return;
    SetText(record.Title);
    SetTextColorM(record.TextColor.Color());
    m_AutoChange = record.WndParam[0] != 0;
}

void RDWndCheck::CalculateSize()
{
    const int64_t id = m_iStatusImage[0] ? m_iStatusImage[0] : m_iStatusImage[1];
    if (id == 0)
        return;
    const GUIAtlas* picture = GUIAtlasDataPool::Instance().Get(id);
    const int width = int(float(picture ? picture->Width : 34) * m_ImageScaleX);
    const int height = int(float(picture ? picture->Height : 34) * m_ImageScaleY);
    if (m_StringOnControl.empty())
        return SetSizeM(width, height);
    m_label.SetFont(GetFontIDM(), GetFontSize());
    m_label.SetText(m_StringOnControl);
    m_textStartPosX = m_textOffset + width;
    SetSizeM(m_label.Font() ? m_textStartPosX + m_label.Width() : width, height);
}

void RDWndCheck::OnCreate()
{
    m_icon.Create("Icon", *ComponentTransform);
    m_icon.Image().SetKind(engine::ui::ImageKind::Sliced);
    m_label.Create("Label", *ComponentTransform);
}

void RDWndCheck::LowDrawM()
{
    if (!m_ImageUpdata)
        UpdataImageData();
    CalculateSize();
    const int64_t id = m_iStatusImage[m_check];
    if (m_icon.Show(m_Texture, id)) {
        m_icon.UseSpriteSize();
        m_icon.Box().SetScale({m_ImageScaleX, m_ImageScaleY});
    }
    if (id != 0 && m_icon.HasSprite())
        DrawLabel();
    RDWndBase::LowDrawM();
}

void RDWndCheck::DrawLabel()
{
    m_label.TakeLook(*this);
    m_label.SetText(m_StringOnControl);
    m_label.SetColour(m_TextColor);
    const FontInfo* font = m_label.Font();
    const int line = m_CenterTextVertically && font ? font->GetHeight() : 20;
    m_label.Place(m_textStartPosX, (m_UISize.cy - line) / 2);
}

// ---- RDWndRadio

RDWndRadio::RDWndRadio(std::string ID, RDWndBase* parent, int x, int y, int64_t image, uint32_t flags)
    : RDWndBase(std::move(ID), parent, flags), m_iIamge(image)
{
    UIType = ENUM_UITYPE_RADIO;
    SetPosM(x, y);
}

std::vector<RDWndCheck*> RDWndRadio::Items() const
{
    std::vector<RDWndCheck*> items;
    for (const WndRef& one : m_radioLst)
        if (RDWndBase* item = one.Get())
            items.push_back(static_cast<RDWndCheck*>(item));
    return items;
}

void RDWndRadio::AddItem(std::string ID, int x, int y, std::string text)
{
    auto* item = new RDWndCheck(std::move(ID), this, m_iIamge, text, x, y);
    item->InitialDataM("radio");
    item->SetOnCheckChange([this](EventDataD& data) { SelectChange(data); });
    if (!GetFontIDM().empty()) {
        item->SetFontIDM(GetFontIDM());
        item->SetText(std::move(text));
    }
    m_radioLst.emplace_back(item);
}

RDWndCheck* RDWndRadio::GetItem(std::string_view ID) const
{
    for (RDWndCheck* item : Items())
        if (item->GetIDM() == ID)
            return item;
    return nullptr;
}

void RDWndRadio::SetItemText(std::string_view ID, std::string text)
{
    if (RDWndCheck* item = GetItem(ID))
        item->SetText(std::move(text));
}

void RDWndRadio::DeleteItem(std::string_view ID)
{
    if (RDWndCheck* item = GetItem(ID)) {
        std::erase(m_radioLst, WndRef(item));
        item->SafeDelete();
    }
}

void RDWndRadio::DeleteAll()
{
    for (RDWndCheck* item : Items())
        item->SafeDelete();
    m_radioLst.clear();
}

void RDWndRadio::SetItemEnable(std::string_view ID, bool enable)
{
    for (RDWndCheck* item : Items())
        if (item->GetIDM() == ID)
            item->SetEnableM(enable);
}

void RDWndRadio::SelectChange(EventDataD& data)
{
    if (!data.sender)
        return;
    SetSelect(data.sender->GetIDM());
    RaiseEventM(select_change, {data.sender, 0, {0, 0}});
}

void RDWndRadio::SetSelect(std::string_view ID)
{
    for (RDWndCheck* item : Items())
        item->SetCheckM(item->GetIDM() == ID);
}

void RDWndRadio::SetSelect(int index)
{
    int place = 0;
    for (RDWndCheck* item : Items())
        item->SetCheckM(place++ == index);
}

int RDWndRadio::GetCurSelect() const
{
    const std::vector<RDWndCheck*> items = Items();
    for (size_t i = 0; i < items.size(); ++i)
        if (items[i]->GetCheckM())
            return int(i);
    return -1;
}

void RDWndRadio::SetStyle(int index, std::string_view group, std::string_view key)
{
    const std::vector<RDWndCheck*> items = Items();
    if (index >= 0 && size_t(index) < items.size())
        items[size_t(index)]->SetStyle(group, key);
}
