// One letter: what it says, and what lies in it. Money and things change hands with the server's answer.
#pragma once

#include "game/gui/controls/game_window.h"
#include "game/gui/item_gui_data.h"
#include "game/stores/mail_data.h"

#include <array>
#include <cstdint>

class MailWnd : public GameWindow, private MailView {
public:
    static constexpr int ATTACHMENT_NUM = 5; // things

    explicit MailWnd(const std::string& ID);
    void UpdateUI(uint64_t id, const protocol::MAIL_BODY_INFO_64& mail);

protected:
    void OnDestroy() override;

private:
    void AttachmentTaken(uint64_t mail) override;
    void Show();
    void ShowMoney(const char* field, const char* button, uint32_t attachment, int amount);
    void TakeMoney(const char* field, uint8_t attachment) const;
    void TakeThing(int place) const;
    void ForgetThings() const;
    void Delete();

    uint64_t m_mailID = 0; // 0 before the first one
    protocol::MAIL_BODY_INFO_64 m_mail;
    std::array<ItemGUIDataCL, ATTACHMENT_NUM> m_pGUIItemData;
};
