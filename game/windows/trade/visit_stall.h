// Another player's stall: its goods with their prices, how many the player wants, and the ways to the stalls beside it.
#pragma once

#include "game/stores/slot_collections.h"
#include "game/windows/trade/trade_dialog.h"

#include <array>
#include <string>
#include <vector>

class Player;

class VisitStallNew : public TradeDialog {
public:
    explicit VisitStallNew(const std::string& ID);

    uint64_t GetStallGUID() const { return m_MasterGUID; }
    void ShowStall(const StallVisitData& stall);
    void OnItemAttrChange(); // something was bought

protected:
    void UpDatedataM() override;
    void OnDestroy() override;

private:
    static constexpr int kPlaces = GameStallData::SIZE;

    std::string PriceText(const ItemGUIData& good, uint64_t count) const;
    void ShowGood(int place);
    void ForgetGoods();
    void Select(int place);
    void SetCount(uint64_t count);
    void UpdataItemPrice() const;
    void Buy();

    static std::vector<Player*> StallsInView();
    void UpdatePrevAndNextBtn() const;
    void GoToStall(int step, const char* button);
    void TakeCare();

    std::array<ItemGUIDataCL, kPlaces> m_goods;
    int m_ItemCount = 0;
    int m_SelectItemIdx = -1;
    uint64_t m_BuyCount = 1;
    uint64_t m_MasterGUID = 0;
    uint64_t m_nextGUID = 0; // the stall beside it that was asked for, until it answers
};
