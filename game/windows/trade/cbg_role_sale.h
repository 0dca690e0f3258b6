// The player's own role goes on sale in the treasure house: the price is checked, then whether he is the one whom the
// account belongs to. What comes of each step the scripts show.
#pragma once

#include "game/gui/wnd_base.h"
#include "game/protocol/real_name_messages.h"
#include "game/protocol/treasure_house_messages.h"

#include <deque>
#include <functional>
#include <string>
#include <string_view>

class CbgRoleSale {
public:
    // In the window's controls, while that page is looked at.
    CbgRoleSale(RDWndBase& window, std::function<bool()> isOpen);

    void Enter();
    void ForgetChecks() { m_asked.clear(); } // whose answers won't come any more

    void OnAnswer(const protocol::RefreshCBGTicketAck& ack);
    void OnAnswer(const protocol::GetCurrentLoginInfosAck& ack);
    void OnAnswer(const protocol::RoleOnPreCheckAck& ack);
    void OnAnswer(const protocol::SendVerifyCodeAck& ack);
    void OnAnswer(const protocol::CheckVerifyCodeAck& ack);
    void OnAnswer(const protocol::CangBaoGeSellRoleAck& ack);

private:
    void CheckPrice();
    void SendCode() const;
    void Submit();
    void ShowRoleVerifyWnd(bool on);

    RDWndBase& m_window;
    const std::function<bool()> m_isOpen;
    std::string m_IdCardNumber, m_PhoneNumber; // secret
    std::deque<protocol::i32> m_asked;         // prices whose check is under way, in hundredths
    protocol::u32 m_price = 0;                 // that was found good
};
