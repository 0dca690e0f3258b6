#include "game/gui/controls/wnd_tree.h"

#include "game/base/debug.h"
#include "game/gui/control_factory.h"
#include "game/gui/gui_tuning.h"
#include "game/index/resource_index.h"
#include "game/util/values/string_parse.h"

#include "common/encoding.h"

#include <pugixml.hpp>

#include <algorithm>
#include <cmath>

namespace {

constexpr int kIndent = 18;
constexpr int64_t kClosedMark = 1902100009, kOpenMark = 1902100010, kChosen = 1900010073, kPointedAt = 1900010074;

// 0 for a title that is text.
int64_t PictureTitle(std::string_view title)
{
    constexpr std::string_view kCode = "#IMAGE";
    if (!title.starts_with(kCode))
        return 0;
    title.remove_prefix(kCode.size());
    return ConvertUtil::ToInt64(std::string(title.substr(0, title.find('#'))));
}

int HalfDown(double value)
{
    return int(std::ceil(value - 0.5));
}

} // namespace

GUI_CONTROL(Tree){
    .layout = ENUM_UITYPE_TREECONTROL,
    .fromLayout = [](const UIWndProperty& record, RDWndBase* parent) -> RDWndBase* {
        return new RDWndTree(record.UIID, record.PosX, record.PosY, record.SizeX, record.SizeY, parent);
    },
};

// ---- RDWndTreeItem

void RDWndTreeItem::AddChild(Ptr child)
{
    child->m_parent = weak_from_this();
    m_childLst.push_back(std::move(child));
    ++s_changes;
}

RDWndTreeItem* RDWndTreeItem::GetChild(int index) const
{
    return index >= 0 && index < GetChildNum() ? m_childLst[size_t(index)].get() : nullptr;
}

RDWndTreeItem* RDWndTreeItem::FindItem(std::string_view ID)
{
    if (m_ID == ID)
        return this;
    for (const Ptr& child : m_childLst)
        if (RDWndTreeItem* found = child->FindItem(ID))
            return found;
    return nullptr;
}

void RDWndTreeItem::DelItem(std::string_view ID)
{
    const auto own =
        std::ranges::find(m_childLst, ID, [](const Ptr& child) -> std::string_view { return child->m_ID; });
    for (auto child = m_childLst.begin(); child != own; ++child)
        (*child)->DelItem(ID);
    if (own != m_childLst.end())
        m_childLst.erase(own);
    ++s_changes;
}

void RDWndTreeItem::ClearChildM()
{
    m_childLst.clear();
    ++s_changes;
}

void RDWndTreeItem::AddContent(std::string text)
{
    m_contentLst.push_back(std::move(text));
    m_wrappedFor = -1;
    ++s_changes;
}

void RDWndTreeItem::ClearContent()
{
    m_contentLst.clear();
    m_wrappedFor = -1;
    ++s_changes;
}

void RDWndTreeItem::SetAllStatus(int status)
{
    SetStatus(status);
    for (const Ptr& child : m_childLst)
        child->SetAllStatus(status);
}

void RDWndTreeItem::OpenParentItem()
{
    for (RDWndTreeItem* above = GetParent(); above && above->m_IsVisiable && above->m_EnableChangeStatue;
         above = above->GetParent())
        above->SetStatus(tree_open);
}

// ---- Items of the tree

RDWndTree::RDWndTree(std::string ID, int x, int y, int width, int height, RDWndBase* parent)
    : RDWndBase(std::move(ID), parent), m_pTreeRoot(std::make_shared<RDWndTreeItem>()), m_maxLineNum(height / 18),
      m_maxWidth(width / 7), m_TreeCotentWidth(width)
{
    UIType = ENUM_UITYPE_TREECONTROL;
    SetPosM(x, y);
    SetSizeM(width, height);
    AddFlagsM(flg_wndBase_useBkBuffer); // who has it gets vertical drags
    m_pTreeRoot->SetID("root");
}

void RDWndTree::SetRoot(RDWndTreeItem::Ptr root)
{
    m_pTreeRoot = std::move(root);
    ++RDWndTreeItem::s_changes;
}

RDWndTreeItem* RDWndTree::FindItem(std::string_view ID) const
{
    return m_pTreeRoot ? m_pTreeRoot->FindItem(ID) : nullptr;
}

void RDWndTree::DelItem(std::string_view ID)
{
    if (!m_pTreeRoot)
        return;
    if (m_pTreeRoot->GetID() == ID)
        SetRoot(nullptr);
    else
        m_pTreeRoot->DelItem(ID);
}

bool RDWndTree::FoldItem(std::string_view ID, int status)
{
    RDWndTreeItem* item = FindItem(ID);
    if (item)
        item->SetStatus(status);
    return item;
}

void RDWndTree::ClearAll()
{
    if (m_pTreeRoot)
        m_pTreeRoot->ClearChildM();
}

RDWndTreeItem::Ptr RDWndTree::CreateTreeItem(std::string ID, std::string type, std::string parentID, std::string title,
                                             std::string content, bool reduce, std::string data)
{
    auto item = std::make_shared<RDWndTreeItem>();
    item->SetID(std::move(ID));
    item->SetType(std::move(type));
    item->SetParentID(std::move(parentID));
    item->SetTitle(std::move(title));
    item->SetUserData(std::move(data));
    item->SetItemIsShowReduceImage(reduce);
    if (!content.empty())
        item->AddContent(std::move(content));
    return item;
}

bool RDWndTree::ReadFromString(std::string_view xml)
{
    struct Reader : pugi::xml_tree_walker {
        explicit Reader(RDWndTree& tree) : tree(tree) {}
        bool for_each(pugi::xml_node& node) override
        {
            if (node.name() != std::string_view("item") || !node.first_attribute())
                return true;
            for (auto& [name, value] : values)
                if (const pugi::xml_attribute given = node.attribute(name))
                    value = given.value();
            const auto& [ID, type, parent, title, content, reduce, data] = values;
            std::string truth = reduce.second;
            std::ranges::transform(truth, truth.begin(), [](char c) { return char(c | 0x20); });
            if (truth != "true" && truth != "false") {
                error = "reduce=\"" + reduce.second + "\" is neither true nor false";
                return false;
            }
            if (RDWndTreeItem* above = parent.second.empty() ? tree.GetRoot() : tree.FindItem(parent.second))
                above->AddChild(CreateTreeItem(ID.second, type.second, parent.second, title.second, content.second,
                                               truth == "true", data.second));
            return true;
        }
        RDWndTree& tree;
        std::string error;
        std::array<std::pair<const char*, std::string>, 7> values{{{"id", ""},
                                                                   {"type", ""},
                                                                   {"parent", ""},
                                                                   {"title", ""},
                                                                   {"content", ""},
                                                                   {"reduce", "true"},
                                                                   {"data", ""}}};
    } reader(*this);

    pugi::xml_document document;
    const pugi::xml_parse_result result = document.load_buffer(xml.data(), xml.size());
    document.traverse(reader); // a broken text is whole up to there
    if (reader.error.empty() && !result)
        reader.error = result.description();
    if (reader.error.empty())
        return true;
    DebugView::Log("读取Tree数据错误，原因为：" + reader.error);
    return false;
}

void RDWndTree::AddItemData(RDWndTreeItem* item, std::string_view line)
{
    if (!item || line.empty())
        return;
    if (line[0] == '[')
        return item->SetID(std::string(line.substr(1)));
    const size_t equals = line.find('=');
    if (equals == line.npos)
        return;
    const std::string_view key = line.substr(0, equals);
    std::string value(line.substr(equals + 1));
    value.resize(std::min(value.find('='), value.size()));
    if (value.empty())
        return;
    if (key == "type")
        item->SetType(std::move(value));
    else if (key == "parent")
        item->SetParentID(std::move(value));
    else if (key == "title")
        item->SetTitle(std::move(value));
    else if (key == "content")
        item->AddContent(std::move(value));
}

void RDWndTree::SetRootIsVisible(bool on)
{
    if (m_RootIsVisible == on)
        return;
    m_RootIsVisible = on;
    ++RDWndTreeItem::s_changes; // all stand further in, or out
    m_MinLineIdx = on ? 0 : 1;
    if (on || !m_pTreeRoot)
        return;
    m_topLineIdx = std::max(m_topLineIdx, 1);
    m_pTreeRoot->SetTitle("");
    m_pTreeRoot->SetItemIsShowReduceImage(false);
    m_pTreeRoot->SetStatus(tree_open);
    m_pTreeRoot->SetEnableChangeStatus(false);
}

// ---- Lines

void RDWndTree::CountLines()
{
    m_lines.clear();
    if (m_pTreeRoot)
        AddLines(*m_pTreeRoot, m_RootIsVisible ? 1 : 0);
    m_linesFor = RDWndTreeItem::s_changes;
}

void RDWndTree::AddLines(RDWndTreeItem& item, int level)
{
    item.m_showLineIdx = int(m_lines.size());
    m_lines.push_back({&item, -1, level});
    if (item.m_status != tree_open)
        return;
    if (item.m_IsVisiable) {
        Wrap(item);
        for (size_t i = 0; i < item.m_lines.size(); ++i)
            m_lines.push_back({&item, int(i), level});
    }
    for (const RDWndTreeItem::Ptr& child : item.m_childLst)
        AddLines(*child, level + 1);
}

void RDWndTree::Wrap(RDWndTreeItem& item) const
{
    const int width = m_UISize.cx - 20;
    if (item.m_wrappedFor == width)
        return;
    item.m_wrappedFor = width;
    item.m_lines.clear();
    const FontInfo font = ScopeFontM();
    for (std::string_view text : item.m_contentLst)
        while (!text.empty()) {
            size_t length = font.GetLineLength(text, width);
            if (length == 0) // one character at least, however wide
                common::NextCharacter(text, length);
            item.m_lines.emplace_back(text.substr(0, length));
            text.remove_prefix(length);
        }
}

void RDWndTree::SetLineHeight(int height)
{
    if (height <= 0)
        return;
    m_lineHeight = height;
    m_maxLineNum = m_UISize.cy / height;
    m_isStale = true;
}

// ---- Scrolling

// Answers whether it is another one.
bool RDWndTree::SetTop(int top)
{
    m_isStale |= top != m_topLineIdx;
    return std::exchange(m_topLineIdx, top) != top;
}

void RDWndTree::SetCurTopPos(int line, bool raise)
{
    const double lowest = LowestTop();
    if (line >= lowest)
        line = int(lowest);
    int top = m_MinLineIdx;
    if (line >= m_MinLineIdx)
        top = std::max(std::min(line, m_totalLineNum - m_maxLineNum) + m_MinLineIdx, m_MinLineIdx);
    if (SetTop(top) && raise)
        RaiseEventM(top_change);
}

void RDWndTree::SetTopLineIdx(int line)
{
    SetTop(std::max(line, m_MinLineIdx));
}

int RDWndTree::GetScrollPos() const
{
    const int hidden = m_totalLineNum - m_maxLineNum;
    if (hidden <= 0)
        return 0;
    return m_topLineIdx >= hidden ? 100 : HalfDown(double(m_topLineIdx) / hidden * 100);
}

void RDWndTree::SetScrollPos(int percent)
{
    const int hidden = m_totalLineNum - m_maxLineNum;
    SetCurTopPos(hidden <= 0 ? 0 : percent == 100 ? hidden : HalfDown(double(percent) * hidden / 100));
}

bool RDWndTree::MouseWheelM(uint32_t flags, RDPoint, int)
{
    ScrollBy(-int16_t(flags & 0xffff));
    return true;
}

// The line under the finger stays under it.
bool RDWndTree::DragWheelM(uint32_t flags, RDPoint, int)
{
    m_dragged += int32_t(flags);
    if (const int lines = m_dragged / m_lineHeight) {
        m_hasSlid = true;
        m_curMousPos = {}; // it points at none of them
        m_isStale = true;
        m_dragged -= lines * m_lineHeight;
        ScrollBy(lines);
    }
    return true;
}

void RDWndTree::ScrollBy(int lines)
{
    if (m_maxLineNum >= m_totalLineNum)
        return;
    int top = m_topLineIdx + lines;
    if (top >= LowestTop())
        top = int(LowestTop());
    top = std::max(std::min(top, m_MinLineIdx + m_totalLineNum - m_maxLineNum), m_MinLineIdx);
    if (SetTop(top))
        RaiseEventM(top_change);
}

// ---- Presses

RDWndTreeItem* RDWndTree::ItemAt(RDPoint point) const
{
    if (point.x <= 0 || point.x >= m_UISize.cx - 20 || point.y <= 0 || m_linesFor != RDWndTreeItem::s_changes)
        return nullptr;
    const size_t line = size_t(m_topLineIdx + point.y / m_lineHeight);
    return line < m_lines.size() && m_lines[line].content < 0 ? m_lines[line].item : nullptr;
}

void RDWndTree::Choose(RDWndTreeItem* item, int event, RDPoint point)
{
    m_isStale = true;
    if (RDWndTreeItem* before = GetCurSelectItem())
        before->m_FillRect = false;
    m_SelectItem.reset();
    if (!item || !item->m_IsVisiable)
        return;
    item->m_FillRect = GuiTuning::TreeFillRect;
    m_SelectItem = item->weak_from_this();
    RaiseEventM(event, {this, 0, point});
}

bool RDWndTree::LButtonDownM(uint32_t, RDPoint point, int)
{
    m_curMousPos = point;
    m_isStale = true;
    m_dragged = 0;
    m_hasSlid = false;
    return true;
}

bool RDWndTree::LButtonUpM(uint32_t, RDPoint point, int)
{
    if (!PtInWindowM(point.x, point.y)) {
        m_curMousPos = {};
        m_isStale = true;
    }
    return true;
}

bool RDWndTree::LButtonClickM(uint32_t, RDPoint point, int)
{
    if (m_hasSlid) // a scroll is no choice
        return true;
    CountLines();
    RDWndTreeItem* item = ItemAt(point);
    if (item && !item->m_EnableChangeStatue)
        item = nullptr;
    if (item && item->m_IsVisiable)
        item->SetStatus(item->m_status == tree_open ? tree_close : tree_open);
    Choose(item, click_item, point);
    return true;
}

bool RDWndTree::RButtonUpM(uint32_t, RDPoint point, int)
{
    m_curMousPos = point;
    CountLines();
    Choose(ItemAt(point), rbUp_item, point);
    return true;
}

bool RDWndTree::MouseMoveM(uint32_t, RDPoint point)
{
    m_curMousPos = point;
    return true;
}

void RDWndTree::SetCurSelectItemByID(std::string_view ID)
{
    if (!m_pTreeRoot)
        return;
    RDWndTreeItem* item = FindItem(ID);
    if (item && item->m_IsVisiable) {
        item->OpenParentItem();
        m_UpdatePos = true;
    }
    Choose(item, click_item, {});
}

const std::string& RDWndTree::GetCurSelectItemID() const
{
    static const std::string none;
    const RDWndTreeItem* item = m_pTreeRoot ? GetCurSelectItem() : nullptr;
    return item ? item->GetID() : none;
}

// ---- Drawing

void RDWndTree::HighDrawM()
{
    if (m_isStale || m_linesFor != RDWndTreeItem::s_changes)
        Paint();
    RDWndBase::HighDrawM();
}

void RDWndTree::LowDrawM()
{
    Paint(); // pictures on their way
    RDWndBase::LowDrawM();
}

void RDWndTree::Paint()
{
    m_isStale = false;
    if (m_linesFor != RDWndTreeItem::s_changes)
        CountLines();
    const int total = std::max(int(m_lines.size()) - m_MinLineIdx, 0);
    if (std::exchange(m_totalLineNum, total) != total) {
        RaiseEventM(top_change);
        if (!IsLiveM())
            return;
    }
    if (const RDWndTreeItem* item = std::exchange(m_UpdatePos, false) ? GetCurSelectItem() : nullptr) {
        const int line = item->m_showLineIdx;
        if (line < m_topLineIdx || line >= m_topLineIdx + m_maxLineNum - m_MinLineIdx)
            SetCurTopPos(line + 1 - m_maxLineNum, true);
    }
    if (m_linesFor != RDWndTreeItem::s_changes)
        CountLines(); // a handler changed them

    for (const auto& view : m_views)
        view->Clear();
    const int shown = m_UISize.cy / m_lineHeight;
    for (int i = 0; i < shown && size_t(m_topLineIdx + i) < m_lines.size(); ++i) {
        if (m_views.size() <= size_t(i))
            m_views.push_back(std::make_unique<ListRowItem>(i, *ComponentTransform));
        const Line& line = m_lines[size_t(m_topLineIdx + i)];
        const RDWndTreeItem& item = *line.item;
        if (!item.m_IsVisiable)
            continue;
        if (line.content < 0) {
            DrawTitle(*m_views[size_t(i)], line, i * m_lineHeight);
            continue;
        }
        const int x = kIndent * (line.level + 1);
        m_views[size_t(i)]->GetColumnItem(0).TextOut(x, i * m_lineHeight + Inset() + 1,
                                                     {m_TreeCotentWidth - x, m_lineHeight},
                                                     item.m_lines[size_t(line.content)], item.m_textColor, *this, 0);
    }
    for (const auto& view : m_views)
        view->Draw(m_Texture);
}

void RDWndTree::DrawTitle(ListRowItem& view, const Line& line, int top)
{
    const RDWndTreeItem& item = *line.item;
    ListColumnItem& shown = view.GetColumnItem(0);
    const int x = kIndent * line.level + (item.m_bIsShowReduceImage ? 2 : -7);
    if (!item.m_childLst.empty() && item.m_status == tree_close)
        shown.SetIcon(kIndent * (line.level - 1), top + Inset(), kClosedMark);
    else if (item.m_bIsShowReduceImage)
        shown.SetIcon(kIndent * (line.level - 1), top + Inset(), kOpenMark);
    if (const int64_t picture = PictureTitle(item.m_Title))
        return shown.SetImage(x, top + Inset() - 1, picture);

    const bool isPointedAt = m_curMousPos.x > 0 && m_curMousPos.x < m_UISize.cx - 20 && m_curMousPos.y > top &&
                             m_curMousPos.y < top + m_lineHeight;
    const bool isLit = isPointedAt || item.m_FillRect;
    const int64_t light = isPointedAt ? kPointedAt : kChosen;
    if (const FontInfo* font = GetFontM(); isLit && font && GUIAtlasDataPool::Instance().Has(light))
        if (const int width = font->GetStrWidth(item.m_Title); width > 0)
            view.DrawBack(x - 1, top - 1, std::min(width, m_TreeCotentWidth - x) + 10, m_lineHeight, light,
                          RDColor(0xffffffff));
    shown.TextOut(x, top + Inset() + 1, {m_TreeCotentWidth - x, m_lineHeight}, item.m_Title,
                  isLit ? item.m_SelectColor : item.m_textColor, *this, 0);
}
