// What the player does with a rich text, and what is seen of it.
#include "game/gui/controls/rich_text_view.h"
#include "game/gui/controls/wnd_rich_edit.h"
#include "game/gui/controls/wnd_scroll_bar.h"
#include "game/gui/ui_manager.h"

#include "common/encoding.h"
#include "engine/core/input.h"

#include <algorithm>

namespace Key = engine::Key;

// ---- Pieces under the pointer

void RDWndRichEdit::SetSelect(int id)
{
    for (const auto& piece : m_RenderItemList)
        if (const bool on = id != 0 && piece->m_ID == id; on != piece->m_curSelect) {
            piece->m_curSelect = on;
            Changed();
        }
}

void RDWndRichEdit::SetBtnClickSelect(int id)
{
    for (const auto& piece : m_RenderItemList)
        piece->SetCurClickSelect(id != 0 && piece->m_ID == id);
    SetSelect(id);
}

template <class Pieces, class Test>
static RichEditRenderItem* FindPiece(const Pieces& pieces, Test test)
{
    const auto found = std::ranges::find_if(pieces, [&](const auto& piece) { return test(*piece); });
    return found == pieces.end() ? nullptr : found->get();
}

int RDWndRichEdit::GetSelectID() const
{
    const RichEditRenderItem* piece = GetSelectItem();
    return piece ? piece->m_ID : 0;
}

RichEditRenderItem* RDWndRichEdit::GetSelectItem() const
{
    return FindPiece(m_RenderItemList, [](const RichEditRenderItem& piece) { return piece.GetCurSelect(); });
}

RichEditRenderItem* RDWndRichEdit::GetSelectClickItem() const
{
    return FindPiece(m_RenderItemList, [](const RichEditRenderItem& piece) { return piece.GetCurClickSelect(); });
}

RichEditRenderItem* RDWndRichEdit::AutoGetSelectClickItem() const
{
    return FindPiece(m_RenderItemList, [](const RichEditRenderItem& piece) {
        return piece.GetDataType() != LINKDATA_TYPENORMAL && piece.GetDataType() != LINKDATA_DELLINE;
    });
}

RichEditRenderItem* RDWndRichEdit::PieceAt(RDPoint point) const
{
    return FindPiece(m_RenderItemList, [&](const RichEditRenderItem& piece) {
        return piece.GetBSelect() && piece.PressArea().PtInRect(point.x, point.y + m_TopPos);
    });
}

// A finger that touches nothing else means the nearest one.
RichEditRenderItem* RDWndRichEdit::PieceNear(RDPoint point) const
{
    constexpr int kBeside = 24, kAbove = 9;
    if (RichEditRenderItem* const piece = PieceAt(point))
        return piece;
    const int y = point.y + m_TopPos;
    RichEditRenderItem* nearest = nullptr;
    int least = kBeside + kAbove + 1;
    for (const auto& piece : m_RenderItemList) {
        const RDRect area = piece->PressArea();
        const int beside = std::max({area.left - point.x, point.x - area.right, 0});
        const int above = std::max({area.top - y, y - area.bottom, 0});
        if (beside <= kBeside && above <= kAbove && beside + above < least) {
            nearest = piece.get();
            least = beside + above;
        }
    }
    return nearest && nearest->GetBSelect() ? nearest : nullptr;
}

bool RDWndRichEdit::MouseMoveM(uint32_t flags, RDPoint point)
{
    const RichEditRenderItem* piece = PtInWindowM(point.x, point.y) ? PieceNear(point) : nullptr;
    SetSelect(piece ? piece->m_ID : 0);
    UIManager::The().m_MouseOnLinkItem = piece != nullptr;
    return RDWndBase::MouseMoveM(flags, point);
}

bool RDWndRichEdit::PressAt(RDPoint point)
{
    RichEditRenderItem* piece = PieceNear(point);
    if (!piece)
        return false;
    SetBtnClickSelect(piece->m_ID);
    if (piece->GetType() == RICHEDIT_ITEMTYPE_BUTTON)
        if (const auto call = static_cast<ButtonItem*>(piece)->m_CallBack) // a copy: it may remove the button
            call(static_cast<ButtonItem&>(*piece));
    return true;
}

bool RDWndRichEdit::LButtonDownM(uint32_t flags, RDPoint point, int touchID)
{
    if (!PtInWindowM(point.x, point.y) || !PressAt(point))
        SetSelect(0);
    return RDWndBase::LButtonDownM(flags, point, touchID);
}

bool RDWndRichEdit::FocusOutM(uint32_t flags, RDPoint point)
{
    if (!m_IgnoreMouseMsg)
        SetSelect(0);
    UIManager::The().m_MouseOnLinkItem = false;
    return RDWndBase::FocusOutM(flags, point);
}

bool RDWndRichEdit::MouseOutM(uint32_t flags, RDPoint point)
{
    if (!m_IgnoreMouseMsg)
        SetSelect(0);
    return RDWndBase::MouseOutM(flags, point);
}

// The plain words of the pressed row, from the last piece back to the first that is none.
bool RDWndRichEdit::LButtonDbClickM(uint32_t flags, RDPoint point, int touchID)
{
    m_DbClickString.clear();
    const int row = point.y + m_TopPos;
    for (size_t i = m_UseDBCLickString && !GetSelectItem() ? m_RenderItemList.size() : 0; i-- > 0;) {
        const RichEditRenderItem& piece = *m_RenderItemList[i];
        const bool counts = piece.GetType() == RICHEDIT_ITEMTYPE_TEXT &&
                            (!piece.GetBSelect() || piece.GetDataType() != LINKDATA_TYPENORMAL) &&
                            piece.GetPosY() < row && row <= piece.GetPosY() + piece.GetHeight();
        if (!counts && !m_DbClickString.empty())
            break;
        if (counts && piece.GetStr() != ": ")
            m_DbClickString.insert(0, piece.GetStr());
    }
    return RDWndBase::LButtonDbClickM(flags, point, touchID);
}

// ---- Scrolling

int RDWndRichEdit::GetMaxTopPos() const
{
    constexpr int kRest = 5; // below the last line
    const int beyond = ContentBottom() - m_UISize.cy;
    return beyond > 0 ? beyond + kRest : 0;
}

void RDWndRichEdit::SetTopPos(int y)
{
    y = std::clamp(y, 0, GetMaxTopPos());
    if (y != m_TopPos)
        Changed();
    m_TopPos = y;
}

void RDWndRichEdit::ScrollBy(int distance)
{
    if (GetCurPosY() <= m_Height)
        return;
    SetTopPos(m_TopPos + distance);
    RaiseEventM(richedit_pos_change);
}

void SetRichEditScrollBarPos(RDWndRichEdit* text, RDWndScrollBarV* bar, bool toBottom)
{
    const auto other = [](const RDWndBase& one) { return UIManager::The().GetWndHandle(int(one.GetWndParam())); };
    const bool followsBar = !text;
    if (text && !bar)
        bar = dynamic_cast<RDWndScrollBarV*>(other(*text));
    else if (bar && !text)
        text = dynamic_cast<RDWndRichEdit*>(other(*bar));
    if (!text)
        return;
    const RDWndScrollBarV::Range range = bar ? bar->GetRengeM() : RDWndScrollBarV::Range{0, 0};
    const int length = range.max > range.min ? range.max - range.min : 100, most = text->GetMaxTopPos();
    if (toBottom) {
        text->SetTopPos(most);
        if (bar)
            bar->SetCurPos(range.max);
    } else if (followsBar) {
        text->SetTopPos(most * bar->GetCurPos() / length);
    } else if (bar) {
        bar->SetCurPosNoEvent(most > 0 ? (length * text->GetTopPos() + most - 1) / most : 0);
    }
}

// A piece that moves on under the finger isn't meant by it.
bool RDWndRichEdit::DragM(uint32_t flags, RDPoint point, int touchID)
{
    const int before = m_TopPos;
    ScrollBy(int32_t(flags)); // it counts upwards
    if (m_TopPos != before)
        SetSelect(0);
    return RDWndBase::DragM(flags, point, touchID);
}

bool RDWndRichEdit::MouseWheelM(uint32_t flags, RDPoint point, int touchID)
{
    constexpr int kStep = 12;
    ScrollBy(-kStep * int32_t(flags));
    return RDWndBase::MouseWheelM(flags, point, touchID);
}

// ---- Keys

bool RDWndRichEdit::PostMessageM(int msg, uint32_t flags, float x, float y, int touchID)
{
    if (msg != KEYDOWN)
        return RDWndBase::PostMessageM(msg, flags, x, y, touchID);
    RaiseEventM(key_down, {this, flags, {}});
    return OnKeyDown(int(flags));
}

// True for keys that are left to the others.
bool RDWndRichEdit::OnKeyDown(int key)
{
    constexpr int kStep = 12;
    if (m_EditEnable) {
        if (key != Key::Backspace)
            return true;
        if (!m_RenderItemList.empty())
            DeleteLastCharacter();
        return false;
    }
    int distance = 0;
    switch (key) {
    case Key::Up:
        distance = -(m_LineDistance + kStep);
        break;
    case Key::Down:
        distance = m_LineDistance + kStep;
        break;
    case Key::PageUp:
        distance = -m_Height;
        break;
    case Key::PageDown:
        distance = m_Height;
        break;
    default:
        return true;
    }
    const int before = m_TopPos;
    SetTopPos(m_TopPos + distance);
    if (m_TopPos != before)
        RaiseEventM(richedit_pos_change);
    return false;
}

// Without its last character, in whole characters.
static std::string Shortened(std::string text)
{
    size_t last = 0;
    for (size_t at = 0; at < text.size();) {
        last = at;
        common::NextCharacter(text, at);
    }
    text.resize(last);
    return text;
}

void RDWndRichEdit::DeleteLastCharacter()
{
    const RichEditRenderItem& last = *m_RenderItemList.back();
    const int line = last.m_line;
    const std::string rest = last.GetType() == RICHEDIT_ITEMTYPE_IMAGE ? "" : Shortened(last.GetStr());
    DeleteLastItem();
    ForgetLastCharacter();
    if (!rest.empty()) {
        if (m_CurLine < line)
            ChangeLine(true);
        m_isReading = true;
        AnalyseStr(rest, 1);
        m_isReading = m_hasNews = false;
    }
    EmitStrChangeEvent();
}

// Takes the last thing that is seen out of a text with codes. False when there was none.
static bool ForgetLast(std::string& text)
{
    size_t from = text.npos, to = 0;
    std::string instead;
    for (size_t at = 0; at < text.size();) {
        const std::string_view rest = std::string_view(text).substr(at);
        size_t length = 0;
        if (const RichCode kind = GUIStringParse::KindOf(rest); kind == RichCode::None) {
            common::NextCharacter(rest, length);
            if (rest[0] == '\n' || (from != text.npos && rest.starts_with("\\n")))
                length = rest[0] == '\n' ? 1 : 2;
            else
                from = at, to = at + length, instead.clear();
        } else {
            RichEditScripData record;
            length = std::min(GUIStringParse::ParseControlCode(rest, record), rest.size());
            const std::string* words = record.Find("STR");
            if (words || kind == RichCode::Picture || kind == RichCode::Image || kind == RichCode::Face)
                from = at, to = at + length, instead = words ? Shortened(*words) : "";
        }
        at += length;
    }
    if (from == text.npos)
        return false;
    // Line feeds behind it go too, as they do on the screen.
    std::string after = text.substr(to);
    std::erase(after, '\n');
    text = text.substr(0, from) + instead + after;
    return true;
}

// What is kept for laying out anew stays equal to what is shown.
void RDWndRichEdit::ForgetLastCharacter()
{
    while (!m_DataCache.empty()) {
        std::string* text = std::get_if<std::string>(&m_DataCache.back());
        if (text && ForgetLast(*text))
            return;
        m_DataCache.pop_back();
        if (!text)
            return;
    }
}

// ---- Voices

void RDWndRichEdit::PlayBubbleAnim(bool on, std::string_view voiceFileName)
{
    for (const auto& piece : m_RenderItemList)
        if (piece->GetType() == RICHEDIT_ITEMTYPE_BUBBLE)
            if (auto& bubble = static_cast<BubbleItem&>(*piece); bubble.m_VoiceFileName == voiceFileName)
                return bubble.PlayAnim(on);
}

// ---- Drawing

void RDWndRichEdit::SetComponentOrder(int index)
{
    m_CompnentOrder = index;
}

void RDWndRichEdit::SetMultiBackImage(int64_t leftUp, int64_t rightUp, int64_t leftDown, int64_t rightDown, int64_t mid,
                                      int64_t up, int64_t down, int64_t left, int64_t right)
{
    m_ImageID = 0;
    if (!m_background)
        m_background = std::make_unique<Background>();
    m_background->images = {};
    m_background->images.ids = {leftUp, rightUp, leftDown, rightDown, mid, up, down, left, right};
    m_background->images.Load(m_background->texture);
}

void RDWndRichEdit::OnCreate()
{
    for (const auto& piece : m_RenderItemList)
        piece->Hide();
    m_freeViews.clear();
    m_content = CreateChildObject("Content", ComponentTransform);
    Changed();
}

void RDWndRichEdit::OnDestroy()
{
    m_isReading = true; // nobody is told any more
    m_DataCache.clear();
    ClearData();
    m_freeViews.clear();
    m_content = nullptr;
    m_background.reset();
    RDWndBase::OnDestroy();
}

std::unique_ptr<TextItem::View> RDWndRichEdit::TakeView()
{
    if (m_freeViews.empty()) {
        auto view = std::make_unique<TextItem::View>();
        view->text.Create("Text", *m_content);
        return view;
    }
    std::unique_ptr<TextItem::View> view = std::move(m_freeViews.back());
    m_freeViews.pop_back();
    view->text.Text().Owner().SetActive(true);
    return view;
}

void RDWndRichEdit::GiveView(std::unique_ptr<TextItem::View> view)
{
    constexpr size_t kMost = 50;
    if (!view->text)
        return; // its object went with the window's
    if (m_freeViews.size() >= kMost)
        return view->text.Text().Owner().DestroyNow();
    m_freeViews.push_back(std::move(view)); // seen until the next pass, else a text that is written anew would blink
}

bool RDWndRichEdit::HasNewLooks()
{
    if (m_TextGrowColor.GetColor().a == 0 && m_bUseTextGrow)
        RDWndBase::SetUseTextGrow(false);
    const Looks looks{m_Flags,     m_TextGrowColor.Color(), m_TextOutlineSize, m_FontSize, m_UISize.cx,
                      m_UISize.cy, m_bUseTextGrow};
    if (looks == m_looks)
        return false;
    if (looks.flags != m_looks.flags)
        RecalcPosOnCenterAll(m_firstLine);
    m_looks = looks;
    return true;
}

// Scrolling shows at once, all else can wait for the slower passes.
void RDWndRichEdit::HighDrawM()
{
    if (m_isStale && m_content)
        DrawPieces();
    RDWndBase::HighDrawM();
}

void RDWndRichEdit::LowDrawM()
{
    if (HasNewLooks() || m_isRestless)
        DrawPieces();
    if (m_background)
        DrawBackground();
    if (m_CompnentOrder >= 0)
        ComponentTransform->Owner().SetSiblingIndex(size_t(std::exchange(m_CompnentOrder, -1)));
    RDWndBase::LowDrawM();
}

void RDWndRichEdit::DrawPieces()
{
    constexpr int kMargin = 64; // some draw beyond their own place
    m_isStale = m_isRestless = false;
    const int top = m_contentTop + m_TopPos, bottom = top + m_UISize.cy;
    const bool isCut = FlagsMask(flg_wndBase_useBkBuffer);
    m_content->SetPosition({0, top});
    for (const auto& piece : m_RenderItemList) {
        const bool isWindow = piece->GetType() >= RICHEDIT_ITEMTYPE_CHATLINE;
        if (!isCut || isWindow || (piece->m_y + piece->m_height + kMargin >= top && piece->m_y - kMargin <= bottom))
            m_isRestless |= piece->Render();
        else
            piece->Hide();
    }
    for (const auto& view : m_freeViews)
        view->text.Text().Owner().SetActive(false);
}

void RDWndRichEdit::DrawBackground()
{
    if (!m_background->picture)
        m_background->picture.CreateOn(*ComponentTransform);
    ComponentTransform->SetSize({m_UISize.cx, m_UISize.cy});
    m_background->images.Show(m_background->picture, m_background->texture);
}
