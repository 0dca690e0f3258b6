#include "game/gui/controls/progress_bar.h"

#include "game/base/timer_manager.h"
#include "game/gui/controls/game_window.h"
#include "game/gui/controls/wnd_rich_edit.h"
#include "game/gui/rd_canvas.h"
#include "game/gui/ui_manager.h"
#include "game/lua/lua_gui_manager.h"

#include <algorithm>

ProgressBar::ProgressBar(std::string ID) : RDWndBase(std::move(ID), UIManager::The().GetDeskTopM())
{
    OpenWindowScript(*this, "ProgressBar");
    CalSize();
    for (const char* text : {"Edit", "ProgressText"})
        if (RDWndBase* child = FindChildM(text)) {
            child->SetEnableM(false);
            child->SetFlagsM(flg_dlgEdit_textInCenter);
        }
}

void ProgressBar::StartProgess(uint32_t milliseconds)
{
    m_ProgressStartTime = TimerManager::Instance().g_curTime;
    m_ProgressTime = milliseconds;
}

void ProgressBar::UpDatedataM()
{
    const uint32_t elapsed = TimerManager::Instance().g_curTime - m_ProgressStartTime;
    const float rate = elapsed < m_ProgressTime ? float(elapsed) / float(m_ProgressTime) : 1;
    if (auto* bar = Part<RDWndImage>("RateImage"))
        bar->SetDrawRect(0, rate, 0, 1);
    if (const int percent = int(rate * 100); std::exchange(m_percent, percent) != percent)
        SetChildText("Edit", std::to_string(percent) + "%");
    RDWndBase::UpDatedataM();
}

ProgressBarBox::ProgressBarBox(std::string ID, RDWndBase* parent) : RDWndBase(std::move(ID), parent)
{
    if (!LuaGUIManager::Instance().GetLayOut("ProgressBarBox").empty())
        LoadLayOut(GetIDM());
    else
        OpenWindowScript(*this, "ProgressBarBox");
    CalSize();
    EnableChild("ProgressEdit", false);
    if (auto* text = Part<RDWndRichEdit>("BoxEdit"))
        text->SetEditEnable(false);
    SetPosM(GetDeviceWidth() / 2 - m_UISize.cx / 2, GetDeviceHeight() / 2 - m_UISize.cy / 2);
    UIManager::The().PushPopUpDialogM(*this);
}

void ProgressBarBox::StartProgress()
{
    m_StartProgressTime = TimerManager::Instance().g_curTime;
}

void ProgressBarBox::SetBarText(const std::string& text)
{
    if (auto* edit = Part<RDWndRichEdit>("BoxEdit"))
        edit->AppendString(text);
}

void ProgressBarBox::OnDestroy()
{
    UIManager::The().PopPopUpDialogM(*this);
    RDWndBase::OnDestroy();
}
