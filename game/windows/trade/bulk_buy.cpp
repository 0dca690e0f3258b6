#include "game/windows/trade/bulk_buy.h"

#include "common/text.h"
#include "game/cells/wnd_item_ctrl.h"
#include "game/data/item_tables.h"
#include "game/data/language_texts.h"
#include "game/data/quest_tables.h"
#include "game/framework/modules.h"
#include "game/gui/color_utility.h"
#include "game/gui/controls/wnd_edit.h"
#include "game/gui/controls/wnd_rich_edit.h"
#include "game/gui/rd_canvas.h"
#include "game/gui/ui_manager.h"
#include "game/gui/window_script.h"
#include "game/net/net_module.h"
#include "game/player/player_self.h"
#include "game/stores/prompts.h"

#include <fmt/format.h>

#include <algorithm>

using protocol::PRICE_TYPE;

namespace {

struct Currency {
    PRICE_TYPE type;
    const char* unit;
    protocol::role_attr_ext money;
};
constexpr Currency kCurrencies[] = {{PRICE_TYPE::gold, "金币", protocol::role_gold},
                                    {PRICE_TYPE::bind_gold, "绑金", protocol::role_bind_gold},
                                    {PRICE_TYPE::ingot, "元宝", protocol::role_ingot},
                                    {PRICE_TYPE::bind_ingot, "绑元", protocol::role_bind_ingot},
                                    {PRICE_TYPE::integral, "积分", protocol::role_integral}};

const Currency* Find(PRICE_TYPE type)
{
    const auto found = std::ranges::find(kCurrencies, type, &Currency::type);
    return found == std::end(kCurrencies) ? nullptr : found;
}

} // namespace

GameMallBulkBuy::GameMallBulkBuy(const std::string& ID) : RDWndBase(ID, UIManager::The().GetDeskTopM())
{
    OpenWindowLook(*this, "GameMallBulkBuy");
    CalSize();
    SetIsESCClose(true);
    SetMoveWithLBM();
    SetPosM((GetDeviceWidth() - GetSizeM().cx) / 2, (GetDeviceHeight() - GetSizeM().cy) / 2);
    UIManager::The().PushPopUpDialogM(*this);
    if (auto* const cell = Part<RDWndItemCtrl>("Item")) {
        cell->m_RButtonUse = false;
        cell->SetLook(&RDWndItemCtrl::Look::EnableCD, false);
        cell->SetItemDataAutoManager(true);
    }
    for (const char* const close : {"Close", "Close0"})
        OnChildClick(close, [this] { CloseM(); });
    for (const char* const text : {"ItemPrice", "ItemCount", "ItemName", "BulkPrice"})
        if (RDWndBase* const shown = FindChildM(text))
            shown->SetCanRevMsg(false);
    if (auto* const count = Part<RDWndEdit>("BulkCount")) {
        count->SetTextM("1");
        count->SetBNumber(true);
        count->SetMaxCharNum(4);
        count->SetActiveM(true);
        count->SetEventM(str_change, [this](EventDataD&) { Edit_OnStringChange(); });
    }
    SetMaxCount(kNoLimit);
}

void GameMallBulkBuy::ShowLine(const char* control, int heading, const std::string& text)
{
    auto* const line = Part<RDWndRichEdit>(control);
    if (!line)
        return;
    line->Clear();
    line->SetEditEnable(false);
    line->AppendString("#COLOR<A:255,R:255,G:146,B:0>#" + MultiLanguageManager::Instance().GetText(heading) +
                       "#COLOREND#" + text);
}

void GameMallBulkBuy::SetUnitPrice(uint32_t price, PRICE_TYPE type)
{
    m_UnitPrice = price;
    m_PriceType = type;
    ShowLine("ItemPrice", 194, std::to_string(price) + GetUnitString(type));
    UpdateBulkData();
}

void GameMallBulkBuy::SetMaxCount(uint32_t most)
{
    m_MaxCount = most;
    const MultiLanguageManager& texts = MultiLanguageManager::Instance();
    ShowLine("ItemCount", 193, most == kNoLimit ? texts.GetText(464) : std::to_string(most) + texts.GetText(463));
}

void GameMallBulkBuy::SetItemInfo(const ItemGUILook& item)
{
    ItemGUIData slot;
    slot.Copy(item);
    if (auto* const cell = Part<RDWndItemCtrl>("Item"))
        cell->SetItemInfoData(slot);
    const ItemDB* const row = ItemDBMgr::Instance().Get(uint16_t(item.ItemID));
    SetChildText("ItemName", row ? row->Name : "");
}

void GameMallBulkBuy::SetOnPurchase(std::function<void(uint32_t)> buy)
{
    OnChildUp("Purchase", [this, buy = std::move(buy)] {
        if (!MayPay())
            return;
        const uint32_t count = GetBuyCount();
        CloseM();
        if (count > 0)
            buy(count);
    });
}

bool GameMallBulkBuy::MayPay()
{
    const bool isStuck = Modules::Net()->IsStuck();
    if (isStuck)
        Prompts::Show(PromptKind::SystemMessage, "网络不畅，请稍后再买。");
    return !isStuck;
}

uint32_t GameMallBulkBuy::GetBuyCount() const
{
    const RDWndBase* const count = FindChildM("BulkCount");
    return count ? common::WholeNumber<uint32_t>(count->GetTextM()).value_or(0) : 0;
}

void GameMallBulkBuy::Edit_OnStringChange()
{
    RDWndBase* const count = FindChildM("BulkCount");
    std::string text = count->GetTextM();
    while (text.size() > 1 && text.front() == '0')
        text.erase(0, 1);
    if (m_MaxCount != kNoLimit && GetBuyCount() > m_MaxCount)
        text = m_MaxCount == 0 ? "" : std::to_string(m_MaxCount);
    if (text != count->GetTextM())
        count->SetTextM(text); // comes back here
    UpdateBulkData();
}

void GameMallBulkBuy::UpdateBulkData()
{
    const uint64_t count = GetBuyCount(), total = count * m_UnitPrice;
    if (RDWndBase* const price = FindChildM("BulkPrice")) {
        const bool isEnough = GetPlayerMoney(m_PriceType) >= int64_t(total);
        price->SetTextColorM((isEnough ? RDColor(0, 255, 0, 255) : RDColor(255, 0, 0, 255)).Color());
        price->SetTextM(count ? fmt::format("{} {}", total, GetUnitString(m_PriceType)) : "");
    }
    EnableChild("Purchase", count > 0);
}

std::string GameMallBulkBuy::GetUnitString(PRICE_TYPE type)
{
    const Currency* const currency = Find(type);
    return currency ? currency->unit : "";
}

int64_t GameMallBulkBuy::GetPlayerMoney(PRICE_TYPE type)
{
    const Currency* const currency = Find(type);
    const PlayerSelf* const player = PlayerSelf::Get();
    return currency && player ? player->GetProperty(currency->money) : 0;
}
