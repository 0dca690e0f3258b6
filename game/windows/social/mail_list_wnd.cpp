#include "game/windows/social/mail_list_wnd.h"

#include "game/data/language_texts.h"
#include "game/gui/controls/message_box.h"
#include "game/gui/controls/wnd_button.h"
#include "game/gui/controls/wnd_list_box.h"
#include "game/gui/gui_form_manager.h"
#include "game/gui/text_tools.h"

#include <fmt/format.h>

#include <algorithm>

namespace {

const bool s_knowsMailListWnd = GUIFormManager::Know<MailListWnd>();

constexpr const char* kList = "GUI_LIST_MAIL";

} // namespace

MailListWnd::MailListWnd(const std::string& ID) : GameWindow(ID)
{
    constexpr int kDeleteOne = 133, kDeleteAll = 132;
    constexpr int kColumns[] = {0, 50, 185, 274};
    Build();
    ModifyWndProperty(this, WndPlaced | WndClosesByEsc | WndMovable, {108, 80});
    if (auto* const kind = Part<RDWndButton>("GUI_1"))
        kind->SetIsActivePageBtn(true);
    for (const char* const close : {"CLOSE", "GUI_CLOSE"})
        OnChildUp(close, [this] { CloseM(); });
    OnChildUp("GUI_OPEN", [this] { Open(); });
    OnChildUp("GUI_DELETE", [this] {
        if (const uint64_t mail = ChosenMail())
            AskToDelete(kDeleteOne, {mail});
    });
    OnChildUp("GUI_DELALL", [this] { AskToDelete(kDeleteAll, m_vecMailID); });
    OnChildUp("GUI_PREV", [this] { TurnPage(-1); });
    OnChildUp("GUI_NEXT", [this] { TurnPage(1); });
    for (const char* const button : {"GUI_PREV", "GUI_NEXT"})
        EnableChild(button, false);
    if (auto* const list = Child<RDWndListBox>(kList)) {
        if (list->GetColumnNum() != int(std::size(kColumns))) { // the layout hasn't placed them
            list->SetColumnNum(int(std::size(kColumns)));
            for (int column = 0; column < int(std::size(kColumns)); ++column)
                list->SetColumnPos(column, kColumns[column]);
            list->SetOffsetY(15);
        }
        list->SetOnLButtonDbClick([this](EventDataD&) { Open(); });
        list->TakeTouches();
    }
    if (RDWndBase* const page = FindChildM("GUI_PAGE")) {
        page->SetEnableM(false);
        page->AddFlagsM(flg_dlgEdit_textInCenter);
    }
}

void MailListWnd::UpdateUI(const Mails& mails)
{
    constexpr const char *kFromSystem = "系统", *kFromPlayer = "玩家";
    const int count = int(mails.Size()), pages = std::max((count + MAIL_NUM_PER_PAGE - 1) / MAIL_NUM_PER_PAGE, 1);
    m_page = std::clamp(m_page, 0, pages - 1);
    EnableChild("GUI_PREV", m_page > 0);
    EnableChild("GUI_NEXT", m_page < pages - 1);
    SetChildText("GUI_PAGE", fmt::format("{}/{}", m_page + 1, pages));
    auto* const list = Child<RDWndListBox>(kList);
    if (list)
        list->Clear();
    m_vecMailID.clear();
    const int newest = count - 1 - m_page * MAIL_NUM_PER_PAGE;
    for (int i = newest; i >= 0 && i > newest - MAIL_NUM_PER_PAGE; --i) {
        const auto& [id, mail] = mails.Entries()[size_t(i)];
        m_vecMailID.push_back(id);
        const bool isUnread = mail.status & MailDataMgr::MAIL_STATUS_UNREAD;
        const RDColor colour = isUnread ? RDColor(121, 255, 53, 255) : RDColor(255, 255, 255, 255);
        if (list)
            for (const std::string& cell :
                 {std::string(mail.type ? kFromPlayer : kFromSystem), mail.sender,
                  GetTimeStrWithFormat(mail.send_time, "%Y-%m-%d"), GetTimeDesc(mail.left_time)})
                list->ListAddString(cell, colour);
    }
}

// The list comes anew with the server's answer.
void MailListWnd::TurnPage(int by)
{
    m_page = std::max(m_page + by, 0);
    MailDataMgr::Instance().RefreshMails(0);
}

uint64_t MailListWnd::ChosenMail() const
{
    const auto* const list = Child<RDWndListBox>(kList);
    const int row = list ? list->GetCurSel().y : -1;
    return row >= 0 && size_t(row) < m_vecMailID.size() ? m_vecMailID[size_t(row)] : 0;
}

void MailListWnd::Open() const
{
    if (const uint64_t mail = ChosenMail())
        MailDataMgr::Instance().OpenMail(mail);
}

// The letters that are there now, whatever arrives before he answers.
void MailListWnd::AskToDelete(int question, std::vector<uint64_t> mails)
{
    MessageBox::Ask(MultiLanguageManager::Instance().GetText(question),
                    [mails = std::move(mails)] {
                        for (const uint64_t mail : mails)
                            MailDataMgr::Instance().DeleteMail(mail);
                        MailDataMgr::Instance().RefreshMails(0);
                    },
                    {});
}
