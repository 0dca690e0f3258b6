#include "sample/server/portal_pages.h"

#include "common/digest.h"

#include <fmt/format.h>
#include <qrencode.h>

#include <memory>
#include <sstream>

namespace sample {
namespace {

using nlohmann::json;

// The app's colours and buttons, so that nobody notices where the app ends.
constexpr auto kLook = R"(
:root{--page:#f7f5f1;--card:#fff;--title:#0d0d0d;--text:#333;--hint:#85807a;--line:#e6e1d8;--price:#c24a12}
.dark{--page:#141414;--card:#1d1d1d;--title:#fff;--text:#ebd9cb;--hint:#979797;--line:#333;--price:#ffbf35}
*{box-sizing:border-box;-webkit-tap-highlight-color:transparent}
body{margin:0;background:var(--page);color:var(--text);font:14px/1.6 'Noto Sans CJK SC',sans-serif}
header{position:sticky;top:0;z-index:1;height:44px;line-height:44px;text-align:center;font-size:18px;
 color:var(--title);background:var(--page)}
.full header{height:91px;padding-top:47px}
header a{position:absolute;left:0;width:44px;height:44px}
header a::before{content:'';position:absolute;left:20px;top:15px;width:12px;height:12px;border:solid var(--title);
 border-width:0 0 2px 2px;transform:rotate(45deg)}
main{padding:8px 16px 32px}
.card{background:var(--card);border-radius:10px;padding:14px 16px;margin-bottom:12px}
.gold,.plain{display:block;width:100%;height:44px;line-height:44px;margin-top:12px;border:0;border-radius:22px;
 text-align:center;text-decoration:none;font:bold 16px/44px 'Noto Sans CJK SC',sans-serif;color:#4a2c05;
 background:linear-gradient(#ffd65c,#ffb347)}
.plain{background:none;border:1px solid var(--line);color:var(--text);font-weight:400;line-height:42px}
.price{color:var(--price);font-weight:bold;font-size:18px}.hint{color:var(--hint);font-size:12px}
.grid{display:grid;gap:10px;grid-template-columns:1fr 1fr}.grid .card{margin:0;padding:10px}
img{width:100%;border-radius:8px;display:block}
)";

// What closes a page of the app from inside.
constexpr auto kCloseLink = "rjbk://closecbg";

struct Page {
    std::string title, body;
    std::string back = kCloseLink; // "": the app's own bar stands above
    bool isFull = false;           // lies under the phone's status bar too
    int status = 200;
};

WebAnswer Html(const Page& page, bool dark)
{
    std::string text = "<!doctype html><meta charset=utf-8><meta name=viewport content='width=device-width'><title>" +
                       page.title + "</title><style>" + kLook + "</style>";
    text += fmt::format("<body class='{} {}'>", dark ? "dark" : "", page.isFull ? "full" : "");
    if (!page.back.empty())
        text += fmt::format("<header><a id=back href='{}'></a>{}</header>", page.back, page.title);
    text += "<main>" + page.body + "</main>";
    return {.status = page.status, .body = text, .contentType = "text/html; charset=utf-8"};
}

std::string Argument(const json& arguments, const char* name)
{
    return arguments.value(name, "");
}

// Eight prizes around the button. Its buttons talk to the app; the draw itself is asked for here.
WebAnswer Lottery(const json& arguments, const json& settings, bool dark)
{
    if (!IsUsersLottery(arguments, settings))
        return Html({.title = "每日抽奖", .body = "<p>签名错误", .isFull = true, .status = 403}, dark);
    constexpr auto kWheel = R"html(
<style>#wheel{display:grid;grid-template-columns:repeat(3,1fr);gap:8px}#wheel>*{height:96px;margin:0;padding:8px;
 text-align:center;font-size:12px}#wheel img{width:52px;margin:0 auto 2px}#wheel .on{outline:3px solid #ffb347}
 #draw{border-radius:10px;font-size:20px}</style>
<div id=wheel></div><p id=won class=hint style='text-align:center;min-height:22px'>每次抽奖消耗10积分</p>
<button class=gold id=prize onclick="Value.postMessage('prize')">我的奖品</button>
<button class=plain id=integral onclick="Value.postMessage('integral')">赚积分</button>
<script>
const prizes = [['badge', '河灯徽章'], ['packet3', '3元红包'], ['cloud1', '云设备1天'], ['ticket10', '10元充值券']];
const cells = [0, 1, 2, 3, -1, 0, 3, 1, 2], round = [0, 1, 2, 5, 8, 7, 6, 3];
wheel.innerHTML = cells.map(cell => cell < 0 ? '<button class=gold id=draw>抽奖</button>'
    : `<div class=card><img src='/pictures/goods/${prizes[cell][0]}.png'>${prizes[cell][1]}</div>`).join('');
draw.onclick = async () => {
    draw.disabled = true;
    localStorage.turn = localStorage.turn || Date.now(); // the same until it is answered: nobody pays twice
    const patience = new AbortController();
    setTimeout(() => patience.abort(), 10000);
    const answer = await fetch('/qvxIntegral/draw' + location.search + '&turn=' + localStorage.turn,
        {signal: patience.signal}).then(reply => reply.json()).catch(() => null);
    if (answer) delete localStorage.turn;
    if (answer && answer.prize) {
        const last = 16 + round.findIndex(place => prizes[cells[place]][1] === answer.prize);
        for (let step = 0; step <= last; ++step) {
            for (const cell of wheel.children) cell.classList.remove('on');
            wheel.children[round[step % 8]].classList.add('on');
            await new Promise(done => setTimeout(done, 50 + step * 8));
        }
        won.textContent = '恭喜获得 ' + answer.prize;
    } else if (answer) {
        Value.postMessage('integral');
    } else {
        won.textContent = '网络不给力，请稍后再试~';
    }
    draw.disabled = false;
};
back.onclick = () => { Value.postMessage('back'); return false; };
</script>)html";
    return Html({.title = "每日抽奖", .body = kWheel, .isFull = true}, dark);
}

// What players sell to each other.
WebAnswer TradingShop(bool dark)
{
    struct Offer {
        const char *picture, *name, *server;
        int price;
    };
    constexpr Offer kOffers[]{{"sword", "竹节剑 +7", "浮灯一区", 68},    {"staff", "萤石杖", "浮灯二区", 35},
                              {"pendant", "铜灯佩", "苇桥一区", 120},    {"lantern", "纸灯外观", "浮灯一区", 18},
                              {"sachet", "蛾粉香囊×20", "晚汀一区", 12}, {"cushion", "苇编坐垫", "苇桥一区", 25}};
    std::string cards;
    for (const Offer& offer : kOffers)
        cards += fmt::format("<div class=card><img src='/pictures/goods/{}.png'>{}<div class=hint>{}</div>"
                             "<span class=price>¥{}</span><button class=plain onclick=\"this.textContent = "
                             "this.textContent === '收藏' ? '已收藏' : '收藏'\">收藏</button></div>",
                             offer.picture, offer.name, offer.server, offer.price);
    return Html({.title = "交易行", .body = "<div class=grid>" + cards + "</div>", .isFull = true}, dark);
}

// One link of each kind that a page may have.
WebAnswer Links(bool dark)
{
    return Html({.title = "灯节活动",
                 .body = "<a class=plain id=page href=/pages/inside.html>另一页</a>"
                         "<a class=plain id=pay href=weixin://wap/pay?prepayid=1>微信支付</a>"
                         "<a class=plain id=alipay href='alipays://platformapi/startapp?appId=1'>支付宝</a>"
                         "<a class=plain id=file href=file:///etc/hostname>文件</a>"
                         "<button class=plain id=script "
                         "onclick=\"location.href='weixin://wap/pay?prepayid=2'\">脚本支付</button>"},
                dark);
}

WebAnswer ServiceChat(bool dark)
{
    return Html({.title = "在线客服",
                 .body = "<div class=card>您好，请问有什么可以帮您？</div><a class=gold id=qq "
                         "href='mqqwpa://im/chat?chat_type=wpa&uin=800000001'>联系客服</a>",
                 .back = {}},
                dark);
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

bool IsUsersLottery(const json& arguments, const json& settings)
{
    return Argument(arguments, "usersSign") ==
           common::Md5Hex(settings.value("couponKey", "") + Argument(arguments, "unixTime") +
                          Argument(arguments, "platformUsrId"));
}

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
    if (!code) // nothing, or more than one holds
        return {};
    constexpr int kMargin = 4;
    const int side = code->width + 2 * kMargin;
    std::string path;
    for (int at = 0; at < code->width * code->width; ++at)
        if (code->data[at] & 1)
            path += fmt::format("M{} {}h1v1h-1z", at % code->width + kMargin, at / code->width + kMargin);
    return fmt::format("<svg xmlns=\"http://www.w3.org/2000/svg\" width=\"{0}\" height=\"{0}\" viewBox=\"0 0 {1} {1}\">"
                       "<rect width=\"{1}\" height=\"{1}\" fill=\"#fff\"/><path d=\"{2}\"/></svg>",
                       side * 8, side, path);
}

WebAnswer PayPage(const std::string& orderNo, const std::string& what, double amount, bool dark)
{
    // Who has paid goes back to the app, not to this page.
    const std::string body = fmt::format("<div class=card style='text-align:center'><div class=hint>{1}</div>"
                                         "<div class=price style='font-size:34px'>¥{2:.2f}</div>"
                                         "<div class=hint>订单 {0}</div></div>"
                                         "<a class=gold id=done href='/pay/done?order={0}' "
                                         "onclick='location.replace(this.href); return false'>确认付款</a>",
                                         orderNo, what, amount);
    return Html({.title = "收银台", .body = body}, dark);
}

WebAnswer PaidPage(const std::string& text, bool dark)
{
    const bool isKnown = !text.empty();
    return Html({.title = "收银台",
                 .body = fmt::format("<div class=card style='text-align:center'><div class=price>{}</div>{}</div>"
                                     "<a class=gold href='{}'>返回</a>",
                                     isKnown ? "付款成功" : "订单不存在", text, kCloseLink),
                 .status = isKnown ? 200 : 404},
                dark);
}

WebAnswer PortalPage(const WebQuery& query, const json& settings, bool dark)
{
    const json arguments = QueryArguments(query.query);
    if (query.path.starts_with("/qvxIntegral/"))
        return Lottery(arguments, settings, dark);
    if (query.path.ends_with("/code.svg"))
        return {.body = QrPicture(Argument(arguments, "text")), .contentType = "image/svg+xml"};
    if (query.path.ends_with("/links.html"))
        return Links(dark);
    if (query.path.ends_with("/chat.html"))
        return ServiceChat(dark);
    if (query.path.ends_with("/shop.html"))
        return TradingShop(dark);
    if (query.path.find("/protocol/") != std::string::npos)
        return Html({.title = "协议",
                     .body = "<div class=card>1. 请提交真实的账号信息，以便核实。<p>2. 申诉期间账号可以照常使用。"
                             "<p>3. 结果会通过短信告诉您。</div>",
                     .back = {}},
                    Argument(arguments, "themeModel") == "2");
    return Html({.title = "浮灯洲",
                 .body = "<div class=card><img src=/pictures/festival.png><p>傍晚放灯，河面上都是光。</p></div>"},
                dark);
}

} // namespace sample
