#include "sample/server/register_service.h"

#include "common/base64.h"
#include "common/cipher_keys.h"
#include "common/digest.h"
#include "common/encoding.h"
#include "common/json.h"
#include "common/json_depth.h"
#include "common/letter_case.h"
#include "common/text.h"
#include "sample/server/accounts.h"
#include "sample/server/identities.h"

#include "game/protocol/tables.h"

#include <map>
#include <mutex>
#include <set>

namespace sample {
namespace {

using Fields = std::map<std::string, std::string>;

enum : int { kDone = 1, kRefused = 2, kNoPhone = 9006, kUnknownPhone = 301, kNameIsTaken = 9024 };

// Requests come as forms, which answer "state", or forwarded to an address, which answers "code": 0 is done there.
Json Reply(int state, const std::string& message, Json more = Json::object())
{
    more["state"] = state;
    more["message"] = message;
    return more;
}

Json Forwarded(int state, const std::string& message, Json entity = Json::object())
{
    return {{"code", state == kDone ? 0 : state}, {"message", message}, {"entitydata", std::move(entity)}};
}

bool IsSigned(const std::string& values, const std::string& sign)
{
    return sign == common::Md5HexUpper(values + common::CipherKeys::Get("phone_code.key"));
}

// Null when nobody can read it.
Json Read(const std::string& text)
{
    return common::NestsTooDeep(text) ? Json() : Json::parse(text, nullptr, false);
}

std::string Text(const Json& object, const char* name)
{
    const auto value = object.find(name);
    if (value == object.end())
        return {};
    return value->is_string() ? value->get<std::string>() : value->dump();
}

class Clerk {
public:
    explicit Clerk(KeptRecords& kept) : m_kept(kept), m_world(*kept.World()) {}

    // ---- Forms

    Json Form(Fields& form)
    {
        const std::string& action = form["act"];
        Json account = Identities::Find(m_world, form["username"]);
        if (action == "gettid")
            return Reply(kDone, "", {{"data", "2207"}});
        if (action == "regpro" || action == "bindsubpackge")
            return Reply(kDone, "");
        if (action == "getauthlogin")
            return Messenger(Read(form["buspara"]));
        if (action == "checkexist")
            return Reply(account.is_null() ? kRefused : kDone, "");
        if (action == "checkbindphone")
            return Reply(PhoneOf(account).empty() ? kRefused : kDone, "");
        if (action != "sendphonecode" && action != "bindphonenumber" && action != "findpassword")
            return nullptr;
        if (account.is_null())
            return Reply(kRefused, "没有这个账号。");
        if (action == "sendphonecode")
            return SendCode(account, form);
        return action == "findpassword" ? ResetPassword(account, form) : Bind(account, form);
    }

    Json Forward(const std::string& path, const Json& request)
    {
        const std::string phone = Text(request, "phone");
        if (path.ends_with("/SendVerifyCode")) {
            if (!IsSigned(phone + Text(request, "biztype"), Text(request, "sign")))
                return Forwarded(kRefused, "请求的签名不对。");
            const bool isForLogin = Text(request, "biztype") == "4";
            if (isForLogin && Identities::Find(m_world, phone).is_null())
                return Forwarded(kUnknownPhone, "这个号码还没有账号。");
            Identities::SendCode(m_world, phone);
            return Forwarded(kDone, "");
        }
        if (path.ends_with("/VerifyCodeLogin")) {
            const Json account = Identities::Find(m_world, phone);
            if (account.is_null())
                return Forwarded(kUnknownPhone, "这个号码还没有账号。");
            return Identities::TakeCode(m_world, phone, Text(request, "verifycode"))
                       ? Open(account)
                       : Forwarded(kRefused, "验证码不对。");
        }
        if (path.ends_with("/RefreshLoginToken")) {
            const Json account = Identities::Find(m_world, Text(request, "username"));
            return !account.is_null() && Identities::IsToken(m_world, account, Text(request, "token"))
                       ? Open(account)
                       : Forwarded(kRefused, "请重新登录。");
        }
        return path.ends_with("/Register") ? Register(request) : Json(nullptr);
    }

private:
    static std::string PhoneOf(const Json& account) { return account.is_null() ? "" : account.value("cellphone", ""); }

    static Json Messenger(const Json& answer)
    {
        if (!answer.is_object() || (Text(answer, "code").empty() && Text(answer, "access_token").empty()))
            return Reply(0, "授权已经过期。");
        return Reply(
            kDone, "",
            {{"entitydata",
              {{"access_token", "granted"}, {"openid", "o-1"}, {"unionid", "u-1"}, {"nickname", "渡口的阿沉"}}}});
    }

    Json SendCode(const Json& account, Fields& form)
    {
        if (!IsSigned(form["username"] + form["phonenumber"] + form["apptype"], form["sign"]))
            return Reply(kRefused, "请求的签名不对。");
        const std::string phone = form["apptype"] == "2" ? PhoneOf(account) : form["phonenumber"];
        if (phone.empty())
            return Reply(kNoPhone, "这个账号没有绑定手机。");
        Identities::SendCode(m_world, phone);
        return Reply(kDone, "");
    }
    Json Bind(Json& account, Fields& form)
    {
        const std::string phone = form["phonenumber"], digest = account.value("digest", "");
        if (digest.empty())
            return Reply(kRefused, "这个账号还没有密码，请先用短信验证码设置。");
        if (common::SmallLetters(form["password"]) != digest)
            return Reply(kRefused, "密码不对。");
        if (const Json owner = Identities::Find(m_world, phone); !owner.is_null() && owner != account)
            return Reply(kRefused, "这个号码已经绑定了别的账号。");
        if (!Identities::TakeCode(m_world, phone, form["verycode"]))
            return Reply(kRefused, "验证码不对。");
        account["cellphone"] = phone;
        Identities::Keep(m_world, account);
        return Reply(kDone, "");
    }
    Json ResetPassword(Json& account, Fields& form)
    {
        if (!Identities::TakeCode(m_world, PhoneOf(account), form["verycode"]))
            return Reply(kRefused, "验证码不对。");
        Identities::SetPassword(m_world, account, form["password"]);
        return Reply(kDone, "");
    }

    Json Register(const Json& request)
    {
        const std::string name = Text(request, "accountname"), code = Text(request, "verifycode");
        if (!Identities::Find(m_world, name).is_null())
            return Forwarded(kNameIsTaken, "这个账号已经有人用了。");
        if (name.empty() || (code.empty() && Identities::IsPhone(name)))
            return Forwarded(kRefused, "手机号要用短信验证码注册。");
        if (!code.empty() && !Identities::TakeCode(m_world, name, code))
            return Forwarded(kRefused, "验证码不对。");
        Json account = Identities::Make(m_world, name, code.empty() ? "" : name);
        if (const std::string password = Text(request, "password"); !password.empty())
            Identities::SetPassword(m_world, account, password);
        return Open(account, true);
    }
    Json Open(const Json& account, bool isNew = false)
    {
        Json entity{{"logintoken", Identities::GiveToken(m_world, account)}};
        if (isNew)
            entity["accountid"] =
                std::to_string(Accounts::Open(m_kept, account["userName"].get<std::string>()).user_id);
        return Forwarded(kDone, "", std::move(entity));
    }

    KeptRecords& m_kept;
    WorldStore& m_world;
};

} // namespace

std::string RegisterService::Answer(const std::string& request)
{
    Json answer;
    if (const Json envelope = Read(request); envelope.is_object()) {
        const auto open = [&](const char* name) { return common::DecodeBase64(Text(envelope, name)).value_or(""); };
        const Json asked = Read(open("postdata"));
        m_kept->World()->Together([&] { answer = Clerk(*m_kept).Forward(open("url"), asked); });
    } else {
        Fields form;
        for (const std::string_view pair : common::Split(request, '&'))
            if (const size_t sign = pair.find('='); sign != pair.npos)
                form[std::string(pair.substr(0, sign))] = pair.substr(sign + 1);
        m_kept->World()->Together([&] { answer = Clerk(*m_kept).Form(form); });
    }
    return answer.is_null() ? "" : answer.dump();
}

// ---- Real names

namespace {

std::mutex s_lock;
std::set<std::string> s_known; // tokens of those who have told theirs

std::string PartOf(const std::string& body, std::string_view name)
{
    const std::string head = fmt::format("name=\"{}\"\r\n\r\n", name);
    const size_t begin = body.find(head);
    if (begin == body.npos)
        return {};
    const size_t from = begin + head.size();
    return body.substr(from, body.find("\r\n", from) - from);
}

WebAnswer Say(int status, const char* message)
{
    return {200, Json{{"data", {{"status", status}, {"statusmsg", message}}}}.dump()};
}

} // namespace

bool RealNames::IsKnown(const std::string& token)
{
    const std::lock_guard guard(s_lock);
    return s_known.contains(token);
}

void RealNames::Serve(WebServer& web)
{
    web.Handle("/accounts/idbind", [](const WebQuery& query) {
        const std::string token = PartOf(query.body, "index");
        const auto header = [&](const char* name) {
            const auto value = query.headers.find(name);
            return value == query.headers.end() ? "" : value->second;
        };
        const std::string sign =
            common::Md5Hex(header("accountid") + common::CipherKeys::Get("id_card.key") +
                           PartOf(query.body, "truename") + PartOf(query.body, "idcard") + token + header("timespan"));
        if (sign != header("sign"))
            return Say(2, "请求的签名不对。");
        const std::lock_guard guard(s_lock);
        s_known.insert(token);
        return Say(1, "正在核对，请稍候。");
    });
    web.Handle("/accounts/idquery", [](const WebQuery& query) {
        return RealNames::IsKnown(PartOf(query.body, "index")) ? Say(0, "已经核对无误。") : Say(3, "还没有填写。");
    });
    for (const char* const path : {"/accounts/phonecode", "/accounts/bindphone"})
        web.Handle(path, [](const WebQuery&) { return WebAnswer{200, R"({"state":1,"msg":""})"}; });
}

// ---- The page that logs in

// It speaks to the game by the script that runs first in every page of the game's box.
static constexpr const char* kLoginPage =
    R"(<!doctype html><html lang="zh"><meta charset="utf-8"><title>浮灯洲登录</title>
<style>html,body{margin:0;background:#161a2a;overflow:hidden}main{box-sizing:border-box;width:340px;padding:20px 28px;color:#efe0bc;
font:18px sans-serif;text-align:center}h1{margin:0 0 8px;font-size:26px;color:#ffc860}
input,button{box-sizing:border-box;width:100%;height:44px;margin-top:14px;border-radius:6px;font:inherit}
input{border:1px solid #7a6a4a;background:#0e1120;color:inherit;padding:0 12px}
button{border:0;background:#c8872e;color:#1c1712}button:active{background:#ffc860}#hint{min-height:1.4em;margin:12px 0 0}
</style><main><h1>浮灯洲</h1>写下名字，放一盏灯。<form><input id="who" maxlength="32" placeholder="名字">
<input id="word" type="password" placeholder="密码">
<button>登录</button></form><p id="hint"></p></main><script>
const tell = window.postMessageToGame;
if (tell)
    onload = () => tell('AutoSize', '340|' + document.querySelector('main').offsetHeight);
document.forms[0].onsubmit = event => {
    event.preventDefault();
    const name = who.value.replace(/[|]/g, '').trim();
    hint.textContent = !tell ? '请从游戏里打开这一页。' : name && word.value ? '正在点灯……' : '还没有写名字和密码。';
    if (tell && name && word.value)
        fetch('/accounts/lamp', {method: 'POST', body: name + '\n' + word.value}).then(async answer => {
            hint.textContent = answer.ok ? '灯亮了，正在登录……' : '密码不对。';
            if (answer.ok)
                tell('WebLogin', name + '|' + await answer.text());
        });
};
</script></html>)";

void ServeLoginPage(WebServer& web, std::shared_ptr<WorldStore> world)
{
    web.Handle("/accounts/login",
               [](const WebQuery&) { return WebAnswer{200, kLoginPage, "text/html; charset=utf-8"}; });
    web.Handle("/accounts/lamp", [world = std::move(world)](const WebQuery& query) {
        const size_t end = query.body.find('\n');
        const std::string name = query.body.substr(0, end),
                          password = end < query.body.size() ? query.body.substr(end + 1) : "";
        WebAnswer answer{403, ""};
        world->Together([&] {
            Json account = Identities::Find(*world, name);
            if (account.is_null() && !name.empty() && !password.empty() && !Identities::IsPhone(name)) {
                account = Identities::Make(*world, name, "");
                Identities::SetPassword(*world, account, password);
            }
            if (!account.is_null() && Identities::IsPassword(account, password))
                answer = {200, Identities::GiveToken(*world, account)};
        });
        return answer;
    });
}

} // namespace sample
