// One of the player's things goes on sale in the treasure house, with pictures of its tip and its icon.
#pragma once

#include "game/cells/wnd_item_ctrl.h"
#include "game/gui/wnd_ref.h"

#include "engine/gfx/sprite.h"

#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <string>

class CbgItemSale {
public:
    // In "BottomMineWnd" and "ShowCapTipWnd" of the window, while that page is looked at.
    CbgItemSale(RDWndBase& window, std::function<bool()> isOpen);
    ~CbgItemSale();
    CbgItemSale(const CbgItemSale&) = delete;
    CbgItemSale& operator=(const CbgItemSale&) = delete;

    void Step(); // once in each pass

private:
    // What was in the cell and in the fields when the player pressed the button. Only that is ever offered, and only as
    // long as it lies there.
    struct Offer {
        uint64_t item = 0;
        int64_t icon = 0;
        uint32_t price = 0, count = 0; // hundredths
        std::optional<std::string> tipUrl, iconUrl;
    };

    RDWndItemCtrl* Cell() const;
    const ItemGUIData* Item() const; // none for an empty cell
    void OnMoved();
    void OnPrice();
    void Sell();
    void Confirm();
    void Refresh();
    void Send();

    void CaptureTip();
    void KeepTip();
    void OnIcon(int64_t id, std::shared_ptr<engine::Sprite> sprite);
    using Uploaded = std::function<void(const std::string& address)>;
    void Upload(const std::string& key, const std::string& png, Uploaded done);

    RDWndBase& m_window;
    const std::function<bool()> m_isOpen;
    const bool m_EnableUploadTip;
    std::optional<uint32_t> m_NowCangbaogeSellItem; // when the last one was offered
    std::optional<Offer> m_offer;
    uint32_t m_offers = 0; // so far: answers for earlier ones don't count

    std::string m_tip, m_icon; // PNG of what lies in the cell
    int m_DelayCapture = 0;    // passes until the tip is laid out
    int64_t m_loading = 0;     // the icon that is on its way
    RDPoint m_ShowCapTipScrollWndOldPos;
};
