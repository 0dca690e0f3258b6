// What explains a window: a few lines beside it, or a window of its own.
#include "common/encoding.h"
#include "game/gui/gui_tip.h"
#include "game/gui/top_layer.h"
#include "game/gui/ui_manager.h"
#include "game/gui/wnd_base.h"
#include "game/gui/wnd_rare.h"
#include "game/index/font_config.h"
#include "game/index/resource_index.h"
#include "game/session/cloud_mode.h"

#include <algorithm>

namespace {

const FontInfo* HintFont()
{
    return FontCfgDataPool::Instance().Get("system");
}

// Whole tiles of the background picture that cover the length, two at least.
int Tiled(int tile, int length)
{
    return tile > 0 ? tile * std::max(length / tile + 1, 2) : 0;
}

} // namespace

// ---- Hints

void RDWndBase::SetHint(std::string_view text)
{
    if (CloudMode::CloudUnRenderImages)
        return;
    ClearHint();
    AddHint(text);
}

void RDWndBase::AddHint(std::string_view text)
{
    const FontInfo* font = HintFont();
    if (!font || text.empty())
        return;
    Rare& own = Own();
    while (!text.empty()) {
        size_t length = font->GetLineLength(text, own.hintWidth);
        if (length == 0) // one character at least, however wide
            common::NextCharacter(text, length);
        own.hint.emplace_back(text.substr(0, length));
        text.remove_prefix(length);
    }
}

void RDWndBase::ClearHint()
{
    if (m_rare)
        m_rare->hint.clear();
}

std::string RDWndBase::GetHintString() const
{
    std::string text;
    if (m_rare)
        for (const std::string& line : m_rare->hint)
            text += line;
    return text;
}

void RDWndBase::SetHintColor(const RDColor& color)
{
    Own().hintColor = color;
}

void RDWndBase::SetHintWidth(int width)
{
    Own().hintWidth = width;
}

void RDWndBase::RenderHintM()
{
    constexpr int64_t kBackgroundID = 1900190000;
    constexpr int kInset = 3;
    TopLayer* top = UIManager::The().GetTopLayer();
    if (!top || !m_rare || m_rare->hint.empty() || std::ranges::any_of(m_rare->tips, &WndRef::Get))
        return;
    const std::vector<std::string>& lines = m_rare->hint;

    int width = m_rare->hintWidth, lineHeight = 14;
    if (const FontInfo* font = HintFont()) {
        if (lines.size() == 1)
            width = font->GetStrWidth(lines[0]) + 4;
        lineHeight = font->GetHeight() + 2;
    }
    const int height = int(lines.size()) * lineHeight + kInset;

    // Right of the window, or left when there is no room; in its middle as far as the screen lets it.
    const RDPoint own = GetPosInScreenM();
    const RDSize size = GetSizeM();
    const int x = width + own.x + size.cx < GetDeviceWidth() ? own.x + size.cx : own.x - width;
    const int middle = own.y + size.cy / 2;
    int y = middle;
    if (middle - height / 2 >= 0)
        y -= middle + height / 2 > GetDeviceHeight() ? height : height / 2;

    const GUIAtlas* background = GUIAtlasDataPool::Instance().Get(kBackgroundID);
    top->SetHintImage(x, y, background ? Tiled(background->Width, width) : 0,
                      background ? Tiled(background->Height, height) : 0);
    top->SetHintText(x + kInset, y + kInset, lines, m_rare->hintColor, width, height);
}

// ---- Tips

void RDWndBase::SetTipFunction(std::string scriptFunction)
{
    Rare& own = Own();
    own.isHaveTip = !scriptFunction.empty();
    own.tipFunction = std::move(scriptFunction);
    own.tipInfo.clear();
}

void RDWndBase::SetTipInfo(std::string text)
{
    Rare& own = Own();
    own.isHaveTip = !text.empty();
    own.tipInfo = std::move(text);
    own.tipFunction.clear();
}

void RDWndBase::SetTipAutoRemove(bool on)
{
    Own().isTipsAutoRemove = on;
}

void RDWndBase::CreateTips()
{
    if (!m_rare || !m_rare->isHaveTip || !RDGetWndDeskTop() || std::ranges::any_of(m_rare->tips, &WndRef::Get))
        return;
    constexpr int kOrder = 2; // above the windows
    // The name is shared by all windows, so a new tip takes the place of the one before.
    auto* tip = new GUITip("GUITipBase0");
    tip->m_Owner = this;
    if (m_rare->tipFunction.empty())
        tip->SetStaticInfo(m_rare->tipInfo);
    else
        tip->SetLayoutFunction(m_rare->tipFunction);
    m_rare->tips = {tip};
    const WndRef self = tip;
    RaiseEventM(wndtips_initilize, {this, tip->GetGUIID(), {}}); // its owner says more about it
    if (!self)
        return;
    tip->LayoutText();
    if (!self)
        return;
    RDGetWndDeskTop()->SetLocalZOrder(*tip, kOrder);
    if (tip->GetPosM() != RDPoint{})
        return; // its script has put it somewhere
    // Beside the window and what it takes of the fingers around it, on the side that has more room.
    constexpr int kMostAround = 64;
    const RDPoint own = GetPosInScreenM();
    const RDSize size = tip->GetTipSize(), mine = GetSizeM();
    int around = 0;
    while (around < kMostAround && PtInWindowM(mine.cx + around, mine.cy / 2))
        ++around;
    const int left = own.x - around, right = own.x + mine.cx + around;
    const int x = GetDeviceWidth() - right >= left ? right : left - size.cx;
    tip->SetPosM(std::max(x, 0), std::clamp(own.y, 0, std::max(GetDeviceHeight() - size.cy, 0)));
}

bool RDWndBase::HasTips() const
{
    return m_rare && std::ranges::any_of(m_rare->tips, &WndRef::Get);
}

void RDWndBase::ClearTips()
{
    if (m_rare && (m_isDeleted || (m_rare->isHaveTip && m_rare->isTipsAutoRemove)))
        for (const WndRef& ref : std::exchange(m_rare->tips, {}))
            if (RDWndBase* tip = ref.Get())
                tip->CloseM();
}

void RDWndBase::ClearTips(RDWndBase& tip)
{
    if (m_rare && m_rare->isHaveTip && m_rare->isTipsAutoRemove && std::erase(m_rare->tips, WndRef(&tip)) > 0)
        tip.CloseM();
}

void RDWndBase::AddTips(RDWndBase& tip)
{
    Own().isHaveTip = true;
    m_rare->tips.emplace_back(&tip);
}

bool RDWndBase::MouseInM(uint32_t, RDPoint)
{
    CreateTips();
    return false;
}

bool RDWndBase::MouseOutM(uint32_t, RDPoint)
{
    ClearTips();
    return false;
}
