#include "game/windows/trade/payment_wnd.h"

#include "common/letter_case.h"
#include "common/text.h"
#include "game/base/debug.h"
#include "game/base/timer_manager.h"
#include "game/data/language_texts.h"
#include "game/gui/controls/message_box.h"
#include "game/gui/controls/wnd_image.h"
#include "game/gui/gui_form_manager.h"
#include "game/login/id_card_verify.h"
#include "game/platform/sdk_delegate.h"
#include "game/session/game_status.h"

#include <fmt/format.h>

#include <algorithm>

namespace {

const std::string kBack = "PaymentWnd\\BackWnd\\";

const bool s_knowsPaymentWnd =
    GUIFormManager::Know<PaymentWnd>() &&
    MessageBox::FillOk(OPENURL_ADD_YUANBAO, [](MessageBox&) { GUIFormManager::Instance().ToggleByName("PaymentWnd"); });

std::string ButtonName(int number)
{
    return fmt::format("PaymentWnd\\ChargeWnd\\BtnBg{}", number);
}

// The first of them that isn't empty.
std::string PropertyOf(const RDWndBase& button, const char* name, const char* otherName)
{
    const std::string& value = button.GetWndProperty(name);
    return value.empty() ? button.GetWndProperty(otherName) : value;
}

} // namespace

PaymentWnd::PaymentWnd(const std::string& ID) : TradeDialog(ID)
{
    const int buttons = GetUserData(0) ? int(GetUserData(0)) : 7;
    const auto number = [](RDWndBase& button, int product) {
        if (button.GetWndProperty("productId").empty())
            button.AddWndProperty("productId", std::to_string(product));
    };
    for (int i = 1; i <= buttons; ++i) {
        RDWndBase* const back = GetChildM(ButtonName(i));
        RDWndBase* const button = back ? back->FindChildM("BtnCharge") : nullptr;
        if (!button)
            break;
        number(*button, i);
        for (RDWndBase* const part : {back, button})
            part->SetOnPress([this, button, back](EventDataD&) { Charge(*button, int(back->GetWndParam())); });
    }
    OnChildUp(kBack + "OrderWnd\\AliPayBG", [this] { Pay(Payment::Way::Alipay); });
    OnChildUp(kBack + "OrderWnd\\WechatBG", [this] { Pay(Payment::Way::WeChat); });
    SetChildText(kBack + "OrderWnd\\CompanyName", LanguageText(339));
    if (RDWndBase* const confirm = GetChildM(kBack + "OtherWnd\\Btn_Confirm")) {
        number(*confirm, buttons + 1);
        confirm->SetOnPress([this, confirm](EventDataD&) {
            constexpr int kNoNumber = 511, kTooMuch = 510, kMost = 100'000'000;
            const uint64_t money = NumberOf(kBack + "OtherWnd\\Cash");
            if (money == 0 || money >= kMost)
                return MessageBox::Tell(LanguageText(money == 0 ? kNoNumber : kTooMuch));
            Charge(*confirm, int(money));
        });
    }
    UpdateBonusPercentUI();
    QueryBonus();
}

// ---- The bonus

void PaymentWnd::QueryBonus()
{
    PayHelper::Instance().GetPayment().QueryBonus([this, self = WndRef(this)](const GatewayReply& reply) {
        if (!self.Get() || !IsLiveM() || !reply.HasAnswer())
            return;
        if (reply.state != 1)
            return MessageBox::Tell(reply.message);
        m_Rate = reply.rate;
        if (!reply.data.empty())
            SetBonusList(reply.data);
        UpdateBonusPercentUI();
    });
}

// "1,50,0|50,100,5"
void PaymentWnd::SetBonusList(std::string_view list)
{
    m_BonusList.clear();
    for (const std::string_view entry : common::Split(list, '|')) {
        const auto parts = common::Split(entry, ',');
        const auto value = [&](size_t i) { return common::WholeNumber<int>(parts[i]).value_or(0); };
        if (parts.size() >= 3)
            m_BonusList.push_back({value(0), value(1), value(2)});
    }
}

int PaymentWnd::GetBonus(int money) const
{
    const auto found =
        std::ranges::find_if(m_BonusList, [&](const Bonus& bonus) { return bonus.min <= money && money < bonus.max; });
    return found == m_BonusList.end() ? 0 : found->percent;
}

void PaymentWnd::UpdateBonusPercentUI() const
{
    for (int i = 1; RDWndBase* const button = GetChildM(ButtonName(i)); ++i) {
        const RDWndBase* const amount = button->FindChildM("BtnCharge");
        if (!amount)
            return;
        std::string text = amount->GetTextM(); // a sign of money, then the number
        text.erase(0, text.find_first_of("0123456789"));
        ShowPercent(*button, GetBonus(common::WholeNumber<int>(text).value_or(0)));
    }
}

// The number is made of pictures of its digits.
void PaymentWnd::ShowPercent(RDWndBase& button, int percent) const
{
    constexpr int64_t kZero = 1853200033;
    constexpr int kMostDigits = 10;
    const std::string digits = percent != 0 ? std::to_string(percent) : "";
    button.ShowChild("percent", percent != 0);
    button.ShowChild("bonus", percent != 0);
    for (int i = 0; i < kMostDigits; ++i) {
        const std::string name = fmt::format("bonus_num{}", i);
        RDWndBase* digit = button.FindChildM(name);
        if (i >= int(digits.size())) {
            if (digit)
                digit->SetVisibleM(false);
            continue;
        }
        if (!digit) {
            digit = new RDWndImage(name, &button, 0, 0, 0);
            digit->SetEnableM(false);
        }
        digit->SetPosM(10 * i - 10 * int(digits.size()) + 32, 37);
        digit->SetImageID(kZero + std::max(digits[size_t(i)] - '0', 0));
        digit->SetVisibleM(true);
    }
}

// ---- Paying

void PaymentWnd::Charge(const RDWndBase& button, int money)
{
    const std::string ingots = std::to_string(int64_t(m_Rate) * money) + LanguageText(438);
    m_product = {PropertyOf(button, "id", "productId"), PropertyOf(button, "name", "productName"),
                 PropertyOf(button, "desc", "productDesc"), button.GetWndProperty("customParam")};
    for (std::string* const text : {&m_product.name, &m_product.desc})
        if (text->empty())
            *text = ingots;
    CDebug::Log("product id = {0}, name = {1}, desc = {2}", m_product.id, m_product.name, m_product.desc);
    StartPay(money);
}

void PaymentWnd::StartPay(int money)
{
    const std::string& channel = GameStatus::Instance().m_OemPlatform;
    if (channel.empty()) { // the player goes on beside the amount
        const int percent = GetBonus(money);
        SetChildText(kBack + "OrderWnd\\BonusPercent", fmt::format("{}%", percent));
        for (const char* const part : {"OrderWnd\\BonusPercent", "OrderWnd\\Text7"})
            ShowChild(kBack + part, percent != 0);
    } else if (channel == "douyin") {
        PayHelper::Instance().GetPayment().GetDouyinLivePreOrderInfo(
            money, m_product.id, GetGoodsName(money), m_product.desc,
            [this, self = WndRef(this), money](const std::string& order, int code, const std::string& message) {
                if (code != 0)
                    return MessageBox::Tell(message);
                if (self.Get())
                    PayThroughChannel(money, order);
            });
    } else {
        PayThroughChannel(money, m_product.customParam);
    }
}

void PaymentWnd::PayThroughChannel(int money, const std::string& customParam) const
{
    SDKDelegate::Instance().Pay(money, m_product.id, GetGoodsName(money), m_product.desc, 1, customParam);
}

std::string PaymentWnd::GetGoodsName(int money) const
{
    return m_product.name.empty() ? std::to_string(int64_t(m_Rate) * money) + LanguageText(438) : m_product.name;
}

void PaymentWnd::Pay(Payment::Way way)
{
    constexpr int kUnderWay = 506, kNoAmount = 509;
    const int money = int(std::min<uint64_t>(NumberOf(kBack + "OrderWnd\\RMB"), INT32_MAX));
    if (PayHelper::Instance().GetPayment().IsBusy())
        return MessageBox::Tell(LanguageText(kUnderWay));
    if (money == 0)
        return MessageBox::Tell(LanguageText(kNoAmount));
    PayHelper::Instance().Buy(way, money, m_product.name, m_product.customParam, [](const GatewayReply& order) {
        if (order.HasAnswer())
            IdCardVerify::Instance().CheckPayment(order.state, order.message);
    });
}

// ---- Paying by a code

bool PaymentWnd::ShowQrcodeWnd(bool on, const std::string& text, const std::string& orderId)
{
    auto* const picture = Part<RDWndImage>(kBack + "ConfirmWnd\\QR_Code");
    if (!picture)
        return false;
    on = on && !text.empty();
    m_OrderID = on ? orderId : "";
    ShowChild(kBack + "ConfirmWnd", on);
    if (on)
        return picture->GenerateQrCode(text);
    picture->ClearDrawSprite();
    return true;
}

void PaymentWnd::FinishPay(const std::string& message)
{
    ShowQrcodeWnd(false, "");
    MessageBox::Tell(message);
}

void PaymentWnd::UpDatedataM()
{
    constexpr uint32_t kPause = 3000;
    TradeDialog::UpDatedataM();
    const uint32_t now = TimerManager::Instance().g_curTime;
    if (m_OrderID.empty() || (m_RequestGetPayResultTick && now - *m_RequestGetPayResultTick <= kPause))
        return;
    const bool isAsked = PayHelper::Instance().GetPayment().RequestPayResult(
        m_OrderID, [this, self = WndRef(this), order = m_OrderID](const GatewayReply& reply) {
            if (self.Get() && order == m_OrderID && common::SmallLetters(reply.data) == "true")
                FinishPay("支付成功");
        });
    if (isAsked)
        m_RequestGetPayResultTick = now;
}
