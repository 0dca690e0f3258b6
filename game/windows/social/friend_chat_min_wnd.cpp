#include "game/windows/social/friend_chat_min_wnd.h"

#include "game/gui/controls/game_window.h"
#include "game/gui/hud.h"
#include "game/gui/window_script.h"

#include <fmt/format.h>

#include <algorithm>

HUD_PART(FriendChatMinWnd);

FriendChatMinWnd::FriendChatMinWnd(const std::string& ID, RDWndBase* parent) : RDWndBase(ID, parent)
{
    constexpr int64_t kUp = 1901300102, kDown = 1901300106, kName = 1901300008;
    ModifyWndProperty(this, WndPlaced | WndSized, {120, 280}, {70, 90});
    OpenWindowScript(*this, "FriendChatMinWnd");
    const auto make = [this](const std::string& name, int64_t image, int x, int y) {
        auto* const own = Part<RDWndButton>(name); // the script's
        return own ? own : new RDWndButton(name, this, image, x, y, RD_INT_INF, RD_INT_INF);
    };
    m_pUpBtn = make("UpBtn", kUp, 48, 0);
    m_pDownBtn = make("DownBtn", kDown, 48, 112);
    m_pUpBtn.Get()->SetOnPress([this](EventDataD&) { Scroll(1); });
    m_pDownBtn.Get()->SetOnPress([this](EventDataD&) { Scroll(-1); });
    for (size_t i = 0; i < m_pBtns.size(); ++i) {
        RDWndButton* const button = make(fmt::format("Btn_{}", i), kName, 3, 88 - 18 * int(i));
        button->SetOnPress([](EventDataD& data) {
            const std::string name = data.sender->GetTextM();
            FriendDataMgr::Instance().MiniWndDelete(name);
            FriendDataMgr::Instance().ShowFriendChatWnd(name);
        });
        m_pBtns[i] = button;
    }
    UpdateMinimized();
}

void FriendChatMinWnd::Scroll(int by)
{
    m_Offset += by;
    UpdateMinimized();
}

// More names than buttons: the newest is the lowest.
void FriendChatMinWnd::UpdateMinimized()
{
    const std::vector<std::string>& names = FriendDataMgr::Instance().GetMinimized();
    const int count = int(names.size()), places = int(m_pBtns.size());
    const bool hasMore = count > places;
    m_Offset = std::clamp(m_Offset, 0, std::max(count - places, 0));
    for (int i = 0; i < places; ++i)
        if (RDWndButton* const button = m_pBtns[size_t(i)].Get()) {
            const int index = hasMore ? count - 1 - m_Offset - i : i;
            const std::string name = index < count ? names[size_t(index)] : std::string();
            button->SetVisibleM(!name.empty());
            button->SetTextM(name);
            if (!FriendDataMgr::Instance().IsTwinkling(name))
                button->SetIsActivePageBtn(false);
        }
    for (const auto& arrow : {m_pUpBtn, m_pDownBtn})
        if (RDWndButton* const button = arrow.Get())
            button->SetVisibleM(hasMore);
    SetVisibleM(count > 0);
    constexpr int kBlink = 500; // milliseconds
    if (count > 0)
        AddTimer(kDefaultTimerID, kBlink, [this](int) { Blink(); });
    else
        DelTimer(kDefaultTimerID);
}

void FriendChatMinWnd::Blink()
{
    for (const auto& one : m_pBtns)
        if (RDWndButton* const button = one.Get(); button && FriendDataMgr::Instance().IsTwinkling(button->GetTextM()))
            button->SetIsActivePageBtn(!button->GetIsActivePageBtn());
}
