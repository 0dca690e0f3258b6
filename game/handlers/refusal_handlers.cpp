// What a server refused: the player reads why, and the game takes back what it had begun.
#include "game/handlers/refusal_handlers.h"

#include "game/base/not_built.h"
#include "game/data/language_texts.h"
#include "game/gui/controls/message_box.h"
#include "game/gui/mouse_manager.h"
#include "game/net/net_module.h"
#include "game/protocol/error_codes.h"
#include "game/protocol/global_messages.h"
#include "game/protocol/handlers.h"
#include "game/script/runtime/game_gui_data_bridge.h"
#include "game/session/game_status.h"
#include "game/stores/prompts.h"

#include <algorithm>

namespace {

using namespace protocol;

// The item windows show again what the player has.
bool TouchesItems(int code)
{
    constexpr int Codes[] = {ERR_ITEM_NOT_ENOUGH,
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
    return std::ranges::count(Codes, code) > 0;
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

void Show(const ErrorAck& error)
{
    constexpr int OwnBag = 357, OthersBag = 358;
    std::string text;
    if (error.ecode == ERR_ITEM_SPACE_FULL || error.ecode == ERR_TRADE_STALL_OWNER_BAG_FULL) {
        const bool isOwn = error.ecode == ERR_ITEM_SPACE_FULL && error.guid == GameStatus::Instance().m_PlayerSelfID;
        text = MultiLanguageManager::Instance().GetText(isOwn ? OwnBag : OthersBag) + error.detail;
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
    if (isHero && !TouchesItems(error.ecode))
        return;
    const auto effect = std::ranges::find(Refusals::Effects, error.ecode, &Refusals::Effect::code);
    if (effect != Refusals::Effects.end())
        effect->act(error.guid);
    const bool isSilent = effect != Refusals::Effects.end() && effect->isSilent;
    if (!isSilent && !OffersMoney(error.ecode))
        Show(error);
}

} // namespace

void HandleRefusals()
{
    Handlers::On<ErrorAck>(OnRecv_ErrorAck);
}
