// The player's mailbox, ten letters to a page, the newest first.
#pragma once

#include "game/gui/controls/game_window.h"
#include "game/stores/mail_data.h"

#include <cstdint>
#include <vector>

class MailListWnd : public GameWindow, private MailView {
public:
    explicit MailListWnd(const std::string& ID);

private:
    static constexpr int MAIL_NUM_PER_PAGE = 10;

    void UpdateUI(const Mails& mails) override;
    void MailCame() override { MailDataMgr::Instance().RefreshMails(0); }
    void TurnPage(int by);
    uint64_t ChosenMail() const; // 0 is none
    void Open() const;
    static void AskToDelete(int question, std::vector<uint64_t> mails);

    std::vector<uint64_t> m_vecMailID; // of the rows
    int m_page = 0;
};
