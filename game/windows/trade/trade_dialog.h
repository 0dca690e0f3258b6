// What the windows of markets, malls and stalls have in common: a look of their own name, a way out, and children that
// may be missing in a look.
//
//     class MarketBuy : public TradeDialog {
//     public:
//         explicit MarketBuy(const std::string& ID) : TradeDialog(ID) { OnChildUp("OK", [this] { Buy(); }); }
//     };
#pragma once

#include "game/cells/wnd_item_ctrl.h"
#include "game/gui/wnd_base.h"
#include "game/gui/wnd_ref.h"
#include "game/protocol/item_records.h"
#include "game/stores/line_watch.h"

#include <functional>
#include <string>
#include <string_view>

class TradeDialog : public RDWndBase {
public:
    // Loads "ID.lay", or runs the script "ID.lua". "Close", "CANCEL", "Cancel" and "BtnCancel" close it.
    explicit TradeDialog(const std::string& ID, RDWndBase* parent = nullptr, std::string_view look = {});

    // Instead of doing what the player has agreed to: it was about something else.
    static void TellChanged();

protected:
    uint64_t NumberOf(std::string_view path) const; // 0 where there is none, or too large a one
    // A field for a number, which has the focus from now on.
    void SetUpNumber(std::string_view path, int longest, std::string text) const;
    void PutInMiddle();
    // Once after each cut line: what was asked before isn't answered any more, and other people's things are forgotten.
    bool AsksAnew() { return m_line.WasCut(); }

    // OK does nothing once this window is gone.
    void Ask(const std::string& text, std::function<void()> ok) const;
    static std::string Currency(int type); // as the servers number it: 1 is "元宝", any other "金币"

    // A slot of somebody else's thing.
    static void Fill(ItemGUIDataCL& slot, const protocol::ITEM_INFO_64& item);
    // The tip of an item, laid out in a panel of the window.
    void ShowItemIn(std::string_view panel, const ItemGUIData& item);

private:
    LineWatch m_line;
};
