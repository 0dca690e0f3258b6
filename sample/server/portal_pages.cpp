#include "sample/server/portal_pages.h"

#include "common/digest.h"

#include <fmt/format.h>
#include <qrencode.h>

#include <memory>
#include <sstream>

namespace sample {
namespace {

using nlohmann::json;

WebAnswer Html(const std::string& title, const std::string& body, int status = 200)
{
    constexpr auto frame = "<!doctype html><meta charset=utf-8><meta name=viewport content='width=device-width'>"
                           "<title>{0}</title><style>body{{font:16px sans-serif;margin:24px;color:#35302a}}"
                           "a,button{{display:block;margin:12px 0;padding:12px;border:0;border-radius:8px;"
                           "background:#f6d9a8;color:#35302a;font-size:16px;text-decoration:none;width:100%;"
                           "box-sizing:border-box;text-align:left}}</style><h3>{0}</h3>{1}";
    return {.status = status, .body = fmt::format(frame, title, body), .contentType = "text/html; charset=utf-8"};
}

std::string Argument(const json& arguments, const char* name)
{
    return arguments.value(name, "");
}

// Its buttons talk to the app.
WebAnswer Lottery(const json& arguments, const json& settings)
{
    const std::string text =
        settings.value("couponKey", "") + Argument(arguments, "unixTime") + Argument(arguments, "platformUsrId");
    if (Argument(arguments, "usersSign") != common::Md5Hex(text))
        return Html("签名错误", "", 403);
    std::string buttons;
    for (const auto& [message, label] :
         {std::pair("back", "返回"), std::pair("prize", "我的奖品"), std::pair("integral", "积分不足")})
        buttons += fmt::format("<button id={0} onclick=\"Value.postMessage('{0}')\">{1}</button>", message, label);
    return Html("每日抽奖", buttons);
}

// One link of each kind that a page may have.
WebAnswer Links()
{
    return Html("灯节活动",
                "<a id=page href=/pages/inside.html>另一页</a>"
                "<a id=pay href=weixin://wap/pay?prepayid=1>微信支付</a>"
                "<a id=alipay href='alipays://platformapi/startapp?appId=1'>支付宝</a>"
                "<a id=file href=file:///etc/hostname>文件</a>"
                "<button id=script onclick=\"location.href='weixin://wap/pay?prepayid=2'\">脚本支付</button>");
}

WebAnswer ServiceChat()
{
    return Html("在线客服", "<a id=qq href='mqqwpa://im/chat?chat_type=wpa&uin=800000001'>联系客服</a>");
}

std::string Decoded(std::string_view text)
{
    std::string plain;
    for (size_t i = 0; i < text.size(); ++i)
        if (text[i] == '%' && i + 2 < text.size()) {
            plain += char(std::strtol(std::string(text.substr(i + 1, 2)).c_str(), nullptr, 16));
            i += 2;
        } else {
            plain += text[i];
        }
    return plain;
}

} // namespace

json QueryArguments(const std::string& query)
{
    json arguments = json::object();
    std::istringstream parts(query);
    for (std::string part; std::getline(parts, part, '&');)
        if (const size_t equals = part.find('='); equals != std::string::npos)
            arguments[part.substr(0, equals)] = Decoded(std::string_view(part).substr(equals + 1));
    return arguments;
}

std::string QrPicture(const std::string& text)
{
    const std::unique_ptr<QRcode, void (*)(QRcode*)> code(
        QRcode_encodeString(text.c_str(), 0, QR_ECLEVEL_M, QR_MODE_8, 1), QRcode_free);
    constexpr int Margin = 4;
    const int side = code->width + 2 * Margin;
    std::string path;
    for (int at = 0; at < code->width * code->width; ++at)
        if (code->data[at] & 1)
            path += fmt::format("M{} {}h1v1h-1z", at % code->width + Margin, at / code->width + Margin);
    return fmt::format("<svg xmlns=\"http://www.w3.org/2000/svg\" width=\"{0}\" height=\"{0}\" viewBox=\"0 0 {1} {1}\">"
                       "<rect width=\"{1}\" height=\"{1}\" fill=\"#fff\"/><path d=\"{2}\"/></svg>",
                       side * 8, side, path);
}

WebAnswer PayPage(const std::string& orderNo)
{
    return Html("示例支付", fmt::format("<p>订单 {0}</p><a id=done href='/pay/done?order={0}'>确认付款</a>", orderNo));
}

WebAnswer PaidPage(const std::string& text)
{
    return Html(text.empty() ? "订单不存在" : "付款成功", "<p>" + text, text.empty() ? 404 : 200);
}

WebAnswer PortalPage(const WebQuery& query, const json& settings)
{
    const json arguments = QueryArguments(query.query);
    if (query.path.starts_with("/qvxIntegral/"))
        return Lottery(arguments, settings);
    if (query.path.ends_with("/code.svg"))
        return {.body = QrPicture(Argument(arguments, "text")), .contentType = "image/svg+xml"};
    if (query.path.ends_with("/links.html"))
        return Links();
    if (query.path.ends_with("/chat.html"))
        return ServiceChat();
    return Html("浮灯洲", "<p>" + query.path.substr(query.path.rfind('/') + 1));
}

} // namespace sample
