// The consignment market: what others sell, what they want, and the player's own orders. The server keeps the book;
// the window asks for eight rows at a time.
#pragma once

#include "game/protocol/market_messages.h"
#include "game/windows/trade/trade_dialog.h"

#include <array>
#include <span>
#include <string>
#include <vector>

class RDWndListBox;

class DealerWnd : public TradeDialog {
public:
    enum Dealer_Page_Type {
        ePage_Dealer_Type_Selllist = 1, // where the player buys
        ePage_Dealer_Type_Buylist,
        ePage_Dealer_Type_Mine
    };
    explicit DealerWnd(const std::string& ID);

    void UpdatePage(); // asks for the same rows again
    static void UpdateOpenPage();

    void UpdateUI(const protocol::DelegateSellListAck64& rows);
    void UpdateUI(const protocol::DelegateBuyListAck& rows);
    void UpdateUI(const protocol::DelegateMineAck& own);

protected:
    void UpDatedataM() override;
    void OnDestroy() override;

private:
    static constexpr int kRows = 8;

    void OpenPage(Dealer_Page_Type page);
    void FillTree();
    void FillSortChoices();
    void Ask(int start, const std::string& name);
    template <class Request>
    void SendRequest(int start, const std::string& name) const;
    void TurnPage(int by);

    void BeginRows();
    template <class Order>
    void AddRow(int row, const Order& order, const std::string& name, uint32_t amount, const std::string& player);
    template <class Reply>
    void ShowPaging(const Reply& rows);
    RDWndItemCtrl* Cell(int row) const;
    std::string Button(int row) const;
    void OpenOrder(int row);
    void CancelOrder();
    void ShowMenu(int row);

    Dealer_Page_Type m_PageType = ePage_Dealer_Type_Selllist;
    uint16_t m_type = 1, m_subtype = 0;
    int m_curStartIndex = 0, m_total = 0;
    std::vector<protocol::DELEGATE_SELL_ITEM_64> m_SellItems;
    std::vector<protocol::DELEGATE_BUY_ITEM> m_BuyItems;
    std::vector<uint64_t> m_TradeID; // the player's own orders, by row
    std::array<ItemGUIDataCL, kRows> m_MItes;
};

// Once, at start-up. For the mall's and VIP's messages too.
void HandleMarketMessages();
