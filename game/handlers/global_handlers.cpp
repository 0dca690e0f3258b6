#include "game/handlers/global_handlers.h"

#include "game/base/debug.h"
#include "game/base/not_built.h"
#include "game/gui/color_utility.h"
#include "game/gui/controls/message_box.h"
#include "game/gui/mouse_manager.h"
#include "game/login/boxes.h"
#include "game/net/net_module.h"
#include "game/protocol/dialog_messages.h"
#include "game/protocol/error_codes.h"
#include "game/protocol/global_messages.h"
#include "game/protocol/handlers.h"
#include "game/protocol/notice_messages.h"
#include "game/script/runtime/game_gui_data_bridge.h"
#include "game/session/game_status.h"
#include "game/stores/chat_data.h"
#include "game/stores/prompts.h"
#include "game/util/guid_utility.h"

#include <algorithm>
#include <iterator>

namespace {

using namespace protocol;

// ---- What a server refused

struct Range {
    int first, last;
};
bool IsIn(std::initializer_list<Range> ranges, int code)
{
    return std::ranges::any_of(ranges, [code](Range range) { return code >= range.first && code <= range.last; });
}

// The views of the items guessed what the server has refused.
void RefreshItems()
{
    if (MouseManager::Items)
        MouseManager::Items->InvalidateGUIData();
}

// Whose bag has no room left is told with the prompt.
void ShowFull(const ErrorAck& error)
{
    constexpr int OwnBag = 357, HerosBag = 358;
    const bool isOwn = error.ecode == ERR_ITEM_SPACE_FULL && error.guid == GameStatus::Instance().m_PlayerSelfID;
    Prompts::Show(uint32_t(error.ecode), LanguageText(isOwn ? OwnBag : HerosBag) + error.detail);
    RefreshItems();
}

void AskToRecharge(int code)
{
    if (!MessageBox::GetNeedShow(OPENURL_ADD_YUANBAO))
        return Prompts::Show(uint32_t(code));
    auto* const box = new MessageBox("MessageBox", OPENURL_ADD_YUANBAO, MESSAGE_STYLE_OKCANCEL);
    box->SetMessageText(std::string(CErrInfo::GetErrDesc(code)) + "，是否立即充值?");
}

void RefusedHero(const ErrorAck& error)
{
    const int code = error.ecode;
    if (code == ERR_ITEM_SPACE_FULL || code == ERR_TRADE_STALL_OWNER_BAG_FULL)
        return ShowFull(error);
    if (!IsIn({{1000, 1000}, {1002, 1007}, {1021, 1021}, {1025, 1025}, {1029, 1029}, {1087, 1087}}, code))
        return;
    Prompts::Show(uint32_t(code));
    RefreshItems();
}

void RefusedPlayer(const ErrorAck& error)
{
    const int code = error.ecode;
    switch (code) {
    case ERR_ITEM_SPACE_FULL:
    case ERR_TRADE_STALL_OWNER_BAG_FULL:
        return ShowFull(error);
    case ERR_INGOT_NOT_ENOUGH:
    case ERR_BIND_INGOT_NOT_ENOUGH:
        return AskToRecharge(code);
    case ERR_SKILL_FIRE_ACTIVE:
    case ERR_SKILL_FIRE_EXPIRE:
        return NotBuilt("skills that gather strength");
    default:
        Prompts::Show(uint32_t(code));
    }
    if (IsIn({{1000, 1007}, {1021, 1021}, {1025, 1025}, {1029, 1029}, {1087, 1089}}, code))
        RefreshItems();
}

void OnRecv_ErrorAck(ErrorAck& error)
{
    if (error.ecode == ERR_FAMILY_NO_FAMILY)
        return;
    const bool isHero = Modules::Net()->IsUseDummyPkg();
    GameGUIDataBridge::Instance().OnGameLuaEvent(isHero ? LUA_EVENT_HEROERRORCODE : LUA_EVENT_PLAYERERRORCODE,
                                                 error.ecode);
    isHero ? RefusedHero(error) : RefusedPlayer(error);
}

// ---- Notices

// By the numbers that notices use; none for another one.
const RDColor* NoticeColor(int number)
{
    constexpr size_t World = 22, System = 23;
    static const RDColor colours[] = {ColorUtility::COLORTABLE[World], ColorUtility::COLORTABLE[System],
                                      {255, 0, 255, 255},              {0, 30, 255, 255},
                                      {10, 90, 0, 255},                {244, 137, 205, 255},
                                      {255, 255, 255, 255},            {0, 0, 132, 255},
                                      {115, 207, 255, 255},            {232, 124, 45, 255},
                                      {0, 0, 0, 0},                    {0, 0, 0, 255},
                                      {21, 134, 21, 255}};
    return number >= 1 && size_t(number) <= std::size(colours) ? &colours[number - 1] : nullptr;
}

template <class Notice>
Announcement ToShow(Announcement::Place place, const Notice& notice)
{
    const RDColor *const text = NoticeColor(notice.foreground), *const back = NoticeColor(notice.background);
    const bool isKnown = text && back;
    return {.place = place,
            .text = notice.msg,
            .TextColor = (isKnown ? *text : ColorUtility::COLOR_WHITE).Color(),
            .FillColor = (isKnown ? *back : *NoticeColor(2)).Color()};
}

void OnRecv_TopMsgNtf(TopMsgNtf& notice)
{
    Announcement announcement = ToShow(Announcement::Top, notice);
    announcement.count = notice.count;
    if (GameStatus::Instance().m_IsEnterGame)
        Prompts::Announce(announcement);
}

void OnRecv_CenterMsgNtf(CenterMsgNtf& notice)
{
    Prompts::Announce(ToShow(Announcement::Centre, notice));
}

void OnRecv_BottomMsgNtf(BottomMsgNtf& notice)
{
    const Announcement line = ToShow(Announcement::Top, notice);
    ChatDataMgr::Instance().AddSystemInfo(line.text, line.TextColor, line.FillColor);
}

void OnRecv_ScrollMsgNtf(ScrollMsgNtf& notice)
{
    Announcement announcement = ToShow(Announcement::Scroll, notice);
    announcement.count = int(notice.count);
    announcement.speed = std::max<int>(notice.speed, 2);
    if (GameStatus::Instance().m_IsEnterGame)
        Prompts::Announce(announcement);
}

void OnRecv_BoardMsgNtf(BoardMsgNtf& notice)
{
    Prompts::AddToBoard(notice.title, notice.msg, notice.timeout);
}

void OnRecv_PopDlgMsgNtf(PopDlgMsgNtf& notice)
{
    auto* const box = new MessageBox("MessageBox", MESSAGE_DEFAULT, MESSAGE_STYLE_OK);
    box->SetMessageText(notice.msg);
    box->SetIsESCClose(true);
}

} // namespace

void HandleGlobalMessages()
{
    Handlers::On<ErrorAck>(OnRecv_ErrorAck);
    Handlers::On<TopMsgNtf>(OnRecv_TopMsgNtf);
    Handlers::On<CenterMsgNtf>(OnRecv_CenterMsgNtf);
    Handlers::On<BottomMsgNtf>(OnRecv_BottomMsgNtf);
    Handlers::On<ScrollMsgNtf>(OnRecv_ScrollMsgNtf);
    Handlers::On<BoardMsgNtf>(OnRecv_BoardMsgNtf);
    Handlers::On<PopDlgMsgNtf>(OnRecv_PopDlgMsgNtf);
}
