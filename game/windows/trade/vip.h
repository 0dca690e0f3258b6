// What a VIP level brings: actions that the player may use while he has it, or buys one by one.
#pragma once

#include "game/protocol/shop_messages.h"
#include "game/windows/trade/trade_dialog.h"

#include <map>
#include <optional>
#include <string>
#include <vector>

class GUITip;

class VipWnd : public TradeDialog {
public:
    struct INFO {
        bool active = false;
        int time = -1; // seconds left; -1 without a limit, or when it isn't active
        uint32_t price = 0;
    };
    explicit VipWnd(const std::string& ID);

    void ShowActions(const protocol::VipItemListAck& actions);
    void ShowLevels(const protocol::VipLevelListAck& levels);
    static void AskForActions();

    int GetLevel() const { return m_Level; }
    int GetPassedTime() const { return std::max(m_PassedTime, 0); }
    const protocol::VIP_LEVEL* FindLevel(int level) const;

protected:
    void UpDatedataM() override;

private:
    static constexpr int kLevels = 8, m_PageSize = 8; // levels from 0

    void OnSecond();
    void SortActions();
    void ShowFilter();
    void ShowPage(int page);

    int m_Level = 0, m_LevelFilter = -1, m_CurPage = 0;
    bool m_FilterLower = false;
    int m_RemainTime = -1, m_PassedTime = -1;
    std::optional<int> m_checkAt; // seconds after the last answer: something ends then
    std::vector<uint16_t> m_ItemList, m_ShowList;
    std::map<uint16_t, INFO> m_Items;
    std::map<uint16_t, protocol::VIP_LEVEL> m_VipLevelInfo;
};

// One action in the window: used, or bought.
class VipAction : public TradeDialog {
public:
    VipAction(const std::string& ID, RDWndBase* parent);
    void SetActionInfo(uint16_t id, const VipWnd::INFO& info);

private:
    void Press();
    void FillTip(GUITip& tip) const;

    uint16_t m_ActionId = 0;
    VipWnd::INFO m_info;
};

// Which level is bought.
class VipLevelSel : public TradeDialog {
public:
    explicit VipLevelSel(const std::string& ID);

private:
    static constexpr int kChoices = 7;
    void Choose(int index);
    void Buy();
    int m_SelectIndex = -1;
};
