#include "sample/server/portal_accounts.h"

#include "sample/server/identities.h"

#include <fmt/format.h>

#include <ctime>

namespace sample {
namespace {

std::string Text(const Json& arguments, const char* name)
{
    const auto found = arguments.find(name);
    if (found == arguments.end() || found->is_null())
        return {};
    return found->is_string() ? found->get<std::string>() : found->dump();
}

PortalAccounts::Reply Refused(int code, const std::string& message)
{
    return {.code = code, .message = message, .entity = {}, .session = {}};
}

PortalAccounts::Reply Done(Json entity)
{
    return {.code = 0, .message = {}, .entity = std::move(entity), .session = {}};
}

constexpr auto kWechatKind = "wechat"; // -> the account's name, or the number that its phone is asked for with
constexpr auto kAppealKind = "appeal"; // by the account's name

const PortalAccounts::Reply kNotLoggedIn = Refused(101, "请先登录");

} // namespace

PortalAccounts::PortalAccounts(WorldStore& store) : m_store(store), m_client(RandomId())
{
    const auto add = [this](const char* name, const char* nickName, const char* phone, const char* password,
                            int nameState = 0) {
        if (!Find(name).is_null())
            return;
        Json account = Make(name, phone);
        account["nameState"] = nameState;
        account["nickName"] = nickName;
        SetPassword(account, password);
    };
    store.Together([&] {
        add("ache", "阿澈", "13800000001", "lantern1");
        add("xiaotang", "小棠", "", "lantern2");
        add("laobai", "老白", "13800000033", "lantern3", 1); // has proved his name
    });
}

const std::map<std::string, PortalAccounts::Handler>& PortalAccounts::Handlers()
{
    static const std::map<std::string, Handler> handlers{
        {"/smallTarget/sendCode", &PortalAccounts::SendCode},
        {"/smallTarget/login", &PortalAccounts::Login},
        {"/smallTarget/mobileLogin", &PortalAccounts::MobileLogin},
        {"/smallTarget/oneClickLogin", &PortalAccounts::OneClickLogin},
        {"/smallTarget/wechatLogin", &PortalAccounts::WechatLogin},
        {"/smallTarget/wechatAssociatedMobilePhone", &PortalAccounts::WechatAssociate},
        {"/smallTarget/register", &PortalAccounts::Register},
        {"/smallTarget/editPassword", &PortalAccounts::EditPassword},
        {"/qvx/user/check", &PortalAccounts::CheckLogin},
        {"/qvx/user/checkLoginToken", &PortalAccounts::CheckToken},
        {"/qvx/user/isBindByInfo", &PortalAccounts::BindInfo},
        {"/qvx/app/auth/getAccountStatus", &PortalAccounts::AccountStatus},
        {"/qvx/app/auth/approveTrueName", &PortalAccounts::ApproveName},
        {"/smallTarget/getAccountInfos", &PortalAccounts::AccountInfos},
        {"/smallTarget/findPasswordRecheck", &PortalAccounts::RecheckCode},
        {"/qvx/user/sendCode", &PortalAccounts::SendBindCode},
        {"/qvx/user/sendVerifyCode", &PortalAccounts::SendBindCode},
        {"/qvx/user/bindTel", &PortalAccounts::BindPhone},
        {"/qvx/user/untieTel", &PortalAccounts::UnbindPhone},
        {"/smallTarget/updatePersonalInfo", &PortalAccounts::ChangeProfile},
        {"/smallTarget/checkAppealing", &PortalAccounts::CheckAppeal},
        {"/smallTarget/prepAppealing", &PortalAccounts::PrepareAppeal},
        {"/smallTarget/appealingGetSms", &PortalAccounts::SendBindCode},
        {"/smallTarget/appealingCheckSms", &PortalAccounts::CheckAppealCode},
        {"/smallTarget/appealing", &PortalAccounts::Appeal},
        {"/smallTarget/scanCode/scanQrCode", &PortalAccounts::ScanCode},
        {"/smallTarget/scanCode/updateBindingStatus", &PortalAccounts::BindClient},
    };
    return handlers;
}

std::optional<PortalAccounts::Reply> PortalAccounts::Answer(const std::string& path, const Json& arguments,
                                                            const std::string& session)
{
    if (const std::string_view check = "/smallTarget/checkBindPhone/"; path.starts_with(check))
        return CheckBindPhone(path.substr(check.size()));
    const auto handler = Handlers().find(path);
    if (handler == Handlers().end())
        return std::nullopt;
    Reply reply; // the game makes accounts too: two people may want one name in the same moment
    m_store.Together([&] { reply = (this->*handler->second)(arguments, session); });
    return reply;
}

Json PortalAccounts::Find(const std::string& account) const
{
    return Identities::Find(m_store, account);
}

std::string PortalAccounts::UserName(const std::string& session) const
{
    const Json name = m_store.Get(kSessionKind, "", session);
    return name.is_string() ? name.get<std::string>() : "";
}

Json PortalAccounts::Make(const std::string& account, const std::string& phone)
{
    return Identities::Make(m_store, account, phone);
}

void PortalAccounts::Keep(const Json& account)
{
    Identities::Keep(m_store, account);
}

void PortalAccounts::SetPassword(Json& account, const std::string& password)
{
    Identities::SetPassword(m_store, account, password);
}

PortalAccounts::Reply PortalAccounts::Open(const Json& account, bool isNew)
{
    const std::string session = "sample-session-" + RandomId();
    m_store.Put(kSessionKind, "", session, account["userName"]);
    Json user = account;
    user.erase("digest");
    user.update({{"isNew", int(isNew)},
                 {"isQvxNew", int(isNew)},
                 {"platform", "qvx"},
                 {"cancelFlag", 0},
                 {"loginToken", Identities::GiveToken(m_store, account)}});
    Reply reply = Done(std::move(user));
    reply.session = session;
    return reply;
}

// The password login and the registration wrap the user.
static PortalAccounts::Reply Wrapped(PortalAccounts::Reply reply)
{
    const Json user = reply.entity;
    reply.entity = {{"platform", user["platform"]}, {"token", user["loginToken"]}, {"user", user}};
    return reply;
}

void PortalAccounts::EndSessions()
{
    m_store.RemoveAll(kSessionKind, "");
}

std::string PortalAccounts::CodeFor(const std::string& phone) const
{
    return Identities::CodeFor(m_store, phone);
}

bool PortalAccounts::TakeCode(const std::string& phone, const std::string& code)
{
    return Identities::TakeCode(m_store, phone, code);
}

PortalAccounts::Reply PortalAccounts::SendCode(const Json& arguments, const std::string&)
{
    const std::string phone = Text(arguments, "cellphone");
    const std::string account = Text(arguments, "userName");
    const Json known = Find(account);
    if (account != phone && (known.is_null() || known["cellphone"] != phone))
        return Refused(9003, "手机号与账号绑定的不一致");
    Send(phone);
    return Done({{"isNew", int(Find(phone).is_null())}});
}

void PortalAccounts::Send(const std::string& phone)
{
    Identities::SendCode(m_store, phone);
}

// Every page that proves a phone names it in its own way.
PortalAccounts::Reply PortalAccounts::SendBindCode(const Json& arguments, const std::string&)
{
    for (const char* name : {"cellphone", "tel", "mobile"})
        if (const std::string phone = Text(arguments, name); !phone.empty()) {
            Send(phone);
            return Done(nullptr);
        }
    return Refused(9009, "请输入手机号");
}

PortalAccounts::Reply PortalAccounts::BindPhone(const Json& arguments, const std::string& session)
{
    Json user = UserOf(session);
    const std::string phone = Text(arguments, "tel");
    if (user.is_null())
        return kNotLoggedIn;
    if (!Find(phone).is_null())
        return Refused(9010, "该手机号已绑定其他账号");
    if (user["cellphone"] != "") // whose owner is asked when it goes
        return Refused(9010, "该账号已绑定手机，请先解绑");
    if (!TakeCode(phone, Text(arguments, "verifyCode")))
        return Refused(9004, "验证码错误或已失效");
    user["cellphone"] = phone;
    Keep(user);
    return Done({{"success", true}});
}

PortalAccounts::Reply PortalAccounts::UnbindPhone(const Json& arguments, const std::string& session)
{
    Json user = UserOf(session);
    if (user.is_null())
        return kNotLoggedIn;
    if (!TakeCode(user["cellphone"], Text(arguments, "verifyCode")))
        return Refused(9004, "验证码错误或已失效");
    user["cellphone"] = "";
    Keep(user);
    return Done({{"success", true}});
}

// The code still counts for the step after this one.
PortalAccounts::Reply PortalAccounts::RecheckCode(const Json& arguments, const std::string&)
{
    const Json account = Find(Text(arguments, "username"));
    if (account.is_null() || !Identities::IsCode(m_store, account["cellphone"], Text(arguments, "verycode")))
        return Refused(9004, "验证码错误或已失效");
    return Done(nullptr);
}

// What is missing or empty stays.
PortalAccounts::Reply PortalAccounts::ChangeProfile(const Json& arguments, const std::string& session)
{
    Json user = UserOf(session);
    if (user.is_null())
        return kNotLoggedIn;
    const bool movesAbroad = Text(arguments, "country") == "海外";
    Json profile;
    for (const char* field : {"headImg", "nickName", "country", "province", "city"}) {
        const std::string text = Text(arguments, field);
        if (!text.empty() || (movesAbroad && (field == std::string("province") || field == std::string("city"))))
            user[field] = text;
        profile[field] = user.value(field, "");
    }
    Keep(user);
    return Done(profile);
}

PortalAccounts::Reply PortalAccounts::CheckAppeal(const Json& arguments, const std::string&)
{
    const Json account = Find(Text(arguments, "userName"));
    if (account.is_null())
        return Refused(9000, "该账号不存在");
    Json reply{{"headImg", account["headImg"]},
               {"nickName", account["nickName"]},
               {"userName", account["userName"]},
               {"dealing", 0}};
    const Json appeal = m_store.Get(kAppealKind, "", account["userName"].get<std::string>());
    if (!appeal.is_null()) {
        reply.update(appeal["reply"]);
        reply["dealing"] = 1;
    }
    return Done(reply);
}

// Who has neither phone nor password has nothing but the password to reset.
PortalAccounts::Reply PortalAccounts::PrepareAppeal(const Json& arguments, const std::string&)
{
    const Json account = Find(Text(arguments, "userName"));
    if (account.is_null())
        return Refused(9000, "该账号不存在");
    return Done({{"grey", account["cellphone"] == ""}, {"hasRecharge", account["cellphone"] != ""}});
}

PortalAccounts::Reply PortalAccounts::CheckAppealCode(const Json& arguments, const std::string&)
{
    return TakeCode(Text(arguments, "mobile"), Text(arguments, "code")) ? Done(nullptr)
                                                                        : Refused(9004, "验证码错误或已失效");
}

PortalAccounts::Reply PortalAccounts::Appeal(const Json& arguments, const std::string&)
{
    const std::string account = Text(arguments, "userName");
    const Json reply{{"requestNumber", "SS" + RandomText("0123456789", 10)},
                     {"url", "http://127.0.0.1:8080/pages/appeal.html"},
                     {"urlName", "进度查询"}};
    m_store.Put(kAppealKind, "", account, {{"reply", reply}, {"request", arguments}});
    fmt::print("appeal {} for {}\n", reply["requestNumber"].get<std::string>(), account);
    return Done(reply);
}

PortalAccounts::Reply PortalAccounts::Login(const Json& arguments, const std::string&)
{
    const Json account = Find(Text(arguments, "userName"));
    if (account.is_null() || !Identities::IsPassword(account, Text(arguments, "passWord")))
        return Refused(9001, "账号或密码错误");
    return Wrapped(Open(account, false));
}

PortalAccounts::Reply PortalAccounts::MobileLogin(const Json& arguments, const std::string&)
{
    const std::string phone = Text(arguments, "cellphone");
    if (!TakeCode(phone, Text(arguments, "verycode")))
        return Refused(9004, "验证码错误或已失效");
    const Json account = Find(phone);
    return Open(account.is_null() ? Make(phone, phone) : account, account.is_null());
}

// The carrier knows the phone; here it is always the same one.
PortalAccounts::Reply PortalAccounts::OneClickLogin(const Json& arguments, const std::string&)
{
    if (Text(arguments, "token") != "sample-carrier-token")
        return Refused(9005, "一键登录失败，请选择其他登录方式");
    const std::string phone = "13800000003";
    const Json account = Find(phone);
    return Open(account.is_null() ? Make(phone, phone) : account, account.is_null());
}

PortalAccounts::Reply PortalAccounts::WechatLogin(const Json& arguments, const std::string&)
{
    const std::string person = Text(arguments, "code");
    const Json known = m_store.Get(kWechatKind, "", person);
    if (known.is_string()) {
        Reply reply = Open(Find(known), false);
        reply.entity = {{"authId", 0}, {"bindAuth", true}, {"bindType", 0}, {"userResVO", reply.entity}};
        return reply;
    }
    // Not to be guessed: whoever names it binds this person to an account of his choice.
    const size_t number = known.is_null() ? std::stoul(RandomText("123456789", 9)) : known.get<size_t>();
    m_store.Put(kWechatKind, "", person, number);
    return Done({{"authId", number}, {"bindAuth", false}, {"bindType", 0}});
}

PortalAccounts::Reply PortalAccounts::WechatAssociate(const Json& arguments, const std::string&)
{
    const std::string phone = Text(arguments, "cellphone");
    if (!TakeCode(phone, Text(arguments, "verycode")))
        return Refused(9004, "验证码错误或已失效");
    const Json account = Find(phone);
    const Json user = account.is_null() ? Make(phone, phone) : account;
    for (const auto& [person, number] : m_store.All(kWechatKind, ""))
        if (number == arguments.value("authId", 0))
            m_store.Put(kWechatKind, "", person, user["userName"]);
    return Open(user, account.is_null());
}

static bool IsPlain(const std::string& text)
{
    return std::all_of(text.begin(), text.end(), [](unsigned char c) { return std::isalnum(c); });
}

static bool MayBePassword(const std::string& text)
{
    return text.size() >= 6 && text.size() <= 18 && IsPlain(text);
}

PortalAccounts::Reply PortalAccounts::Register(const Json& arguments, const std::string&)
{
    const std::string name = Text(arguments, "username");
    const std::string password = Text(arguments, "password");
    if (!Find(name).is_null())
        return Refused(9024, "该账号已经存在");
    if (Identities::IsPhone(name))
        return Refused(9006, "手机号请用验证码登录");
    if (name.size() < 4 || name.size() > 32 || !IsPlain(name))
        return Refused(9006, "账号须为4-32个字符的数字和字母");
    if (password != Text(arguments, "password2"))
        return Refused(9007, "两次输入的密码不一致");
    if (!MayBePassword(password))
        return Refused(9008, "密码须为6-18位字母数字组合");
    Json account = Make(name, "");
    SetPassword(account, password);
    return Wrapped(Open(account, true));
}

PortalAccounts::Reply PortalAccounts::EditPassword(const Json& arguments, const std::string& session)
{
    Json account = Find(Text(arguments, "username"));
    if (!MayBePassword(Text(arguments, "password")))
        return Refused(9008, "密码须为6-18位字母数字组合");
    if (account.is_null() || !TakeCode(account["cellphone"], Text(arguments, "verycode")))
        return Refused(9004, "验证码错误或已失效");
    Identities::SetPassword(m_store, account, Text(arguments, "password"), session);
    return Done(nullptr);
}

PortalAccounts::Reply PortalAccounts::CheckBindPhone(const std::string& name) const
{
    const Json account = Find(name);
    if (account.is_null())
        return Refused(9000, "该账号不存在");
    return account["cellphone"] == "" ? Refused(9002, "该账号未绑定手机") : Done(nullptr);
}

PortalAccounts::Reply PortalAccounts::CheckLogin(const Json&, const std::string& session)
{
    return Done({{"appUserStatus", IsOpen(session)}, {"gameUserStatus", IsOpen(session)}});
}

PortalAccounts::Reply PortalAccounts::CheckToken(const Json&, const std::string& session)
{
    return Done({{"valid", IsOpen(session)}, {"toExpire", false}});
}

PortalAccounts::Reply PortalAccounts::BindInfo(const Json&, const std::string& session)
{
    const Json user = UserOf(session);
    if (user.is_null())
        return kNotLoggedIn;
    return Done(
        {{"bindPwd", user.contains("digest")}, {"bindTel", user["cellphone"] != ""}, {"tel", user["cellphone"]}});
}

PortalAccounts::Reply PortalAccounts::AccountStatus(const Json&, const std::string& session)
{
    constexpr int kBeingVerified = 2, kValid = 1, kMoment = 3; // seconds
    Json user = UserOf(session);
    if (user.is_null())
        return kNotLoggedIn;
    if (user.value("nameState", 0) == kBeingVerified &&
        std::time(nullptr) - user.value("namedAt", int64_t(0)) >= kMoment) {
        user["nameState"] = kValid;
        Keep(user);
    }
    const int state = user.value("nameState", 0);
    std::string card = user.value("idCard", "330106198001010033");
    if (card.size() > 8) // shown in part only
        card.replace(4, card.size() - 8, card.size() - 8, '*');
    return Done({{"code", state},
                 {"trueName", user.value("trueName", state == kValid ? "白渡" : "")},
                 {"idCard", state == kValid ? card : ""}});
}

PortalAccounts::Reply PortalAccounts::ApproveName(const Json& arguments, const std::string& session)
{
    Json user = UserOf(session);
    if (user.is_null())
        return kNotLoggedIn;
    if (Text(arguments, "idCard").find_first_not_of("0123456789Xx") != std::string::npos)
        return Done({{"code", 3}, {"msg", "身份证号有误，请核对后重试"}});
    user.update({{"nameState", 2},
                 {"trueName", Text(arguments, "trueName")},
                 {"idCard", Text(arguments, "idCard")},
                 {"namedAt", int64_t(std::time(nullptr))}});
    Keep(user);
    return Done({{"code", 2}});
}

PortalAccounts::Reply PortalAccounts::AccountInfos(const Json& arguments, const std::string&)
{
    Json rows = Json::array();
    for (const Json& name : arguments.value("accountNames", Json::array()))
        if (const Json account = name.is_string() ? Find(name) : Json(); !account.is_null())
            rows.push_back({{"accountName", name}, {"nickname", account["nickName"]}, {"avatar", account["headImg"]}});
    return Done(rows);
}

std::string PortalAccounts::ClientCode() const
{
    return Json{{"platform", "pc"}, {"uuid", m_client}}.dump();
}

PortalAccounts::Reply PortalAccounts::ScanCode(const Json& arguments, const std::string& session)
{
    if (!IsOpen(session))
        return kNotLoggedIn;
    const std::string uuid = Text(arguments, "uuid");
    return Done({{"uuid", uuid}, {"deviceId", "computer"}, {"overdueFlag", uuid != m_client}});
}

PortalAccounts::Reply PortalAccounts::BindClient(const Json& arguments, const std::string& session)
{
    Reply reply = ScanCode(arguments, session);
    if (reply.code != 0 || reply.entity["overdueFlag"] == true)
        return reply;
    if (arguments.value("oprType", 0) == 1) {
        m_clientUser = UserOf(session)["nickName"];
        m_client = RandomId(); // a code logs in once
        fmt::print("the computer client is logged in as {}\n", m_clientUser);
    }
    return reply;
}

} // namespace sample
