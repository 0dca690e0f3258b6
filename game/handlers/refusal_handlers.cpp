// What a server refused: the player reads why, and the game takes back what it had begun.
#include "game/handlers/refusal_handlers.h"

#include "game/data/item_tables.h"
#include "game/data/language_texts.h"
#include "game/gui/controls/message_box.h"
#include "game/gui/mouse_manager.h"
#include "game/lua/game_gui_data_bridge.h"
#include "game/net/net_module.h"
#include "game/protocol/error_codes.h"
#include "game/protocol/global_messages.h"
#include "game/protocol/handlers.h"
#include "game/session/game_status.h"
#include "game/stores/chat_data.h"
#include "game/stores/game_item_data.h"
#include "game/stores/prompts.h"
#include "game/util/guid_utility.h"

#include <fmt/format.h>

#include <algorithm>

namespace {

using namespace protocol;

// The item windows show again what the player has.
bool TouchesItems(int code)
{
    constexpr int kCodes[] = {ERR_ITEM_NOT_ENOUGH,
                              ERR_ITEM_SPACE_FULL,
                              ERR_ITEM_ADD,
                              ERR_ITEM_DESTROY,
                              ERR_ITEM_MOVE,
                              ERR_ITEM_SPLIT,
                              ERR_ITEM_BIND,
                              ERR_ITEM_APPLY,
                              ERR_ITEM_ARRANGE,
                              ERR_ITEM_DROP,
                              ERR_ITEM_TIE_UP,
                              ERR_ITEM_DROP_IN_SAFE,
                              ERR_ITEM_BAG_OPT,
                              ERR_ITEM_FORBID_HERO_BAG,
                              ERR_TRADE_STALL_OWNER_BAG_FULL};
    return std::ranges::count(kCodes, code) > 0;
}

bool OffersMoney(int code)
{
    if ((code != ERR_INGOT_NOT_ENOUGH && code != ERR_BIND_INGOT_NOT_ENOUGH) ||
        !MessageBox::GetNeedShow(OPENURL_ADD_YUANBAO))
        return false;
    auto* box = new MessageBox("MessageBox", OPENURL_ADD_YUANBAO, MESSAGE_STYLE_OKCANCEL);
    box->SetMessageText(std::string(CErrInfo::GetErrDesc(code)) + "，是否立即充值?");
    return true;
}

// Whoever carries much wants to know what it was.
bool TellsWhatIsGone(const ErrorAck& error)
{
    constexpr int kCodes[] = {ERR_ITEM_USEZEROAUTODEL, ERR_ITEM_DURZEROAUTODEL, ERR_ITEM_TIMEUPAUTODEL};
    const ITEM_INFO_64* const item =
        std::ranges::count(kCodes, error.ecode) > 0 && GUIDUtility::IS_ITEM_GUID(error.guid)
            ? GameItemData::Instance().GetItemInfoByID(error.guid)
            : nullptr;
    const ItemDB* const row = item ? ItemDBMgr::Instance().Get(item->id) : nullptr;
    if (row)
        ChatDataMgr::Instance().AddSystemInfo(fmt::format("[{}]{}", row->Name, CErrInfo::GetErrDesc(error.ecode)));
    return row != nullptr;
}

void Show(const ErrorAck& error)
{
    constexpr int kOwnBag = 357, kOthersBag = 358;
    std::string text;
    if (error.ecode == ERR_ITEM_SPACE_FULL || error.ecode == ERR_TRADE_STALL_OWNER_BAG_FULL) {
        const bool isOwn = error.ecode == ERR_ITEM_SPACE_FULL && error.guid == GameStatus::Instance().m_PlayerSelfID;
        text = MultiLanguageManager::Instance().GetText(isOwn ? kOwnBag : kOthersBag) + error.detail;
    }
    Prompts::Show(uint32_t(error.ecode), text);
    if (TouchesItems(error.ecode) && MouseManager::Items)
        MouseManager::Items->InvalidateGUIData();
}

void OnRecv_ErrorAck(ErrorAck& error)
{
    if (error.ecode == ERR_FAMILY_NO_FAMILY)
        return;
    const bool isHero = Modules::Net()->IsUseDummyPkg();
    GameGUIDataBridge::Instance().OnGameLuaEvent(isHero ? LUA_EVENT_HEROERRORCODE : LUA_EVENT_PLAYERERRORCODE,
                                                 error.ecode);
    const bool isOfOwnBag = error.ecode == ERR_ITEM_BAG_OPT || error.ecode == ERR_ITEM_FORBID_HERO_BAG;
    if (isHero && (isOfOwnBag || !TouchesItems(error.ecode)))
        return;
    const auto effect = std::ranges::find(Refusals::Effects, error.ecode, &Refusals::Effect::code);
    if (effect != Refusals::Effects.end())
        effect->act(error.guid);
    const bool isSilent = effect != Refusals::Effects.end() && effect->isSilent;
    if (!isSilent && !OffersMoney(error.ecode) && !TellsWhatIsGone(error))
        Show(error);
}

} // namespace

void HandleRefusals()
{
    Handlers::On<ErrorAck>(OnRecv_ErrorAck);
}
