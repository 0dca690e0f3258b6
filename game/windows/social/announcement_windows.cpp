#include "game/windows/social/announcement_windows.h"

#include "game/base/not_built.h"
#include "game/gui/color_utility.h"
#include "game/gui/controls/wnd_image.h"
#include "game/gui/gui_calls.h"
#include "game/gui/text_tools.h"
#include "game/script/runtime/lua_manager.h"

#include <fmt/format.h>

#include <algorithm>

namespace {

constexpr const char* FontName = "SIMLI18";

struct {
    RefTo<SysAnnWindow> top;
    std::array<RefTo<SysAnnWindow>, 8> rows; // those further up the screen aren't always first
    RefTo<ActAnnRollWindow> centre;
} s_windows;

void Make(RDWndBase* parent)
{
    constexpr int RowTops[] = {150, 220, 185, 255, 320, 290, 360, 400};
    for (size_t i = 0; i < s_windows.rows.size(); ++i) {
        auto* row = new SysAnnWindow(fmt::format("SysAnnWindow{}", i), parent, false);
        row->SetPosM(0, RowTops[i]);
        s_windows.rows[i] = row;
    }
    s_windows.centre = new ActAnnRollWindow("ActAnnRollWindow", parent);
    s_windows.top = new SysAnnWindow("SysAnnWindow", parent, true);
}

void Place(int screenWidth)
{
    if (SysAnnWindow* top = s_windows.top.Get())
        top->SetPosM((screenWidth - SysAnnWindow::Width) / 2,
                     LuaManager::Instance().GetLuaGlobal("SysAnnYOffset", 0) + 2);
    if (ActAnnRollWindow* centre = s_windows.centre.Get())
        centre->SetPosM((screenWidth - ActAnnRollWindow::Width) / 2, 130);
    for (const RefTo<SysAnnWindow>& ref : s_windows.rows)
        if (SysAnnWindow* row = ref.Get())
            row->SetSizeM(screenWidth, SysAnnWindow::Height);
}

const bool s_isFilled = [] {
    GuiCalls::MakeAnnouncements.Fill(Make);
    GuiCalls::PlaceAnnouncements.Fill(Place);
    Announcements::RunOnTop.Fill([](const Announcement& announcement) {
        constexpr size_t Most = 3;
        if (SysAnnWindow* top = s_windows.top.Get(); top && top->GetSize() < Most)
            top->Add(announcement);
    });
    Announcements::RunAcross.Fill([](const Announcement& announcement) {
        const auto waiting = [](const RefTo<SysAnnWindow>& row) { return row ? row.Get()->GetSize() : SIZE_MAX; };
        if (SysAnnWindow* row = std::ranges::min_element(s_windows.rows, {}, waiting)->Get())
            row->Add(announcement);
    });
    Announcements::Rise.Fill([](const std::string& text) {
        if (ActAnnRollWindow* centre = s_windows.centre.Get())
            centre->AddActAnnString(text);
    });
    return true;
}();

} // namespace

// ---- Texts that run

SysAnnWindow::SysAnnWindow(const std::string& ID, RDWndBase* parent, bool isFramed) : RDWndBase(ID, parent)
{
    constexpr int FrameHeight = 32, LongestText = 2048, TextHeight = 28;
    SetSizeM(Width, Height);
    SetFlagsM(flg_wndBase_useBkBuffer);
    SetMouseEnableIN(false);
    if (isFramed) {
        auto* frame = new RDWndImage("BackImage", this, 0, 0, 0);
        frame->SetAroundImage(LuaManager::Instance().GetLuaGlobal(
            "SysAnnWindowBackImageList", "1855014000,1855014001,1855014002,1855014003,1855014004,1855014005,1855014006,"
                                         "1855014007,1855014008"));
        frame->SetSizeM(Width, FrameHeight);
    }
    const FontInfo* font = FontCfgDataPool::Instance().Get(FontName);
    m_textTop = (FrameHeight - (font ? font->GetHeight() : -1)) / 2;
    m_text = new RDWndRichEdit("TopMessageText", this, 0, m_textTop, LongestText, TextHeight);
    m_text.Get()->SetFontIDM(FontName);
    m_text.Get()->SetIsCanAutoChangeLine(false);
    if (LuaManager::Instance().GetLuaGlobal("UseSettingColor", false))
        NotBuilt("announcements in colours of their own");
    SetVisibleM(false);
}

void SysAnnWindow::Begin()
{
    const std::string& text = m_queue.front().text;
    m_offset = GetSizeM().cx;
    m_isRunning = true;
    if (RDWndRichEdit* box = m_text.Get()) {
        box->Clear();
        box->AppendString(text.find("#COLOR") != text.npos ? text : "#COLORCOLOR_RED#" + text + "#COLOREND#");
        m_textWidth = box->GetCurPosX();
    }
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
    constexpr int Step = 60;
    SetSizeM(Width, Height);
    SetMouseEnableIN(false);
    AddTimer(1, Step, [this](int) { Rise(); });
}

void ActAnnRollWindow::AddActAnnString(std::string_view text)
{
    const FontInfo* font = FontCfgDataPool::Instance().Get(FontName);
    if (!font)
        return;
    const int height = font->GetHeight();
    const auto [first, rest] = RDCutString(font, text, Width);
    std::vector<std::string_view> added{first};
    if (!rest.empty())
        added.push_back(RDCutString(font, rest, Width).first);

    if (m_lines.size() + added.size() > MostLines) {
        while (m_lines.size() + added.size() > MostLines)
            m_lines.pop_front();
        for (Line& line : m_lines)
            line.y -= int(added.size()) * height;
        Rise();
    }
    for (const std::string_view line : added) {
        int y = Height - height;
        if (!m_lines.empty() && height >= y - m_lines.back().y)
            y = m_lines.back().y + height + 1;
        m_lines.push_back({std::string(line), (Width - font->GetStrWidth(line)) / 2, y});
    }
}

void ActAnnRollWindow::Rise()
{
    constexpr int FadeOut = 20, Full = 60, FadeIn = 80, Step = 13;
    if (m_lines.empty())
        return;
    for (Line& line : m_lines) {
        --line.y;
        if (line.y < FadeOut)
            line.alpha -= Step;
        else if (line.y < Full)
            line.alpha = 255;
        else
            line.alpha = line.y < FadeIn ? std::min(line.alpha + Step, 255) : 0;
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
            part.SetFont(FontName, 0);
            part.SetOutline(true, 1, ColorUtility::COLOR_BLACK_ALPHA);
        }
        const Line& line = m_lines[i];
        part.SetText(line.text);
        part.SetColour(RDColor((ColorUtility::COLOR_GOLD.Color() & 0xffffff) | uint32_t(line.alpha) << 24));
        part.Place(line.x, line.y);
    }
}
