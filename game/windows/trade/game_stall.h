// The player's own stall: 25 places for goods, each with its price. Filled while it is being set up; while he sells it
// only shows what is left.
#pragma once

#include "game/cells/item_window.h"
#include "game/gui/first_glance.h"
#include "game/windows/trade/trade_dialog.h"

#include <functional>
#include <optional>
#include <string>
#include <vector>

class GameStall : public ItemWindow {
public:
    explicit GameStall(const std::string& ID);

    bool MoveItemIn(const ItemGUIData& item) override; // into the first free place
    void ClearSoldOutItem();
    bool StartStall(); // or takes the stall back. False when something is missing; the player is told.
    void EndStall();

protected:
    void UpDatedataM() override;
    void OnDestroy() override;

private:
    void CloseUp();
    void OnCell(int place);
    bool Offer(int place, const ItemGUIData& item);
    void Select(int place);
    void CutDown(int place);

    bool m_isSelling = false;
    FirstGlance m_glance; // at what the button does now
    int m_SelectItemIdx = -1;
    int64_t m_SelectEffectImg = 0;
};

// What one piece costs, in gold or in ingots. However it closes, it answers once.
class StallPrice : public TradeDialog {
public:
    struct Price {
        uint64_t each;
        int type;
    };
    using Answer = std::function<void(std::optional<Price> price)>; // none: it isn't for sale
    StallPrice(const std::string& ID, Answer answer);

protected:
    void OnDestroy() override;

private:
    void Ok();

    Answer m_answer;
};

// All that could be sold, with its tip beside it.
class GameStallUpload : public TradeDialog {
public:
    explicit GameStallUpload(const std::string& ID);

protected:
    void UpDatedataM() override;
    void OnDestroy() override;

private:
    void MakeCells();
    void Select(int index);
    void OpenStallPrice();

    std::vector<RefTo<RDWndItemCtrl>> m_PakageItemList;
    int m_selected = -1;
};

// The lines of GameStallLog; new ones appear by themselves.
class StallLog : public TradeDialog {
public:
    explicit StallLog(const std::string& ID);

private:
    void ShowNewLines();

    size_t m_LogCount = 0;
};
