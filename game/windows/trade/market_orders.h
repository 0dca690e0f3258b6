// The dialogs of the market: two that fill an order of somebody else, and two that publish one.
#pragma once

#include "game/cells/item_window.h"
#include "game/protocol/market_messages.h"
#include "game/windows/trade/goods_names.h"
#include "game/windows/trade/trade_dialog.h"

#include <optional>
#include <string>

class RDWndComboBox;
class RDWndListBox;

void CloseMarketDialogs();

class MarketBuy : public TradeDialog {
public:
    explicit MarketBuy(const std::string& ID);
    void UpdateUI(const protocol::DELEGATE_SELL_ITEM_64& order);

private:
    uint64_t Portions() const;
    void OnCountChange();
    void Buy();

    protocol::DELEGATE_SELL_ITEM_64 m_item;
    ItemGUIDataCL m_MItes;
};

// A dialog with a cell that takes a thing from the bag.
class ItemDialog : public TradeDialog {
public:
    // False, and the player is told, for a thing that doesn't belong here.
    virtual bool Take(const ItemGUIData& item) = 0;

protected:
    explicit ItemDialog(const std::string& ID);
    void PutIn(const ItemGUIData& item);
    void Empty();

    ItemGUIDataCL m_MItes;
};

class MarketSell : public ItemDialog {
public:
    explicit MarketSell(const std::string& ID);
    void UpdateUI(const protocol::DELEGATE_BUY_ITEM& order);
    bool Take(const ItemGUIData& item) override;

private:
    void Sell();

    protocol::DELEGATE_BUY_ITEM m_item;
};

class DelegateSell : public ItemDialog, public ItemTaker {
public:
    explicit DelegateSell(const std::string& ID);
    bool Take(const ItemGUIData& item) override;
    bool MoveItemIn(const ItemGUIData& item) override { return Take(item); }
    void AddHeldItems(std::vector<uint64_t>& guids) const override;

protected:
    bool OnActiveM(bool active) override;
    void OnDestroy() override;

private:
    void Publish();
};

class DelegateBuy : public TradeDialog {
public:
    explicit DelegateBuy(const std::string& ID);

protected:
    void UpDatedataM() override;

private:
    void MakeItemField();
    void ShowMatches();
    std::optional<uint16_t> ChosenItem() const;
    void UpdateTotal();
    void Publish();

    GoodsNames m_names;
    RefTo<RDWndComboBox> m_pcbItem;
    RefTo<RDWndListBox> m_pAutoCompleteList;
    std::string m_ItemNameInput;
    size_t m_listed = 0; // of those that match; the list fills over several frames
};
