#include "game/states/tool_login.h"

#include "common/base64.h"
#include "common/digest.h"
#include "common/encoding.h"
#include "common/file.h"
#include "common/json.h"
#include "game/base/executors.h"
#include "game/base/http_utility.h"
#include "game/platform/platform_sdk.h"
#include "game/session/server_list.h"
#include "game/states/launcher_panel.h"
#include "game/util/files/crypto.h"
#include "game/util/global_config.h"

#include "engine/core/clock.h"
#include "engine/core/device.h"
#include "engine/core/preferences.h"
#include "engine/gfx/picture.h"
#include "engine/gfx/sprite.h"

#include <optional>
#include <random>

namespace {

using engine::Preferences;

constexpr int kPatience = 30;  // seconds
constexpr double kMessage = 5; // seconds that a message stays

struct Tool {
    const char* title;
    LauncherAction id;
    LauncherState next;
    LauncherAction setup;
};
constexpr Tool kTools[] = {{"沧垣灵资源查看工具", LauncherAction::ResLogin, LauncherState::ResViewSetupGameState,
                            LauncherAction::ResViewSetupGame},
                           {"沧垣灵单机版", LauncherAction::OfflineModeLogin, LauncherState::OfflineModeSetupGameState,
                            LauncherAction::OfflineModeSetupGame}};

// Only this installation can read the password that it keeps.
std::string PasswordKey()
{
    const std::string path = engine::Folders::Data() + "/tool_login.key";
    if (const std::optional<std::string> kept = common::ReadFile(path); kept && !kept->empty())
        return *kept;
    std::random_device random;
    const std::string fresh = fmt::format("{:08x}{:08x}{:08x}{:08x}", random(), random(), random(), random());
    return common::ReplaceFile(path, fresh, 0600) ? fresh : std::string();
}

void KeepPassword(const std::string& password)
{
    const std::string key = password.empty() ? "" : PasswordKey();
    Preferences::Set("password",
                     key.empty() ? "" : Crypto::AESEncrypt(password, common::Encoding::Utf8, key, common::Md5Hex(key)));
}

std::string KeptPassword()
{
    const std::string stored = Preferences::GetText("password");
    if (stored.empty())
        return stored;
    try {
        const std::string key = PasswordKey();
        return Crypto::AESDecrypt(stored, common::Encoding::Utf8, key, common::Md5Hex(key));
    } catch (const std::exception&) {
        return {}; // kept by another installation
    }
}

class ToolLoginState : public Veltor3DFramework::FSMState<LauncherState, LauncherAction> {
public:
    explicit ToolLoginState(const Tool& tool) : m_tool(tool) {}
    LauncherAction ID() const override { return m_tool.id; }
    void OnUpdate() override
    {
        if (m_messageUntil > 0 && engine::Clock::Now() > m_messageUntil)
            Say("");
    }

protected:
    void OnInitialization() override
    {
        engine::Screen::SetSize({620, 420});
        AddTransition(m_tool.next, m_tool.setup);
    }
    void OnEnter(LauncherAction) override
    {
        BuildPanel();
        RefreshCaptcha();
    }
    void OnExit() override { m_panel.reset(); }

private:
    void BuildPanel()
    {
        m_panel.emplace("ResLoginUI");
        m_panel->AddText("Title", {240, 70, 800, 50}, m_tool.title, 32);
        const std::tuple<const char*, const char*, float> rows[] = {
            {"accountName", "账号", 170}, {"passwordName", "密码", 250}, {"randomName", "验证码", 330}};
        for (const auto& [name, text, y] : rows)
            m_panel->AddText(name, {260, y, 120, 50}, text);
        m_account = &m_panel->AddField("account", {400, 170, 420, 50});
        m_password = &m_panel->AddField("password", {400, 250, 420, 50}, true);
        m_random = &m_panel->AddField("random", {400, 330, 200, 50});
        m_picture = &m_panel->AddPicture("randomImg", {620, 330, 200, 50});
        m_picture->Owner().Add<engine::ui::Button>()->onClick = [this] { RefreshCaptcha(); };
        AddSwitch("rememberAccount", {850, 170, 160, 50}, "记住账号", "accountSelect");
        AddSwitch("rememberPassword", {850, 250, 160, 50}, "记住密码", "passwordSelect");
        const bool isSub = Preferences::GetInt("accountType") == 1;
        m_main = m_panel->AddButton("mainType", {400, 410, 200, 50}, "主账号", [this] { ChooseType(true); });
        m_sub = m_panel->AddButton("subType", {620, 410, 200, 50}, "子账号", [this] { ChooseType(false); });
        ChooseType(!isSub);
        m_login = m_panel->AddButton("Login", {400, 500, 420, 60}, "登录", [this] { OnBnClickedOk(); });
        m_message = &m_panel->AddText("Content", {140, 590, 1000, 40}, "");
        if (m_switches["rememberAccount"].IsChosen())
            m_account->SetString(Preferences::GetText("account"));
        if (m_switches["rememberPassword"].IsChosen())
            m_password->SetString(KeptPassword());
    }

    void AddSwitch(const char* name, LauncherPanel::Place place, const char* text, const char* key)
    {
        LauncherPanel::Choice& choice = m_switches[name];
        choice = m_panel->AddButton(name, place, text, [&choice] { choice.SetChosen(!choice.IsChosen()); });
        choice.SetChosen(Preferences::GetInt(key) == 1);
    }

    void ChooseType(bool isMain)
    {
        m_main.SetChosen(isMain);
        m_sub.SetChosen(!isMain);
    }

    void Say(const std::string& text)
    {
        if (m_message)
            m_message->SetString(text);
        m_messageUntil = text.empty() ? 0 : engine::Clock::Now() + kMessage;
    }

    // ---- The service

    using Answer = std::function<void(const Json& answer)>;
    void Ask(const char* path, const std::string& body, const HttpUtility::Headers& headers, const char* silence,
             Answer done)
    {
        HttpUtility::AsyncPost(ServerList::Instance().GetSiteValue("m_ToolUrl") + path, body, headers, kPatience)
            ->OnCallback([this, silence, done = std::move(done)](AsyncResult<std::string>& reply) {
                if (!m_panel)
                    return;
                const Json answer = Json::parse(reply.Result(), nullptr, false);
                if (reply.Failed())
                    Say(silence);
                else if (!answer.is_object())
                    Say("接收数据异常:这不是 JSON");
                done(reply.Failed() || !answer.is_object() ? Json() : answer);
            });
    }

    // Null when the service has refused, and said why.
    Json EntityOf(const Json& answer)
    {
        if (answer.is_null())
            return {};
        if (TextOf(answer, "code") != "0") {
            const std::string why = TextOf(answer, "msg");
            Say(why.empty() ? "请求失败" : why);
            return {};
        }
        const auto entity = answer.find("entity");
        return entity != answer.end() && entity->is_object() ? *entity : Json::object();
    }

    void RefreshCaptcha()
    {
        Ask("/api/open/login/captchaBase64", "", {}, "随机码获取失败", [this](const Json& answer) {
            const Json entity = EntityOf(answer);
            if (!entity.is_object())
                return;
            constexpr std::string_view kPrefix = "data:image/png;base64,";
            std::string text = TextOf(entity, "imgBase64");
            if (text.starts_with(kPrefix))
                text.erase(0, kPrefix.size());
            m_CacheKey = TextOf(entity, "cacheKey");
            std::string why;
            const std::optional<engine::Picture> picture =
                engine::Picture::Decode(common::DecodeBase64(text).value_or(""), why);
            if (!picture)
                return Say("随机码获取失败");
            m_picture->SetPicture(engine::Sprite::FromTexture(engine::Texture::Create("captcha", *picture)));
        });
    }

    void OnBnClickedOk()
    {
        const std::string account = m_account->String(), password = m_password->String(), random = m_random->String();
        if (account.empty())
            return Say("请输入用户名");
        if (common::Utf16Length(account) < 4)
            return Say("用户名长度不能小于4");
        if (password.empty())
            return Say("请输入密码");
        if (random.empty())
            return Say("请输入验证码");
        m_login.SetEnabled(false);
        Ask("/api/open/login/once", ToolLoginRequest(account, password, random, m_CacheKey, m_main.IsChosen()),
            {{"Content-Type", "application/json;charset=utf-8"}}, "请求失败", [this](const Json& answer) {
                m_login.SetEnabled(true);
                const Json entity = EntityOf(answer);
                if (!entity.is_object())
                    return RefreshCaptcha();
                if (const auto agent = entity.find("agentId"); agent != entity.end() && agent->is_number_integer())
                    GlobalConfig::AgentID = agent->get<int32_t>();
                Remember();
                FSM()->Transition(m_tool.next);
            });
    }

    // What isn't ticked isn't kept.
    void Remember() const
    {
        const bool keepsAccount = m_switches.at("rememberAccount").IsChosen();
        const bool keepsPassword = m_switches.at("rememberPassword").IsChosen();
        Preferences::Set("accountSelect", int64_t(keepsAccount));
        Preferences::Set("passwordSelect", int64_t(keepsPassword));
        Preferences::Set("accountType", int64_t(m_sub.IsChosen()));
        Preferences::Set("account", keepsAccount ? m_account->String() : "");
        KeepPassword(keepsPassword ? m_password->String() : "");
        Preferences::Save();
    }

    const Tool& m_tool;
    std::optional<LauncherPanel> m_panel;
    engine::Ref<engine::ui::InputField> m_account, m_password, m_random;
    engine::Ref<engine::ui::Image> m_picture;
    engine::Ref<engine::ui::Text> m_message;
    std::map<std::string, LauncherPanel::Choice> m_switches;
    LauncherPanel::Choice m_main, m_sub, m_login;
    std::string m_CacheKey;
    double m_messageUntil = 0; // 0 without one
};

} // namespace

std::string ToolLoginRequest(const std::string& userName, const std::string& password, const std::string& captcha,
                             const std::string& captchaKey, bool isMainAccount)
{
    return nlohmann::ordered_json{{"userName", userName},
                                  {"passWord", common::Md5Hex(common::Md5HexUpper(password) + captcha)},
                                  {"accountType", isMainAccount ? "1" : "2"},
                                  {"captcha", captcha},
                                  {"captchaKey", captchaKey}}
        .dump();
}

std::unique_ptr<Veltor3DFramework::FSMState<LauncherState, LauncherAction>> MakeToolLogin(ToolLogin tool)
{
    return std::make_unique<ToolLoginState>(kTools[int(tool)]);
}
