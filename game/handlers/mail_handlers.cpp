#include "game/gui/controls/rich_text_filter.h"
#include "game/handlers/friend_handlers.h"
#include "game/handlers/shortcuts.h"
#include "game/protocol/chat_messages.h"
#include "game/protocol/error_codes.h"
#include "game/protocol/handlers.h"
#include "game/protocol/notice_messages.h"
#include "game/stores/item_util.h"
#include "game/stores/mail_data.h"
#include "game/stores/prompts.h"

namespace {

using namespace protocol;

MailDataMgr& Mail()
{
    return MailDataMgr::Instance();
}

// For the scripts: {id, text, ingots, gold, how many things, the things, points}. What was taken out counts as none.
LuaTable TableOf(const MailOpenAck64& ack)
{
    enum : u32 { kGold = 1, kIngots, kFirstThing, kPoints = 8 };
    const MAIL_BODY_INFO_64& mail = ack.mail;
    const MAIL_HEADER_INFO* const header = Mail().GetMailHeader(ack.mail_id);
    const auto waits = [header](u32 attachment) {
        return header && (header->status & MailDataMgr::MAIL_STATUS_ATTACH(attachment));
    };
    LuaTable things = LuaTable::New(int(mail.items.size()));
    for (size_t i = 0; i < mail.items.size(); ++i) {
        const ITEM_INFO_64& item = mail.items[i];
        LuaTable thing = LuaTable::Of(item.id, item.amount, item.is_bound, 0, std::to_string(item.guid));
        if (header)
            thing.Set(4, waits(kFirstThing + u32(i)));
        things.Set(int(i) + 1, thing);
    }
    return LuaTable::Of(std::to_string(ack.mail_id), mail.text, waits(kIngots) ? mail.yuanbao : 0,
                        waits(kGold) ? mail.gold : 0, mail.items.size(), things, waits(kPoints) ? mail.integral : 0);
}

void OnRecv_MailOpenAck(MailOpenAck64& ack)
{
    for (ITEM_INFO_64& item : ack.mail.items)
        ItemUtil::CheckEquipPropName(item);
    const MAIL_HEADER_INFO* const header = Mail().GetMailHeader(ack.mail_id);
    if (header && header->type != 0) // 0 is the system's, whose codes count
        FilterPlayerText(ack.mail.text, {.lines = true});
    MailDataMgr::Show(ack.mail_id, ack.mail);
    const LuaTable table = TableOf(ack);
    LuaManager::Instance().SetLuaRet(table);
    TellScripts(LUA_EVENT_MAILDETAIL, table);
}

void OnRecv_MailAttachmentGetAck(MailAttachmentGetAck& ack)
{
    if (ack.errcode != 0)
        return Prompts::AddSysMsg(std::string(CErrInfo::GetErrDesc(ack.errcode)));
    Mail().DelAttach(ack.mail_id, ack.index);
    TellScripts(LUA_EVENT_MAILATTACHMENTOK, ack.mail_id, ack.index);
}

// Else the letter is gone already.
void OnRecv_MailDeleteAck(MailDeleteAck& ack)
{
    if (!Mail().DisableDeleteNonEmptyMail())
        return;
    if (ack.errcode != 0)
        return TellScripts(LUA_EVENT_MAILDELETE, ack.id, false, ack.errcode);
    Mail().DelMail(ack.id);
    TellScripts(LUA_EVENT_MAILDELETE, ack.id, true);
}

} // namespace

void HandleMailMessages()
{
    Handlers::On<MaillistAck>([](MaillistAck& ack) { Mail().ReceiveMails(ack.mails); });
    Handlers::On<MailOpenAck64>(OnRecv_MailOpenAck);
    Handlers::On<MailAttachmentGetAck>(OnRecv_MailAttachmentGetAck);
    Handlers::On<MailDeleteAck>(OnRecv_MailDeleteAck);
    Handlers::On<NewMailNtf>([](NewMailNtf&) {
        MailView::TellAll([](MailView& view) { view.MailCame(); });
        TellScripts(LUA_EVENT_ONNEWMAIL);
    });
}
