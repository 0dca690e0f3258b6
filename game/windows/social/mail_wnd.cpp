#include "game/windows/social/mail_wnd.h"

#include "game/cells/wnd_item_ctrl.h"
#include "game/data/item_tables.h"
#include "game/data/language_texts.h"
#include "game/gui/controls/wnd_edit.h"
#include "game/gui/controls/wnd_rich_edit.h"
#include "game/gui/gui_form_manager.h"
#include "game/stores/game_item_data.h"

#include <fmt/format.h>

namespace {

enum : uint8_t { kGold = 1, kIngots, kFirstThing };

const bool s_knowsMailWnd =
    GUIFormManager::Know<MailWnd>() && MailDataMgr::Show.Fill([](uint64_t id, const protocol::MAIL_BODY_INFO_64& mail) {
        GUIFormManager::Instance().ShowClass<MailWnd>();
        if (MailWnd* const window = GUIFormManager::Instance().GetClass<MailWnd>())
            window->UpdateUI(id, mail);
    });

std::string CellOf(int place)
{
    return fmt::format("ITEM{}", place);
}

} // namespace

MailWnd::MailWnd(const std::string& ID) : GameWindow(ID)
{
    Build();
    ModifyWndProperty(this, WndClosesByEsc | WndMovable);
    for (const char* const close : {"CLOSE", "CLOSE2"})
        OnChildUp(close, [this] { CloseM(); });
    OnChildUp("DELETE", [this] { Delete(); });
    OnChildUp("GETGOLD", [this] { TakeMoney("GUI_EDT_GOLD", kGold); });
    OnChildUp("GETYUANBAO", [this] { TakeMoney("GUI_EDT_YUANBAO", kIngots); });
    for (const char* const shown : {"GUI_EDT_TEXT", "GUI_EDT_SENDER", "GUI_EDT_GOLD", "GUI_EDT_YUANBAO"})
        EnableChild(shown, false);
    for (int place = 0; place < ATTACHMENT_NUM; ++place)
        if (auto* const cell = Child<RDWndItemCtrl>(CellOf(place))) {
            cell->SetItemInfo(&m_pGUIItemData[size_t(place)]);
            cell->SetWndParam(uint32_t(place));
            cell->SetOnPress([this, place](EventDataD&) { TakeThing(place); });
        }
}

void MailWnd::OnDestroy()
{
    ForgetThings();
    DoDialogClose();
    GameWindow::OnDestroy();
}

void MailWnd::ForgetThings() const
{
    for (const protocol::ITEM_INFO_64& item : m_mail.items)
        GameItemData::Instance().DelTempItem(item.guid);
}

// ---- What it shows

void MailWnd::UpdateUI(uint64_t id, const protocol::MAIL_BODY_INFO_64& mail)
{
    ForgetThings();
    m_mailID = id;
    m_mail = mail;
    if (m_mail.items.size() > ATTACHMENT_NUM)
        m_mail.items.resize(ATTACHMENT_NUM);
    Show();
}

void MailWnd::AttachmentTaken(uint64_t mail)
{
    if (mail == m_mailID)
        Show();
}

void MailWnd::Show()
{
    constexpr int kNobody = 131;
    const protocol::MAIL_HEADER_INFO* const header = MailDataMgr::Instance().GetMailHeader(m_mailID);
    if (!header)
        return;
    if (auto* const text = Child<RDWndRichEdit>("GUI_EDT_TEXT")) {
        text->Clear();
        text->AppendString(m_mail.text);
    }
    SetChildText("GUI_EDT_SENDER", header->sender.empty() || header->sender[0] == '\0'
                                       ? MultiLanguageManager::Instance().GetText(kNobody)
                                       : header->sender);
    ShowMoney("GUI_EDT_GOLD", "GETGOLD", kGold, m_mail.gold);
    ShowMoney("GUI_EDT_YUANBAO", "GETYUANBAO", kIngots, m_mail.yuanbao);
    for (int place = 0; place < ATTACHMENT_NUM; ++place) {
        ItemGUIDataCL& slot = m_pGUIItemData[size_t(place)];
        slot.ClearData();
        const bool isThere = size_t(place) < m_mail.items.size();
        ShowChild(CellOf(place), isThere);
        if (!isThere)
            continue;
        const protocol::ITEM_INFO_64& item = m_mail.items[size_t(place)];
        const ItemDB* const row = ItemDBMgr::Instance().Get(item.id);
        GameItemData::Instance().AddTempItem(item); // its tip shows all of it
        slot.ItemID = item.id;
        slot.ItemGUID = item.guid;
        slot.ImageID = row ? row->Icon : 0;
        slot.ItemCount =
            header->status & MailDataMgr::MAIL_STATUS_ATTACH(kFirstThing + uint32_t(place)) ? item.amount : 0;
        slot.Invalidate = true;
    }
}

void MailWnd::ShowMoney(const char* field, const char* button, uint32_t attachment, int amount)
{
    const protocol::MAIL_HEADER_INFO* const header = MailDataMgr::Instance().GetMailHeader(m_mailID);
    const bool waits = header->status & MailDataMgr::MAIL_STATUS_ATTACH(attachment);
    SetChildText(field, std::to_string(waits ? amount : 0));
    EnableChild(button, waits);
}

// ---- What is taken out

void MailWnd::TakeMoney(const char* field, uint8_t attachment) const
{
    if (const auto* const amount = Child<RDWndEdit>(field); !amount || amount->GetInt() > 0)
        MailDataMgr::TakeAttachment(m_mailID, attachment);
}

void MailWnd::TakeThing(int place) const
{
    if (m_pGUIItemData[size_t(place)].ItemCount != 0)
        MailDataMgr::TakeAttachment(m_mailID, uint8_t(kFirstThing + place));
}

void MailWnd::Delete()
{
    MailDataMgr::Instance().DeleteMail(m_mailID);
    if (GUIFormManager::Instance().GetByName("MailListWnd"))
        MailDataMgr::Instance().RefreshMails(0);
    CloseM();
}
