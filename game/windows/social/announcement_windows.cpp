#include "game/windows/social/announcement_windows.h"

#include "game/gui/color_utility.h"
#include "game/gui/controls/wnd_image.h"
#include "game/gui/gui_form_manager.h"
#include "game/gui/hud.h"
#include "game/gui/text_tools.h"
#include "game/lua/lua_manager.h"

#include <fmt/format.h>

#include <algorithm>

namespace {

HUD_PART(SysAnnWindow);
HUD_PART(DanmakuWindow);
HUD_PART(ActAnnRollWindow);

constexpr const char* kFontName = "SIMLI18";
constexpr int kFrameHeight = 32;

void RunOnTop(const Announcement& announcement)
{
    constexpr size_t kMost = 3;
    if (auto* top = Hud::Find<SysAnnWindow>("SysAnnWindow"); top && top->GetSize() < kMost)
        top->Add(announcement);
}

// Where the fewest wait.
void RunAcross(const Announcement& announcement)
{
    SysAnnWindow* emptiest = nullptr;
    for (int i = 0; i < DanmakuWindow::kRows; ++i)
        if (auto* row = Hud::Find<SysAnnWindow>(fmt::format("SysAnnWindow{}", i));
            row && (!emptiest || row->GetSize() < emptiest->GetSize()))
            emptiest = row;
    if (emptiest)
        emptiest->Add(announcement);
}

const bool s_isFilled = Announcements::RunOnTop.Fill(RunOnTop) && Announcements::RunAcross.Fill(RunAcross) &&
                        Announcements::Rise.Fill([](const std::string& text) {
                            if (auto* centre = Hud::Find<ActAnnRollWindow>("ActAnnRollWindow"))
                                centre->AddActAnnString(text);
                        });

} // namespace

// ---- Texts that run

SysAnnWindow::SysAnnWindow(const std::string& ID, RDWndBase* parent) : SysAnnWindow(ID, parent, kWidth)
{
    auto* frame = new RDWndImage("BackImage", this, 0, 0, 0);
    const std::string rows = LuaManager::Instance().GetLuaGlobal(
        "SysAnnWindowBackImageList", "1855014000,1855014001,1855014002,1855014003,1855014004,1855014005,1855014006,"
                                     "1855014007,1855014008");
    if (const std::vector<int64_t> id = SplitImageIDFromStr(rows, ','); id.size() == 9)
        frame->SetAroundImage(id[0], id[2], id[6], id[8], id[4], id[1], id[7], id[3], id[5]);
    frame->SetSizeM(kWidth, kFrameHeight);
    BringChildBottom("BackImage");
}

SysAnnWindow::SysAnnWindow(const std::string& ID, RDWndBase* parent, int width)
    : RDWndBase(ID, parent), m_UseSettingColor(LuaManager::Instance().GetLuaGlobal("UseSettingColor", false))
{
    constexpr int kLongestText = 2048, kTextHeight = 28;
    SetSizeM(width, kHeight);
    SetFlagsM(flg_wndBase_useBkBuffer);
    SetMouseEnableIN(false);
    const FontInfo* font = FontCfgDataPool::Instance().Get(kFontName);
    m_textTop = (kFrameHeight - (font ? font->GetHeight() : -1)) / 2;
    m_text = new RDWndRichEdit("TopMessageText", this, 0, m_textTop, kLongestText, kTextHeight);
    m_text.Get()->SetFontIDM(kFontName);
    m_text.Get()->SetIsCanAutoChangeLine(false);
    SetVisibleM(false);
}

void SysAnnWindow::Begin()
{
    const Announcement& current = m_queue.front();
    m_offset = GetSizeM().cx;
    m_isRunning = true;
    RDWndRichEdit* box = m_text.Get();
    if (!box)
        return;
    box->Clear();
    if (m_UseSettingColor) {
        const RDColor text = box->GetCurColor(), fill = box->GetFillBackColor();
        box->SetCurColor(GUIFormManager::Instance().GetColor(current.foreground));
        box->SetFillBackColor(GUIFormManager::Instance().GetColor(current.background));
        box->AppendString(current.text);
        box->SetCurColor(text);
        box->SetFillBackColor(fill);
    } else {
        const bool hasColour = current.text.find("#COLOR") != current.text.npos;
        box->AppendString(hasColour ? current.text : "#COLORCOLOR_RED#" + current.text + "#COLOREND#");
    }
    m_textWidth = box->GetCurPosX();
}

void SysAnnWindow::UpDatedataM()
{
    if (!m_queue.empty()) {
        SetVisibleM(true);
        if (!m_isRunning)
            Begin();
        Announcement& current = m_queue.front();
        m_offset -= current.speed;
        if (m_offset < -m_textWidth) {
            m_offset = GetSizeM().cx;
            if (--current.passes == 0) {
                m_queue.pop_front();
                m_isRunning = false;
                SetVisibleM(false);
            }
        }
        if (RDWndRichEdit* box = m_text.Get())
            box->SetPosM(m_offset, m_textTop);
    }
    RDWndBase::UpDatedataM();
}

// ---- Lines that rise

ActAnnRollWindow::ActAnnRollWindow(const std::string& ID, RDWndBase* parent) : RDWndBase(ID, parent)
{
    constexpr int kStep = 60;
    SetSizeM(kWidth, kHeight);
    SetMouseEnableIN(false);
    AddTimer(1, kStep, [this](int) { Rise(); });
}

void ActAnnRollWindow::AddActAnnString(std::string_view text)
{
    const FontInfo* font = FontCfgDataPool::Instance().Get(kFontName);
    if (!font)
        return;
    const int height = font->GetHeight();
    const size_t first = font->GetFittingLength(text, kWidth); // breaks at words would lose more of a long text
    std::vector<std::string_view> added{text.substr(0, first)};
    if (const std::string_view rest = text.substr(first); !rest.empty())
        added.push_back(rest.substr(0, font->GetFittingLength(rest, kWidth)));

    if (m_lines.size() + added.size() > kMostLines) {
        while (m_lines.size() + added.size() > kMostLines)
            m_lines.pop_front();
        for (Line& line : m_lines)
            line.y -= int(added.size()) * height;
        Rise();
    }
    for (const std::string_view line : added) {
        int y = kHeight - height;
        if (!m_lines.empty() && height >= y - m_lines.back().y)
            y = m_lines.back().y + height + 1;
        m_lines.push_back({std::string(line), (kWidth - font->GetStrWidth(line)) / 2, y});
    }
}

void ActAnnRollWindow::Rise()
{
    constexpr int kFadeOut = 20, kFull = 60, kFadeIn = 80, kStep = 13;
    if (m_lines.empty())
        return;
    for (Line& line : m_lines) {
        --line.y;
        if (line.y < kFadeOut)
            line.alpha -= kStep;
        else if (line.y < kFull)
            line.alpha = 255;
        else
            line.alpha = line.y < kFadeIn ? std::min(line.alpha + kStep, 255) : 0;
    }
    std::erase_if(m_lines, [](const Line& line) { return line.y <= 0 || line.alpha < 0; });
    Show();
}

void ActAnnRollWindow::Show()
{
    if (!ComponentTransform)
        return;
    for (size_t i = 0; i < m_parts.size(); ++i) {
        TextPart& part = m_parts[i];
        if (i >= m_lines.size()) {
            part.SetText({});
            continue;
        }
        if (!part) {
            part.Create("Line", *ComponentTransform);
            part.SetFont(kFontName, 0);
            part.SetOutline(true, 1, ColorUtility::COLOR_BLACK_ALPHA);
        }
        const Line& line = m_lines[i];
        part.SetText(line.text);
        part.SetColour(RDColor((ColorUtility::COLOR_GOLD.Color() & 0xffffff) | uint32_t(line.alpha) << 24));
        part.Place(line.x, line.y);
    }
}
