// Money becomes ingots: fixed amounts and one of the player's choice, each with its bonus. A channel's own payment
// begins at once; without a channel the player chooses how to pay beside the amount.
#pragma once

#include "game/platform/payment.h"
#include "game/windows/trade/trade_dialog.h"

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

class PaymentWnd : public TradeDialog {
public:
    explicit PaymentWnd(const std::string& ID);

    // A code that another phone pays by. The service is asked for the order's result until it is there; an order
    // without a number only shows. False when there is no place for it.
    bool ShowQrcodeWnd(bool on, const std::string& text, const std::string& orderId = {});
    void FinishPay(const std::string& message);

protected:
    void UpDatedataM() override;

private:
    struct Bonus {
        int min, max, percent; // max isn't in it any more
    };
    struct Product {
        std::string id, name, desc, customParam;
    };

    void QueryBonus();
    void SetBonusList(std::string_view list);
    int GetBonus(int money) const;
    void UpdateBonusPercentUI() const;
    void ShowPercent(RDWndBase& button, int percent) const;

    void Charge(const RDWndBase& button, int money);
    void StartPay(int money);
    void PayThroughChannel(int money, const std::string& customParam) const;
    std::string GetGoodsName(int money) const;
    void Pay(Payment::Way way);

    std::vector<Bonus> m_BonusList;
    uint32_t m_Rate = 100; // ingots for one of money
    Product m_product;

    std::string m_OrderID;                             // whose result is asked for
    std::optional<uint32_t> m_RequestGetPayResultTick; // when it was asked last
};
