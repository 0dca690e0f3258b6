#include "game/windows/main/sys_msg_window.h"

#include "game/base/timer_manager.h"
#include "game/gui/controls/wnd_rich_edit.h"
#include "game/gui/hud.h"
#include "game/lua/script_api.h"
#include "game/session/cloud_mode.h"
#include "game/stores/announcements.h"
#include "game/stores/prompts.h"

#include "common/type_name.h"

#include <fmt/format.h>

#include <algorithm>

HUD_PART(SysMsgWindow);
HUD_PART(SysMsgWindow2);

namespace {

constexpr size_t kFullLines = 4, kMostWaiting = kFullLines + 5;
constexpr int kHoldMs = 3000, kLifeMs = 5000, kStaggerMs = 300, kStep = 3;

// The hold of a line may begin a little later than now.
int HeldFor(const SysMsgRec& line)
{
    return int(TimerManager::Instance().g_curTime - line.AddTickCount);
}

template <class Window>
void Tell(const std::string& text)
{
    if (auto* const lines = Hud::Find<Window>(common::ShortTypeName(typeid(Window))))
        lines->AddContent(text);
}

void TellOnce(const std::string& text)
{
    if (auto* const lines = Hud::Find<SysMsgWindow>("SysMsgWindow"))
        lines->AddOnce(text);
}

const bool s_tells = Prompts::AddSysMsg.Fill(TellOnce) && Announcements::AddLine.Fill(Tell<SysMsgWindow>);

const ClMembers s_members = {
    Member("AddSystemMessage",
           [](std::string action, uint32_t actionColour, std::string name, uint32_t nameColour, std::string number,
              uint32_t numberColour) {
               SysMsgRec line;
               line.action = {std::move(action), RDColor(actionColour)};
               line.name = {std::move(name), RDColor(nameColour)};
               line.number = {std::move(number), RDColor(numberColour)};
               if (auto* const lines = Hud::Find<SysMsgWindow>("SysMsgWindow"))
                   lines->AddContent(std::move(line));
           }),
    Member("AddSystemMessage2", [](const std::string& text) { Tell<SysMsgWindow2>(text); }),
};

} // namespace

bool SysMsgRec::IsAlive() const
{
    return HeldFor(*this) <= kLifeMs && m_AlphaData > 0;
}

void SysMsgRec::Updata(size_t shownLines)
{
    if (HeldFor(*this) > kHoldMs || m_LineIndex >= int(kFullLines))
        m_AlphaData -= shownLines < kFullLines ? 25 : 50;
}

// ---- The lines

void SysMsgLines::AddContent(SysMsgRec line)
{
    if (CloudMode::CloudUnRenderImages)
        return;
    line.AddTickCount = TimerManager::Instance().g_curTime;
    m_MessgeList.push_back(std::move(line));
    if (m_MessgeList.size() > kMostWaiting)
        m_MessgeList.pop_front();
}

void SysMsgLines::AddContent(std::string text)
{
    SysMsgRec line;
    line.action = {std::move(text), RDColor(2, 195, 80, 255)};
    AddContent(std::move(line));
}

void SysMsgLines::AddOnce(std::string text)
{
    const auto says = [&](const SysMsgRec& line) {
        return line.action.text == text && line.name.text.empty() && line.number.text.empty();
    };
    if (std::ranges::any_of(m_MessgeList, says))
        return;
    for (SysMsgRec& line : m_DrawMessgeList)
        if (says(line) && line.m_AlphaData == 255) {
            line.AddTickCount = TimerManager::Instance().g_curTime;
            return;
        }
    AddContent(std::move(text));
}

void SysMsgLines::UpDatedataM()
{
    const uint32_t now = TimerManager::Instance().g_curTime;
    const size_t waiting = m_MessgeList.size();
    const uint32_t pause = waiting < 3 ? 300 : waiting < 6 ? 200 : 100;
    if (m_isMoving)
        Move();
    else if (waiting > 0 && now - m_IdleStartTick > pause)
        m_isMoving = true;
    RDWndBase::UpDatedataM();
}

// Up by one line; then the next one stands in its place, and all that are still clear are held anew.
void SysMsgLines::Move()
{
    m_MoveDis -= kStep;
    if (m_MoveDis > -kLineHeight)
        return;
    m_isMoving = false;
    m_MoveDis = 0;
    const uint32_t now = m_IdleStartTick = TimerManager::Instance().g_curTime;
    if (!m_MessgeList.empty()) {
        m_DrawMessgeList.push_back(std::move(m_MessgeList.front()));
        m_MessgeList.pop_front();
    }
    for (uint32_t i = 0; SysMsgRec & line : m_DrawMessgeList) {
        if (line.m_AlphaData == 255)
            line.AddTickCount = now + kStaggerMs * i;
        ++i;
    }
}

void SysMsgLines::Fade()
{
    for (SysMsgRec& line : m_DrawMessgeList)
        line.Updata(m_DrawMessgeList.size());
    std::erase_if(m_DrawMessgeList, [](const SysMsgRec& line) { return !line.IsAlive(); });
    for (size_t i = 0; i < m_DrawMessgeList.size(); ++i)
        m_DrawMessgeList[i].m_LineIndex = int(m_DrawMessgeList.size() - 1 - i);
}

// ---- SysMsgWindow

SysMsgWindow::SysMsgWindow(const std::string& ID, RDWndBase* parent) : SysMsgLines(ID, parent)
{
    SetCanRevMsg(false);
}

bool SysMsgWindow::DrawM()
{
    constexpr int kBetween = 10;
    if (CloudMode::CloudUnRenderImages)
        return false;
    Fade();
    int width = 0;
    for (size_t i = 0; i < m_texts.size(); ++i) {
        const SysMsgRec* line = i < m_DrawMessgeList.size() ? &m_DrawMessgeList[i] : nullptr;
        if (!line && !m_texts[i][0])
            break;
        const SysMsgRec::Piece none;
        const SysMsgRec::Piece* const pieces[] = {line ? &line->action : &none, line ? &line->name : &none,
                                                  line ? &line->number : &none};
        int x = 0;
        for (size_t piece = 0; piece < std::size(pieces); ++piece) {
            TextPart& text = m_texts[i][piece];
            if (!text)
                text.Create("SysMsgRec", *ChildTransform);
            text.SetText(pieces[piece]->text);
            if (pieces[piece]->text.empty())
                continue;
            RDColor colour = pieces[piece]->colour;
            const glm::vec4& full = colour.GetColor();
            colour.SetColor(full.r, full.g, full.b, float(std::max(line->m_AlphaData, 0)) / 255);
            text.SetFont("system", 0);
            text.SetColour(colour);
            text.SetOutline(true, 1, RDColor(0xff000000));
            text.Place(x, TopOf(i));
            x += text.Width() + kBetween;
        }
        width = std::max(width, x);
    }
    if (RDWndBase* const back = FindChildM("Back")) {
        constexpr int kAround = 14;
        const int lines = int(m_DrawMessgeList.size()), top = lines > 0 ? TopOf(0) : 0;
        if (back->GetVisibleM() != (lines > 0))
            back->SetVisibleM(lines > 0);
        back->SetPosM(-kAround, top - kAround / 2);
        back->SetSizeM(width - kBetween + kAround * 2, lines * kLineHeight + kAround);
        if (back->transform)
            back->transform->Owner().SetSiblingIndex(0);
    }
    return RDWndBase::DrawM();
}

// ---- SysMsgWindow2

SysMsgWindow2::SysMsgWindow2(const std::string& ID, RDWndBase* parent) : SysMsgLines(ID, parent)
{
    SetCanRevMsg(false);
}

bool SysMsgWindow2::DrawM()
{
    Fade(), Fade(); // twice as fast as the plain ones
    m_written.resize(std::max(m_written.size(), m_DrawMessgeList.size()));
    for (size_t i = 0; i < m_written.size(); ++i) {
        const std::string ID = fmt::format("RichEditChild{}", i + 1);
        auto* text = Part<RDWndRichEdit>(ID);
        const bool isUsed = i < m_DrawMessgeList.size();
        if (!text && isUsed)
            text = new RDWndRichEdit(ID, this, 0, 0, 800, 22);
        if (text && text->GetVisibleM() != isUsed)
            text->SetVisibleM(isUsed);
        if (!isUsed)
            continue;
        if (const std::string& words = m_DrawMessgeList[i].action.text; m_written[i] != words) {
            m_written[i] = words;
            text->Clear();
            text->AppendString(words);
        }
        text->SetPosM(0, TopOf(i));
    }
    return RDWndBase::DrawM();
}
