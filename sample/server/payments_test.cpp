// What the client asks of the services around the game, against those of the sample world.
#include "game/protocol/login_digest.h"
#include "sample/server/cloud_device.h"
#include "sample/server/identities.h"
#include "sample/server/payments.h"

#include "common/cipher_keys.h"
#include "engine/core/clock.h"
#include "engine/core/device.h"
#include "engine/core/log.h"
#include "engine/core/world.h"
#include "engine/web/request.h"
#include "game/login/platform_server.h"
#include "game/login/register.h"
#include "game/net/net_cloud_session.h"
#include "game/net/sockets.h"
#include "game/net/veltor_utility.h"
#include "game/platform/game_report.h"
#include "game/platform/payment.h"
#include "game/platform/tracking_data.h"
#include "game/platform/urls_manager.h"
#include "game/session/cloud_config.h"
#include "game/session/game_status.h"
#include "game/session/server_list.h"

#include <gmock/gmock.h>

#include <mutex>

namespace {

using testing::HasSubstr;
using testing::Not;

class Services : public testing::Test {
protected:
    Services()
    {
        EXPECT_EQ(common::CipherKeys::Load("sample/content/settings/ciphers.cfg"), "");
        engine::Clock::SetStep(5);
        sample::ServeReports(web);
    }
    ~Services() override { engine::World::End(); }

    template <class Done>
    bool FramesUntil(Done done)
    {
        for (int frame = 0; frame < 20'000 && !done(); ++frame) {
            if (gateway)
                gateway->Poll();
            engine::World::The().Frame();
            Sockets::Instance().Run();
        }
        return done();
    }
    static void SetGateways(const std::string& addresses) { SetSite("m_PayForwardIps", addresses); }
    static void SetSite(const std::string& name, const std::string& value)
    {
        ServerCfgMgr::Instance().Clear();
        ASSERT_EQ(ServerCfgMgr::Instance().FromXml("<root><class><group name='ServerList'><data name='m_ServerInfo'>"
                                                   "<vec value='浮灯一区|127.0.0.1|9001|1'/></data></group><group "
                                                   "name='website'><data name='" +
                                                   name + "' value='" + value + "'/></group></class></root>"),
                  "");
        ServerCfgMgr::Instance().OnLoadDone();
    }

    sample::WebServer web;
    std::unique_ptr<sample::PayGateway> gateway;
};

} // namespace

TEST_F(Services, TakeTheNextAddressWhenOneIsDown)
{
    web.AddRules("status /first 500\ntext /second good\n", ".");
    UrlsManager& services = UrlsManager::Instance();
    EXPECT_FALSE(services.Apply("<html>no list</html>"));
    EXPECT_TRUE(services.Apply(
        fmt::format("<info><item key=\"authidentity\" value=\"{0}/first;{0}/second;\"/></info>", web.Address())));
    std::string answers;
    const auto note = [&](int, const std::string& tag, const std::string&, const std::optional<std::string>& data) {
        answers += tag + "=" + data.value_or("-") + " ";
    };
    services.Request(URL_TYPE::FCM_AUTH_IDENTIY, "?x=1", "a", note);
    services.Request(URL_TYPE::FCM_AUTH_IDENTIY, "?x=2", "b", note);
    EXPECT_TRUE(FramesUntil([&] { return answers.size() >= 14; }));
    EXPECT_THAT(answers, HasSubstr("a=good"));
    EXPECT_THAT(answers, HasSubstr("b=good")) << "each caller gets its own answer";

    answers.clear();
    EXPECT_TRUE(
        services.Apply(fmt::format("<info><item key=\"authidentity\" value=\"{}/first\"/></info>", web.Address())));
    for (int i = 0; i < 2; ++i) { // after a failure of all, the first is asked again
        services.Request(URL_TYPE::FCM_AUTH_IDENTIY, "", "c", note);
        EXPECT_TRUE(FramesUntil([&] { return answers == "c= "; }));
        answers.clear();
    }
    EXPECT_EQ(std::ranges::count(web.Asked(), "/first"), 2 + 2);
}

TEST_F(Services, TakeOrdersThatTheAgentHasSigned)
{
    gateway = std::make_unique<sample::PayGateway>(0, web.Address());
    SetGateways(fmt::format("127.0.0.1:{}", gateway->Port()));
    GameStatus::Instance().m_UserID = 77;
    Payment payment;
    std::vector<GatewayReply> replies;
    const auto note = [&](const GatewayReply& reply) { replies.push_back(reply); };
    Payment::m_AgentKey.clear();
    EXPECT_FALSE(payment.Order(Payment::Way::Alipay, 30, "", note)) << "nobody can sign yet";

    Payment::DecodeKey(sample::EncipheredAgentKey());
    EXPECT_TRUE(payment.Order(Payment::Way::Alipay, 30, "灯 & 船", note));
    EXPECT_FALSE(payment.Order(Payment::Way::Alipay, 31, "", note)) << "one at a time";
    ASSERT_TRUE(FramesUntil([&] { return replies.size() == 1; }));
    EXPECT_EQ(replies[0].state, 1) << replies[0].message;
    EXPECT_THAT(replies[0].data, HasSubstr("/pay?order="));

    EXPECT_TRUE(payment.Order(Payment::Way::WeChat, 9000, "", note));
    ASSERT_TRUE(FramesUntil([&] { return replies.size() == 2; }));
    EXPECT_EQ(replies[1].state, 0);
    EXPECT_EQ(replies[1].message, "一次最多充值五千。");

    Payment::m_AgentKey = "another one";
    EXPECT_TRUE(payment.Order(Payment::Way::Alipay, 30, "", note));
    ASSERT_TRUE(FramesUntil([&] { return replies.size() == 3; }));
    EXPECT_EQ(replies[2].message, "订单的签名不对。");

    SetGateways("127.0.0.1:1;nonsense");
    EXPECT_TRUE(payment.Order(Payment::Way::Alipay, 30, "", note));
    ASSERT_TRUE(FramesUntil([&] { return replies.size() == 4; })) << "all gateways are down";
    EXPECT_FALSE(replies[3].HasAnswer());
    EXPECT_FALSE(payment.IsBusy());
}

TEST_F(Services, AcceptTheSignatureOfEveryReport)
{
    std::mutex lock;
    std::vector<std::string> log;
    const auto listener = engine::Log::Subscribe([&](const engine::LogLine& line) {
        const std::lock_guard guard(lock);
        log.emplace_back(line.text);
    });
    UrlsManager& services = UrlsManager::Instance();
    std::string rows;
    for (const char* const service : {"gamereport", "gameboxreport", "reportpay", "monitor"})
        rows += fmt::format("<item key=\"{}\" value=\"{}/reports\"/>", service, web.Address());
    rows += fmt::format("<item key=\"loginlog\" value=\"{}/reports/login\"/>", web.Address());
    ASSERT_TRUE(services.Apply("<info>" + rows + "</info>"));
    SetSite("m_AreaID", "71");
    GameReport& report = GameReport::Instance();
    report.SetUserId(77);
    const auto accepted = [&] {
        const std::lock_guard guard(lock);
        return std::ranges::count_if(log, [](const std::string& line) { return line.find("accepted") != line.npos; });
    };
    for (const LAUNCHER_TYPE launcher : {LAUNCHER_TYPE_KWZ, LAUNCHER_TYPE_MV}) {
        GameStatus::Instance().m_LauncherType = launcher;
        const auto before = accepted();
        report.ReportLogin();
        report.ReportPay(30, 21, "17");
        report.ReportWebSiteError("127.0.0.1", "1", "???", 9, "");
        EXPECT_TRUE(FramesUntil([&] { return accepted() >= before + 3; })) << int(launcher);
    }
    GameStatus::Instance().m_LauncherType = LAUNCHER_TYPE_KWZ;
    const auto before = accepted();
    report.ReportRegister("77", "guest");
    report.ReportResError("19/19001.enc", "/a/b", "http://x/y");
    PlatformServer::Instance().SendLoginStatisticInfo();
    EXPECT_TRUE(FramesUntil([&] { return accepted() >= before + 4; }));
    const std::lock_guard guard(lock);
    for (const std::string& line : log) {
        EXPECT_THAT(line, Not(HasSubstr("signature is wrong")));
        for (const char* const key : {"report.key", "box_report.key", "monitor.key", "login_log.key"})
            EXPECT_THAT(line, Not(HasSubstr(common::CipherKeys::Get(key)))) << "a secret stands in the log";
    }
}

TEST_F(Services, CountLogins)
{
    std::mutex lock;
    std::string told;
    web.Handle("/statistics", [&](const sample::WebQuery& query) {
        const std::lock_guard guard(lock);
        told = query.body;
        return sample::WebAnswer{200, "{}"};
    });
    SetSite("m_TrackingDataUrl", web.Address() + "/statistics");
    TrackingDataHelper(BuryPoint::LOGIN_REG_COUNT).UploadData(PayRegState(), "阿澈", "灯 & 船");
    ASSERT_TRUE(FramesUntil([&] {
        const std::lock_guard guard(lock);
        return !told.empty();
    }));
    const auto answer = [&](const std::string& body) {
        const auto request = engine::WebRequest::Post(web.Address() + "/reports/login", body, 30);
        EXPECT_TRUE(FramesUntil([&] { return request->IsDone(); }));
        return request->Status();
    };
    EXPECT_EQ(answer(told), 200) << told;
    const size_t info = told.find("船");
    ASSERT_NE(info, told.npos);
    EXPECT_EQ(answer(told.replace(info, 3, "桥")), 403);
}

TEST_F(Services, OpenAccountsAndChangeThem)
{
    const auto kept = std::make_shared<sample::KeptRecords>();
    gateway = std::make_unique<sample::PayGateway>(0, web.Address(), kept);
    SetGateways(fmt::format("127.0.0.1:{}", gateway->Port()));
    Register requests;
    std::vector<GatewayReply> replies;
    const auto note = [&](const GatewayReply& reply) { replies.push_back(reply); };
    const auto ask = [&](auto request) {
        replies.clear();
        return request() && FramesUntil([&] { return !replies.empty(); }) ? replies[0].state : -1;
    };
    const std::string phone = "13800012345";
    const auto code = [&] { return sample::Identities::CodeFor(*kept->World(), phone); };
    const struct {
        const char* what;
        std::function<bool()> request;
        int state; // -1: nothing is sent
    } steps[] = {
        {"a new one", [&] { return requests.RegesterAccount("river", "lantern1", "", note); }, 1},
        {"a name that is taken", [&] { return requests.RegesterAccount("river", "lantern2", "", note); }, 9024},
        {"a number without an account", [&] { return requests.SendVerifyCode(phone, Register::ForLogin, note); }, 301},
        {"a code", [&] { return requests.SendPhoneCode(Register::ForBinding, "river", phone, note); }, 1},
        {"a wrong password", [&] { return requests.BindPhone("river", "lantern2", phone, code(), note); }, 2},
        {"its phone", [&] { return requests.BindPhone("River", "lantern1", phone, code(), note); }, 1},
        {"a code that was used", [&] { return requests.SendPhoneLogin(phone, code(), note); }, 2},
        {"a code to log in", [&] { return requests.SendVerifyCode(phone, Register::ForLogin, note); }, 1},
        {"the phone's login", [&] { return requests.SendPhoneLogin(phone, code(), note); }, 1},
        {"a code for the password", [&] { return requests.SendPhoneCode(Register::ForPassword, "river", "", note); },
         1},
        {"a wrong code", [&] { return requests.ResetPassword("river", "lantern3", "99999", note); }, 2},
        {"a new password", [&] { return requests.ResetPassword("river", "lantern3", code(), note); }, 1},
        {"a value that adds a field", [&] { return requests.CheckUserExist("river&act=findpassword", note); }, -1},
    };
    for (const auto& step : steps)
        EXPECT_EQ(ask(step.request), step.state) << step.what;
    EXPECT_EQ(sample::Identities::LoginDigest(sample::Identities::Find(*kept->World(), "river")),
              protocol::InnerLoginDigest("river", "lantern3"));

    // Quick fingers: the second press of a button does nothing, another button's request has its turn.
    replies.clear();
    EXPECT_TRUE(requests.SendVerifyCode(phone, Register::ForLogin, note));
    EXPECT_FALSE(requests.SendVerifyCode(phone, Register::ForLogin, note));
    EXPECT_TRUE(requests.SendPhoneLogin(phone, "99999", note));
    EXPECT_TRUE(FramesUntil([&] { return replies.size() == 2; }));
    EXPECT_EQ(replies[0].state, 1);
    EXPECT_EQ(replies[1].state, 2);
}

TEST(RegisterRequests, KeepTheirSecretsOutOfLogs)
{
    const std::string text =
        WithoutSecrets({{"phone", "13800012345"}, {"password", "lantern1"}, {"token", "t-1"}, {"biztype", 5}});
    EXPECT_THAT(text, HasSubstr("biztype"));
    for (const char* const secret : {"13800012345", "lantern1", "t-1"})
        EXPECT_THAT(text, Not(HasSubstr(secret)));
}

TEST_F(Services, ADevicesControllerIsGreetedAgainAfterItsRestart)
{
    auto controller = std::make_unique<sample::CloudController>(0);
    const uint16_t port = controller->Port();
    CloudConfig::Instance().cloud_port = port;
    CloudConfig::Instance().cloud_session_id = 77;
    NetCloudSession& session = NetCloudSession::Instance();
    const auto becomes = [&](bool isConnected) {
        return FramesUntil([&] {
            if (controller)
                controller->Poll();
            return session.IsConnecting() == isConnected;
        });
    };
    session.Connect();
    ASSERT_TRUE(becomes(true));
    controller.reset();
    ASSERT_TRUE(becomes(false));
    EXPECT_FALSE(session.Report(10200, "", "")) << "nobody hears it";
    const double until = engine::Clock::Now() + 40; // in vain meanwhile
    EXPECT_TRUE(FramesUntil([&] { return engine::Clock::Now() >= until; }));
    controller = std::make_unique<sample::CloudController>(port);
    EXPECT_TRUE(becomes(true));
    session.Stop();
}
