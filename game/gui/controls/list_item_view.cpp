#include "game/gui/controls/list_item_view.h"

#include "game/gui/wnd_base.h"
#include "game/index/resource_index.h"

#include <fmt/format.h>

ListBase::ListBase(std::string_view name, engine::ui::Box& parent) : m_box(&engine::ui::Create(name, &parent))
{
    m_back.Create("BackImage", *m_box);
}

ListBase::~ListBase()
{
    if (m_box)
        m_box->Owner().DestroyNow();
}

void ListBase::ShowBack(int x, int y, int width, int height, int64_t image, const RDColor& colour)
{
    m_BackPosition = {x, y};
    m_BackSize = {width, height};
    m_BackColor = colour;
    m_BackImage = image;
    m_IsFillBack = image == 0;
}

void ListBase::FillBackRect(int left, int top, int right, int bottom, const RDColor& colour)
{
    ShowBack(left, top, right - left, bottom - top, 0, colour);
}

void ListBase::ClearBack()
{
    m_BackImage = 0;
    m_IsFillBack = false;
}

void ListBase::DrawBack(TexturePtr& pictures)
{
    m_back.Show(pictures, m_BackImage);
    const bool isSeen = m_IsFillBack || (m_BackImage != 0 && m_back.HasSprite());
    m_back.Image().SetEnabled(isSeen);
    if (!isSeen)
        return;
    m_back.Place(float(m_BackPosition.x), float(m_BackPosition.y));
    m_back.Box().SetSize({m_BackSize.cx, m_BackSize.cy});
    m_back.Image().SetColour(m_BackColor.GetColor());
}

// ---- ListColumnItem

ListColumnItem::ListColumnItem(int column, engine::ui::Box& parent) : ListBase(fmt::format("Column{}", column), parent)
{
    m_icon.part.Create("IconImage", *m_box);
    m_image.part.Create("Image", *m_box);
    m_text.Create("Text", *m_box);
}

void ListColumnItem::SetIcon(int x, int y, int64_t id)
{
    m_icon.id = id;
    m_icon.place = {x, y};
}

void ListColumnItem::SetImage(int x, int y, int64_t id)
{
    m_image.id = id;
    m_image.place = {x, y};
}

void ListColumnItem::TextOut(int x, int y, RDSize box, std::string_view text, const RDColor& colour,
                             const RDWndBase& window, uint32_t format)
{
    m_CurString = text;
    m_TextSize = box;
    m_Align = format;
    m_text.Place(x, y);
    m_text.SetColour(colour);
    m_text.TakeLook(window);
}

void ListColumnItem::Clear()
{
    ClearBack();
    m_icon.id = m_image.id = 0;
    m_CurString.clear();
}

void ListColumnItem::Picture::Draw(TexturePtr& pictures)
{
    part.Show(pictures, id);
    if (id == 0 || !part.HasSprite())
        return;
    part.Place(float(place.x), float(place.y));
    if (const GUIAtlas* record = GUIAtlasDataPool::Instance().Get(id))
        part.Box().SetSize({record->Width, record->Height});
}

void ListColumnItem::Draw(TexturePtr& pictures)
{
    DrawBack(pictures);
    m_icon.Draw(pictures);
    m_image.Draw(pictures);
    m_text.SetText(m_CurString);
    if (m_CurString.empty())
        return;
    m_text.Text().Box().SetSize({m_TextSize.cx, m_TextSize.cy});
    m_text.Text().SetAlign(m_Align == 1 ? engine::ui::Align::UpperCentre : engine::ui::Align::UpperLeft);
}

// ---- ListRowItem

ListRowItem::ListRowItem(int line, engine::ui::Box& parent) : ListBase(fmt::format("Row{}", line), parent) {}

ListColumnItem& ListRowItem::GetColumnItem(int column)
{
    while (StrList.size() <= size_t(column))
        StrList.push_back(std::make_unique<ListColumnItem>(int(StrList.size()), *m_box));
    return *StrList[size_t(column)];
}

void ListRowItem::Clear()
{
    ClearBack();
    for (const auto& column : StrList)
        column->Clear();
}

void ListRowItem::Draw(TexturePtr& pictures)
{
    ListBase::DrawBack(pictures);
    for (const auto& column : StrList)
        column->Draw(pictures);
}
