// The treasure house's counter: what others sell for money, the player's own goods, what was sold, and his role. Buying
// and paying happen on the market's web pages.
#pragma once

#include "game/gui/first_glance.h"
#include "game/gui/wnd_base.h"
#include "game/protocol/treasure_house_messages.h"
#include "game/windows/trade/cbg_item_sale.h"
#include "game/windows/trade/cbg_role_sale.h"
#include "game/windows/trade/trade_dialog.h"

#include <array>
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

class CBGDealerWnd : public TradeDialog {
public:
    static constexpr uint32_t kRole = 99; // CANGBAOGE_SOLD_GOOD_INFO::type

    explicit CBGDealerWnd(const std::string& ID);

    // What the server answers. Pages that are no longer looked at ignore it.
    void UpdateGoodsInfoToGUI(const protocol::CangBaoGeSellItemListAck64& ack);
    void UpdateRoleInfoToGUI(const protocol::CangBaoGeSellRoleListAck& ack);
    void UpdateSellRecordToGUI(const protocol::CangBaoGeSoldListAck64& ack);
    void UpdateSellRecordToGUI(const protocol::CangBaoGeSoldListAck2& ack);
    void UpdateMyGoodsInfoToGUI(const protocol::CangBaoGeMineAck64& ack);
    void GetServerMsg(const protocol::CangBaoGeEventNtf& ntf);
    CbgRoleSale& Role() { return m_role; }

protected:
    void UpDatedataM() override;

private:
    enum e_ListSelect {
        e_ListSelect_Sell,
        e_ListSelect_MyTrade,
        e_ListSelect_Record,
        e_ListSelect_Role,
        e_ListSelect_RoleSell,
        e_ListSelect_Total
    };
    struct Page {
        int current = 0, total = 0; // from 0
    };
    // A row as it is shown. Empty texts hide their columns.
    struct Good {
        std::string name, price, seller, buyer, number;
        std::string id; // for the market's page, or for taking it down
        ItemGUILook cell;
    };

    void BindLists();
    void BindExplanation();
    void BindSigning();
    void Press(std::string_view button) const; // as a finger does, for the scripts' sake

    void Enter(e_ListSelect page);
    void GetSellInfo(); // by the filters, from the first page on
    void Request();
    void Turn(int pages);
    void Fill(e_ListSelect page, uint32_t total, const std::vector<Good>& goods);
    void ShowRow(int row, const Good* good);
    void ShowPageNumber();
    Good GoodOf(const protocol::ITEM_INFO_64& item, uint32_t price) const;
    Good RoleOf(const std::string& name, uint32_t price, uint32_t level, int64_t icon) const;

    void Operate(int row);
    void ShowMenu(int row);
    void SwitchToSelling(EventDataD& data);
    void AskToSign(int type, const std::string& text, const std::string& appAddress);

    const int m_WndItemsCount;
    const bool m_IsNewCBG; // the newer look, with other columns and a check before selling
    e_ListSelect m_ListSelect = e_ListSelect_Sell;
    std::array<Page, e_ListSelect_Total> m_pages;
    uint16_t m_SellWnd_Type = 0, m_SellWnd_SubType = 0; // 0 is all
    std::string m_SellWnd_ItemName;
    uint32_t m_SellWnd_ItemID = 0;

    bool m_IsSellWndNow = false; // the check was passed
    FirstGlance m_glance;        // at the thing that follows one taken down
    ScriptEventItemD m_ChangeBtnLBtnUpLuaEvent;

    CbgItemSale m_sale;
    CbgRoleSale m_role;
};
