#include "game/stores/mail_data.h"

#include "game/gui/text_tools.h"
#include "game/lua/game_gui_data_bridge.h"
#include "game/net/net_module.h"

using namespace protocol;

namespace {

template <class Message>
void Send(const Message& message)
{
    if (NetModule* const net = Modules::Net())
        net->Send(message);
}

} // namespace

MailDataMgr::MailDataMgr()
    : m_DisableDeleteNonEmptyMail(LuaManager::Instance().GetLuaGlobal("DisableDeleteNonEmptyMail", false))
{
}

const MAIL_HEADER_INFO* MailDataMgr::GetMailHeader(uint64_t id) const
{
    const MAIL_HEADER_INFO* const mail = m_mapSysMails.Find(id);
    return mail ? mail : m_mapUserMails.Find(id);
}

MAIL_HEADER_INFO* MailDataMgr::Find(uint64_t id)
{
    return const_cast<MAIL_HEADER_INFO*>(GetMailHeader(id));
}

// ---- Requests

void MailDataMgr::RefreshMails(uint8_t type) const
{
    const Mails& known = type ? m_mapUserMails : m_mapSysMails;
    Send(MaillistReq{.type = type, .mail_id = known.IsEmpty() ? 0 : known.Entries().back().first});
}

void MailDataMgr::OpenMail(uint64_t id)
{
    MarkRead(id);
    Send(MailOpenReq{.id = id});
}

void MailDataMgr::DeleteMail(uint64_t id)
{
    if (!m_DisableDeleteNonEmptyMail)
        DelMail(id);
    Send(MailDeleteReq{.id = id});
}

void MailDataMgr::TakeAttachment(uint64_t id, uint8_t attachment)
{
    Send(MailAttachmentGetReq{.mail_id = id, .index = attachment});
}

// ---- What the server says

// All of one kind, which the first one names.
void MailDataMgr::ReceiveMails(const std::vector<MAIL_HEADER_INFO>& mails)
{
    Mails& kind = !mails.empty() && mails.front().type != 0 ? m_mapUserMails : m_mapSysMails;
    for (const MAIL_HEADER_INFO& mail : mails)
        kind.Put(mail.mail_id, mail);
    MailView::TellAll([&](MailView& view) { view.UpdateUI(kind); });

    LuaTable rows = LuaTable::New(int(m_mapSysMails.Size() + m_mapUserMails.Size()));
    int count = 0;
    for (const Mails* const all : {&m_mapSysMails, &m_mapUserMails})
        for (const auto& [id, mail] : *all)
            rows.Set(++count,
                     LuaTable::Of(std::to_string(id), GetTimeStrWithFormat(mail.send_time, "%Y-%m-%d"),
                                  GetTimeDesc(mail.left_time), mail.sender, (mail.status & MAIL_STATUS_UNREAD) != 0));
    GameGUIDataBridge::Instance().OnGameLuaEvent(LUA_EVENT_MAILLIST, rows);
}

void MailDataMgr::DelMail(uint64_t id)
{
    m_mapSysMails.Erase(id);
    m_mapUserMails.Erase(id);
}

void MailDataMgr::DelAttach(uint64_t id, uint8_t attachment)
{
    MAIL_HEADER_INFO* const mail = Find(id);
    if (!mail || attachment < 1 || attachment > 8)
        return;
    mail->status &= ~MAIL_STATUS_ATTACH(attachment);
    MailView::TellAll([id](MailView& view) { view.AttachmentTaken(id); });
}

void MailDataMgr::MarkRead(uint64_t id)
{
    MAIL_HEADER_INFO* const mail = Find(id);
    if (!mail)
        return;
    mail->status &= ~MAIL_STATUS_UNREAD;
    const Mails& kind = mail->type ? m_mapUserMails : m_mapSysMails;
    MailView::TellAll([&](MailView& view) { view.UpdateUI(kind); });
}
