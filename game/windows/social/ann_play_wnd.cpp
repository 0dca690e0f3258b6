#include "game/windows/social/ann_play_wnd.h"

#include "game/base/timer_manager.h"
#include "game/gui/color_utility.h"
#include "game/gui/controls/wnd_button.h"
#include "game/gui/controls/wnd_edit.h"
#include "game/gui/hud.h"
#include "game/stores/ann_play_data_mgr.h"

#include <algorithm>

namespace {

HUD_PART(AnnPlayWnd);
HUD_PART(AnnReplayWnd);

using Item = AnnPlayItemD;
using Play = AnnPlayWndD;

// Only its links take presses; the scroll gets the others.
struct AnnPlayRichEdit : RDWndRichEdit {
    using RDWndRichEdit::RDWndRichEdit;
    bool PtInWindowM(int x, int y) override { return RDWndRichEdit::PtInWindowM(x, y) && HasPieceAt({x, y}); }
};

AnnPlayDataMgr& Data()
{
    return AnnPlayDataMgr::Instance();
}

} // namespace

AnnPlayWnd::AnnPlayWnd(const std::string& ID, RDWndBase* parent) : GameWindow(ID, parent)
{
    constexpr int kLongestTitle = 16;
    Build();
    // The last digit of the scroll's picture says how many there are.
    m_scroll = Child<RDWndImage>("GUI_2");
    if (RDWndImage* scroll = m_scroll.Get()) {
        m_BackImageMax = int(scroll->GetImageID() % 10);
        m_BackImageID = scroll->GetImageID() - m_BackImageMax;
        scroll->SetOnLButtonDown([this](EventDataD&) { AnnPlayReset(false); });
    }
    if (auto* title = Part<RDWndEdit>("TitleEdit")) {
        m_title = title;
        title->AddFlagsM(flg_dlgEdit_textInCenter | flg_dlgEdit_textInMid);
        title->SetTextColorM(ColorUtility::COLOR_GOLD.Color());
        title->SetFontIDM("SIMLI");
        title->SetEnableM(false);
        title->SetCanRevMsg(false);
        title->SetMaxCharNum(kLongestTitle);
    }
    if (RDWndBase* place = FindChildM("AnnDescRichEdit")) {
        const RDPoint pos = place->GetPosM();
        const RDSize size = place->GetSizeM();
        auto* text = new AnnPlayRichEdit("AnnDescRichEdit", this, pos.x, pos.y, size.cx, size.cy); // closes the other
        text->SetFlagsM(flg_wndBase_useBkBuffer);
        text->SetEditEnable(false);
        text->SetOnLButtonDown([this, text](EventDataD&) {
            RDWndRichEdit::OnRichEditDown(*text, this);
            AnnPlayReset(true);
        });
        m_text = text;
    }
    SetVisibleM(false);
    if (Data().m_PlayStatus.StaticEndTime != 0)
        Begin(); // the interface was made anew in the middle of it
    AddTimer(Fading, 20, [this](int timer) { DoPlay(timer); });
    AddTimer(Rolling, 50, [this](int timer) { DoPlay(timer); });
}

void AnnPlayWnd::DoPlay(int timer)
{
    AnnPlayDataMgr& data = Data();
    Item& last = data.m_LastItem;
    Play& play = data.m_PlayStatus;
    if (data.m_ActAnnQueue.empty() && last.Replay != Item::Replay_Replaying)
        return SetVisibleM(false);
    if (timer == Fading && play.Status == Play::AnnPlay_Appear && play.Alpha == 0) {
        if (data.m_ActAnnQueue.empty()) {
            play.ToClearLastItem = true; // it was asked for once more
        } else if (last.Replay != Item::Replay_Replaying) {
            last = std::move(data.m_ActAnnQueue.front());
            data.m_ActAnnQueue.pop_front();
            last.Replay = Item::Replay_Replaying;
        }
    }
    if (!data.m_ActAnnQueue.empty())
        play.ToClearLastItem = false;
    if (last.Replay != Item::Replay_Replaying)
        return;
    SetVisibleM(true);
    const bool isOver = PlayAnnItem(timer);
    ShowScroll();
    if (!isOver)
        return;
    if (std::exchange(play.ToClearLastItem, false))
        last = {};
    else
        last.Replay = Item::Replay_WaitReplay;
}

bool AnnPlayWnd::PlayAnnItem(int timer)
{
    constexpr int kStep = 16, kFull = 255;
    Play& play = Data().m_PlayStatus;
    const uint32_t now = TimerManager::Instance().g_curTime;
    if (timer == Fading && play.Status == Play::AnnPlay_Appear) {
        if (play.Alpha < kFull) {
            play.Alpha = std::min(play.Alpha + kStep, kFull);
        } else {
            play.Status = Play::AnnPlay_ScrollOut;
            play.StaticEndTime = now + uint32_t(Data().m_LastItem.TimeOut);
            Begin();
        }
    } else if (timer == Rolling && play.Status == Play::AnnPlay_ScrollOut) {
        play.BackImageIdx = std::min(play.BackImageIdx + 1, m_BackImageMax);
        if (play.BackImageIdx < m_BackImageMax)
            return false;
        const bool isRead = int32_t(now - play.StaticEndTime) > 0;
        ShowWords(!isRead);
        if (isRead) {
            play.Status = Play::AnnPlay_ScrollIn;
            play.StaticEndTime = 0;
        }
    } else if (timer == Rolling && play.Status == Play::AnnPlay_ScrollIn) {
        if (play.BackImageIdx <= 1)
            play.Status = Play::AnnPlay_Disappear;
        play.BackImageIdx = std::max(play.BackImageIdx - 1, 1);
    } else if (timer == Fading && play.Status == Play::AnnPlay_Disappear) {
        if (play.Alpha == 0) {
            play.Status = Play::AnnPlay_Appear;
            play.BackImageIdx = 1;
            return true;
        }
        play.Alpha = std::max(play.Alpha - kStep, 0);
    }
    return false;
}

void AnnPlayWnd::Begin()
{
    if (RDWndBase* title = m_title.Get())
        title->SetTextM(Data().m_LastItem.Title);
    if (RDWndRichEdit* text = m_text.Get()) {
        text->Clear();
        text->SetDefaultTextColor(ColorUtility::COLOR_WHITE.Color());
        text->AppendString(Data().m_LastItem.Desc);
    }
    ShowWords(false);
}

void AnnPlayWnd::ShowWords(bool on)
{
    for (RDWndBase* words : {m_title.Get(), static_cast<RDWndBase*>(m_text.Get())})
        if (words && words->GetVisibleM() != on)
            words->SetVisibleM(on);
}

// While it is rolled up it comes and goes.
void AnnPlayWnd::ShowScroll()
{
    const Play& play = Data().m_PlayStatus;
    if (RDWndImage* scroll = m_scroll.Get(); scroll && m_BackImageID != 0) {
        scroll->SetImageID(m_BackImageID + play.BackImageIdx);
        scroll->SetImageAlpha(play.BackImageIdx == 1 ? play.Alpha : 255);
    }
}

// Ends it at once, for good or to be asked for again.
void AnnPlayWnd::AnnPlayReset(bool forget)
{
    Play& play = Data().m_PlayStatus;
    if (!GetVisibleM())
        return;
    play.ToClearLastItem |= forget;
    play.Alpha = 0;
    play.Status = Play::AnnPlay_Disappear;
    DoPlay(Fading);
    play.StaticEndTime = 0;
    ShowWords(false);
    SetVisibleM(false);
}

// ---- AnnReplayWnd

AnnReplayWnd::AnnReplayWnd(const std::string& ID, RDWndBase* parent) : GameWindow(ID, parent)
{
    constexpr int kPictures = 6;
    Build();
    if (const RDWndBase* place = FindChildM("AnnReplayBtn")) {
        const RDSize size = place->GetSizeM();
        auto* button = new RDWndAniButton("AnnReplayBtnEx", this, place->GetImageID(), place->GetPosM().x,
                                          place->GetPosM().y, size.cx, size.cy);
        button->SetImageCount(kPictures);
        button->SetOnPress([](EventDataD&) { AnnPlayDataMgr::Instance().PlayAgain(); });
        ShowChild("AnnReplayBtn", false);
    }
    SetVisibleM(false);
}

void AnnReplayWnd::UpDatedataM()
{
    const bool isWanted = Data().HasLastItem() && Data().m_ActAnnQueue.empty();
    if (GetVisibleM() != isWanted)
        SetVisibleM(isWanted);
    GameWindow::UpDatedataM();
}
