// Asks how many of a thing are bought, and says what they cost. Whoever opens it buys.
#pragma once

#include "game/gui/item_gui_data.h"
#include "game/gui/wnd_base.h"
#include "game/protocol/game_codes.h"

#include <functional>
#include <string>

class GameMallBulkBuy : public RDWndBase {
public:
    static constexpr uint32_t kNoLimit = 65535;

    explicit GameMallBulkBuy(const std::string& ID);

    void SetUnitPrice(uint32_t price, protocol::PRICE_TYPE type);
    void SetMaxCount(uint32_t most); // 0: none at all
    void SetItemInfo(const ItemGUILook& item);
    // Closes the dialog, then tells how many.
    void SetOnPurchase(std::function<void(uint32_t count)> buy);
    protocol::PRICE_TYPE GetPriceType() const { return m_PriceType; }
    uint32_t GetBuyCount() const;

    // False, and the player is told, while the line is stuck: what he has bought before may still be on its way.
    static bool MayPay();
    static std::string GetUnitString(protocol::PRICE_TYPE type);
    static int64_t GetPlayerMoney(protocol::PRICE_TYPE type);

private:
    void Edit_OnStringChange();
    void UpdateBulkData();
    void ShowLine(const char* control, int heading, const std::string& text);

    uint32_t m_UnitPrice = 0, m_MaxCount = kNoLimit;
    protocol::PRICE_TYPE m_PriceType = protocol::PRICE_TYPE::unknown;
};
