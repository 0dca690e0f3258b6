// The bar of the main interface with the friends whose talks are put away or have news, which blink. A tap opens one.
#pragma once

#include "game/gui/controls/wnd_button.h"
#include "game/gui/wnd_ref.h"
#include "game/stores/friend_data.h"

#include <array>
#include <string>

class FriendChatMinWnd : public RDWndBase, private FriendView {
public:
    FriendChatMinWnd(const std::string& ID, RDWndBase* parent);

private:
    void UpdateMinimized() override;
    void Scroll(int by);
    void Blink();

    RefTo<RDWndButton> m_pUpBtn, m_pDownBtn;
    std::array<RefTo<RDWndButton>, 5> m_pBtns; // from below
    int m_Offset = 0;                          // from the newest name
};
