// The window of a trade between two players: what each lays in, his gold, and whether he has locked it and agreed.
// Beside it the player's bag, from which a tap lays in.
#pragma once

#include "game/cells/item_window.h"
#include "game/gui/first_glance.h"
#include "game/protocol/trade_messages.h"
#include "game/stores/game_data_obsever.h"
#include "game/windows/trade/trade_dialog.h"

#include <string>
#include <vector>

class ItemExchange : public ItemWindow, private RolePropertyObsever {
public:
    explicit ItemExchange(const std::string& ID);

    uint64_t GetTarPlayerGuid() const { return m_TarPlayerGuid; }
    bool MoveItemIn(const ItemGUIData& item) override; // from the bag's own window

    // ---- What the server says

    void SetTarPlayerInfo(uint64_t player, const std::string& name);
    void SetPlayerGold(uint64_t player, int64_t gold) const;
    void Lock(uint64_t player, bool locked);
    void Confirm(uint64_t player) const;
    void CanConfirm(bool enabled) const;
    void Arrange(const protocol::TradeP2PArrangeNtf64& change);

protected:
    void UpDatedataM() override;
    void OnDestroy() override;

private:
    void UpdataRoleProperty() override { m_hasNewBag = true; }
    void ShowBag();
    bool LayIn(uint64_t guid) const;
    void TakeOut(int slot) const;
    void OfferGold() const;
    void ForgetItem(uint64_t guid);

    uint64_t m_TarPlayerGuid = 0;
    bool m_TradeLock = false;
    FirstGlance m_glance; // at what the lock does now
    bool m_hasNewBag = true;
    std::vector<uint64_t> m_TradeTempItems; // copies of what was laid in
    ItemGUIDataCL m_InvalidataData;         // shown where the bag has ended
};

// How much gold the player adds, for looks without a field for it.
class ItemExchangeMoney : public TradeDialog {
public:
    explicit ItemExchangeMoney(const std::string& ID);
};
