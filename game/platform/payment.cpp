#include "game/platform/payment.h"

#include "common/cipher_keys.h"
#include "common/digest.h"
#include "common/encoding.h"
#include "common/json.h"
#include "common/text.h"
#include "game/base/debug.h"
#include "game/base/now.h"
#include "game/data/language_texts.h"
#include "game/gui/app_delegate.h"
#include "game/gui/controls/message_box.h"
#include "game/net/http_client_manager.h"
#include "game/net/veltor_utility.h"
#include "game/platform/platform_sdk.h"
#include "game/platform/sdk_delegate.h"
#include "game/platform/urls_manager.h"
#include "game/platform/web_view_box.h"
#include "game/player/game_manager.h"
#include "game/session/cloud_mode.h"
#include "game/session/game_status.h"
#include "game/session/server_list.h"
#include "game/session/start_setting.h"

#include "engine/core/clock.h"
#include "engine/core/device.h"
#include "engine/web/request.h"

namespace {

using Way = Payment::Way;

void Show(int run, int number)
{
    MessageBox::Tell(MultiLanguageManager::Instance().GetText(run + number));
}

// How an order may be paid, by the way, the service's channel and the scene; the first row that fits counts.
enum class Through { Phone, Page, Browser };
struct Route {
    Way way;
    int channel;         // 0: any
    const char* scene;   // none: any
    const char* inOrder; // a text that the address must have
    Through through;
    PAY_PLATFORM platform = PAY_PLATFORM::NONE;
};
constexpr Route kRoutes[] = {
    {Way::Alipay, 0, "H5Url", nullptr, Through::Browser},
    {Way::Alipay, 19, nullptr, nullptr, Through::Phone, PAY_PLATFORM::ALIPAY_NOW_PAY},
    {Way::Alipay, 6, "H5", nullptr, Through::Page},
    {Way::Alipay, 16, nullptr, nullptr, Through::Phone, PAY_PLATFORM::ALIPAY_TENGTREN_PAY},
    {Way::Alipay, 0, nullptr, nullptr, Through::Phone, PAY_PLATFORM::ALIPAY},
    {Way::WeChat, 0, "H5Url", nullptr, Through::Browser},
    {Way::WeChat, 20, nullptr, nullptr, Through::Phone, PAY_PLATFORM::WECHAT_MINI_PROGRAM},
    {Way::WeChat, 19, "H5", nullptr, Through::Browser},
    {Way::WeChat, 19, nullptr, nullptr, Through::Phone, PAY_PLATFORM::WECHAT_NOW_PAY_WAP},
    {Way::WeChat, 17, nullptr, "mini_programid", Through::Phone, PAY_PLATFORM::WECHAT_MINI_WFT_PROGRAM},
    {Way::WeChat, 17, "H5", nullptr, Through::Page},
    {Way::WeChat, 16, nullptr, nullptr, Through::Phone, PAY_PLATFORM::WECHAT_TENGTREN_PAY},
    {Way::WeChat, 0, nullptr, nullptr, Through::Phone, PAY_PLATFORM::WECHAT},
};

const Route& RouteOf(Way way, const GatewayReply& order)
{
    for (const Route& route : kRoutes)
        if (route.way == way && (!route.channel || route.channel == order.channelId) &&
            (!route.scene || order.paySence == route.scene) &&
            (!route.inOrder || order.data.find(route.inOrder) != order.data.npos))
            return route;
    return kRoutes[0]; // the last row of each way fits all
}

} // namespace

void Payment::DecodeKey(std::string_view crypted)
{
    m_AgentKey = VeltorUtility::DoRJDecrypt(crypted, common::CipherKeys::Get("agent_key.key")).value_or("");
}

bool Payment::Order(Way way, int money, const std::string& customParam, Done done)
{
    const uint32_t user = GameStatus::Instance().m_UserID;
    if (m_AgentKey.empty() || user == 0) {
        CDebug::LogError("An order can't be signed yet: {}", user == 0 ? "userid = 0" : "m_AgentKey = null");
        return false;
    }
    const std::string zone = ServerList::Site("m_AreaID"), now = std::to_string(UnixTime()),
                      type = way == Way::Alipay ? "alipay" : "wechatpay",
                      package = GameStartConfigDataPool::Instance().GetGameStartSetting().m_Package;
    const std::string sign =
        common::Md5HexUpper(fmt::format("{}{}{}android{}{}{}{}", zone, user, type, package, money, now, m_AgentKey));
    std::string text = fmt::format("act=apppay&game=rj3d&zoneid={}&userid={}&paytype={}&clienttype=android&bundleid={}"
                                   "&rechargeamount={}&clientip={}&unixtime={}&sign={}",
                                   zone, user, type, package, money, PlatformSDK::Instance().GetUUID(), now, sign);
    if (!customParam.empty())
        text += "&customparameter=" + common::FormEncode(customParam);
    text += fmt::format("&rjpoint={}&subpackageid={}", PlatformSDK::Instance().GetRjPoint(),
                        ServerList::Site("m_SubPackageId"));
    CDebug::Log("an order of {0} by {1}", money, type);
    return m_net.Send(9, text, std::move(done));
}

bool Payment::QueryBonus(Done done)
{
    if (m_AgentKey.empty()) {
        CDebug::LogError("m_AgentKey = null");
        return false;
    }
    const std::string zone = ServerList::Site("m_AreaID"), now = std::to_string(UnixTime());
    return m_net.Send(9,
                      fmt::format("act=rechargereward&zoneid={}&unixtime={}&sign={}", zone, now,
                                  common::Md5HexUpper(zone + now + m_AgentKey)),
                      std::move(done));
}

bool Payment::RequestPayResult(const std::string& orderId, Done done)
{
    return !orderId.empty() && m_net.Send(9, "mod=richv2payapi&act=getpayresult&orderid=" + orderId, std::move(done));
}

void Payment::GetDouyinLivePreOrderInfo(int money, const std::string& productId, const std::string& productName,
                                        const std::string& productDesc, DouyinPreOrderCallback done)
{
    if (m_AgentKey.empty() || GameStatus::Instance().m_UserID == 0)
        return CDebug::LogError("An order can't be made yet: m_agentKey = null or userid = 0");
    const nlohmann::json sdk = nlohmann::json::parse(PlatformSDK::CallText("getSDKInfo"), nullptr, false);
    if (!sdk.is_object())
        return MessageBox::Tell("SdkInfo无法转化为json");
    const OrderedJson body = {{"aid", TextOf(sdk, "appId")},
                              {"product_id", productId},
                              {"product_name", productName},
                              {"product_desc", productDesc},
                              {"product_amount", money},
                              {"sdk_open_id", TextOf(sdk, "userId")},
                              {"actual_amount", money},
                              {"risk_control_info", TextOf(sdk, "riskControlInfo")},
                              {"extra_info", ServerList::Site("m_AreaID")}};
    HttpClientManager::Instance().Post(
        UrlsManager::Instance().GetUnifiedPayUrl() + "/V2/Pay/GetDouyinLivePreOrderInfo", body.dump(),
        "getDouyinLivePreOrderInfo", {{"Content-Type", "application/json;charset=utf-8"}},
        [done = std::move(done)](int code, const std::string& tag, const std::string&,
                                 const std::optional<std::string>& data) {
            const nlohmann::json read = nlohmann::json::parse(data.value_or(""), nullptr, false);
            CDebug::Log("{0}: {1}", tag, TextOf(read, "code"));
            if (code != 200 || !read.is_object())
                return Show(MultiLanguageManager::U8TEXT, 34);
            done(TextOf(read, "sdk_param"), common::WholeNumber<int>(TextOf(read, "code")).value_or(-1),
                 TextOf(read, "message"));
        },
        AskedBy(Owner::Account));
}

// ---- From the order to the payment

void PayHelper::Buy(Way way, int money, const std::string& productName, const std::string& customParam,
                    std::function<void(const GatewayReply&)> refused)
{
    if (m_payment.IsBusy())
        return Show(MultiLanguageManager::MSGBOX_TEXT, 3);
    if (way == Way::WeChat && !PlatformSDK::Instance().HasPayPlatform(PAY_PLATFORM::WECHAT))
        return Show(MultiLanguageManager::MSGBOX_TEXT, 5);
    PlatformSDK::Instance().m_PayValue = money;
    m_payment.Order(way, money, customParam,
                    [this, way, money, productName, refused = std::move(refused),
                     stay = Stay(Owner::Account)](const GatewayReply& order) {
                        if (!stay)
                            return;
                        if (order.state == 1)
                            Continue(way, money, productName, order);
                        else if (refused)
                            refused(order);
                        else
                            MessageBox::Tell(order.message);
                    });
}

void PayHelper::Continue(Way way, int money, const std::string& productName, const GatewayReply& order)
{
    if (CloudMode::CloudClient)
        return;
    if (way == Way::Alipay)
        PlatformSDK::Instance().m_PayValue = money;
    SDKDelegate::Instance().ReportStartPayData(money, order.orderNo, productName);
    const Route& route = RouteOf(way, order);
    if (route.through == Through::Phone)
        return PlatformSDK::Instance().Pay(route.platform, order.data);
    const std::string address = common::FormDecode(order.data);
    CDebug::Log("pay url:{0}", engine::PublicAddress(address));
    if (route.through == Through::Browser) {
        if (!address.empty())
            engine::Device::OpenWebAddress(address);
        return;
    }
    ShowPayWebView(address, order.referer);
    GameStatus::Instance().m_ShowPayWebView = true;
}

void PayHelper::ShowPayWebView(const std::string& address, const std::string& referer)
{
    constexpr const char* kName = "H5支付";
    if (CloudMode::CloudClient)
        return;
    GWebBoxMgr& box = GWebBoxMgr::Instance();
    if (box.GetWebBox(kName)) // it would keep the referer of the order before
        box.CloseWebBox();
    box.NewWebBox(kName, {0, 0}, AppDelegate::GetVisibleSize(), address,
                  "NoAutoResize|NoBorder|HTTPHeader=" + OrderedJson{{"referer", referer}}.dump(), {});
}
