// The mall: goods for every currency in tabs, what sells best, and the player's purse. A script builds its look and may
// draw the goods itself from the events that tell of them.
#pragma once

#include "game/protocol/shop_messages.h"
#include "game/stores/game_data_obsever.h"
#include "game/windows/trade/bulk_buy.h"
#include "game/windows/trade/trade_dialog.h"

#include <array>
#include <map>
#include <optional>
#include <string>
#include <vector>

class GameMall : public TradeDialog, private RolePropertyObsever {
public:
    static constexpr int CHARTITEM_COUNT = 5, ITEM_MAX_COUNT = 250;
    using Good = protocol::MALL_ITEM_INFO;

    explicit GameMall(const std::string& ID);

    // ---- What the server says

    void UpdataItemData();
    void SetSortMallItemInfo(const std::vector<Good>& chart);
    void SetItemDetail(const protocol::MALL_ITEM_DETAIL& detail) const;

    // ---- Buying

    void BuyItem(const Good& good, uint32_t count, bool asks) const;
    void BuySortItem(int index, bool useBulkWnd, bool asks);
    void ShowBulkBuyWnd(const Good& good);
    void ResetSortMallSelect() { Forget(true); }
    static protocol::PRICE_TYPE ConvertValueTypeToPriceType(int valueType);

protected:
    void OnDestroy() override;
    void UpDatedataM() override;

private:
    // Both kinds of cells have the same parts under other names.
    struct Parts {
        const char *item, *image, *name, *price, *nowPrice;
        bool showsUnit;
    };
    static const Parts kList, kChart;

    void UpdataRoleProperty() override;
    void OnActivePage(int tab);
    void ShowPage(int page);
    void ShowCell(const Parts& parts, int place, const Good* good, ItemGUIDataCL& slot);
    // In the list or in the chart; -1 is none.
    struct Place {
        bool isInChart = false;
        int index = -1;
    };
    const Good* At(Place place) const;
    bool CostsStill(const Good& good) const; // what it did when he saw it
    Place ChosenPlace() const;
    void Choose(Place place);
    void Forget(bool isInChart); // whichever is chosen there
    void ShowChoice() const;
    void StrikeOldPrices();
    const std::vector<Good>& Goods() const;

    int m_TabIndex = -1, m_CurPageIdx = 0, m_PageItemCount = 8, m_MallTabCount = 7;
    struct Choice {
        bool isInChart;
        uint32_t good; // by the server's number
        friend bool operator==(const Choice&, const Choice&) = default;
    };
    std::optional<Choice> m_chosen;
    bool m_ShowMessageBox = true;
    std::vector<Good> m_ChartMallItemInfo;
    std::vector<std::unique_ptr<ItemGUIDataCL>> m_MallItem; // of the page
    std::array<ItemGUIDataCL, CHARTITEM_COUNT> m_ChartMallItem;
    int64_t m_NormalBackImageID = 0, m_CharBackImageID = 0;
    std::map<std::string, WndRef> m_lines; // over old prices, by their controls
};
