// A person's shop: the goods of which there are many, and on another page single pieces. What is chosen stands beside
// the list with its price and how many are bought.
#pragma once

#include "game/gui/first_glance.h"
#include "game/gui/item_gui_data.h"
#include "game/gui/wnd_base.h"
#include "game/protocol/shop_messages.h"
#include "game/stores/game_data_obsever.h"

#include <memory>
#include <string>
#include <vector>

class NpcShop : public RDWndBase, private RolePropertyObsever {
public:
    static constexpr int kPage = 40;

    explicit NpcShop(const std::string& ID);

    int GetNpcShopID() const { return m_ShopID; }
    void SetGoods(const protocol::TradeNpcShopNtf& goods);
    void SetStock(const protocol::TradeNpcShopNumNtf& stock);
    void SetPieces(const protocol::TaobaoNpcShopAck64& pieces); // those of another page or shop change nothing
    void ShowPage(int page);

protected:
    void UpDatedataM() override;
    void OnDestroy() override;

private:
    struct Good {
        ItemGUIData slot;
        uint32_t price;
        int index; // by the shop's own count
    };
    using Goods = std::vector<std::unique_ptr<Good>>; // none for what the tables don't know

    void UpdataRoleProperty() override;
    void ShowList();
    RDWndBase* Entry(const char* part, int place) const;
    void OpenTab(bool isPieces);
    void AskForPieces(int first);
    void ForgetPieces();
    void Select(int place);
    void MarkSelected(int place);
    Good* Selected();
    void SetAmount(int amount);
    int Amount() const;
    void Buy(int amount, bool isBound);
    void BuyMany(bool isBound);
    int PageCount() const;

    int m_ShopID = 0;
    bool m_isPieces = false;
    int m_CurPageIdx = 0, m_SelectIdx = -1; // the second among all goods of the tab
    Goods m_goods, m_pieces;
    int m_TotalCount = 0, m_ItemIndex = 0; // of all pieces, and the first one here
    FirstGlance m_bought;                  // a second tap there isn't meant to pay again
};
