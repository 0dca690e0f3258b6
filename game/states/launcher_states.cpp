#include "game/states/launcher_states.h"

#include "game/base/executors.h"
#include "game/net/network_utility.h"
#include "game/session/launcher_shared_data.h"
#include "game/session/launcher_util.h"
#include "game/session/oem_server_list.h"
#include "game/states/download_state.h"
#include "game/states/launcher_panel.h"
#include "game/states/tool_login.h"

#include "common/text.h"
#include "game/base/http_utility.h"

#include <optional>

namespace {

class SetupState : public LauncherStateBase {
public:
    LauncherAction ID() const override { return LauncherAction::Setup; }

protected:
    void OnInitialization() override
    {
        AddTransition(LauncherState::SetupGameState, LauncherAction::SetupGame);
        AddTransition(LauncherState::OEMServerListState, LauncherAction::OEMServerList);
    }
    void OnEnter(LauncherAction) override
    {
        CDebug::Log("启动...");
        InitLauncherEnvironment();
        Executors::RunOnCoroutineNoReturn(GoOn()); // once this state has been entered
    }

private:
    engine::Routine GoOn()
    {
        co_await engine::NextFrame();
        FSM()->Transition(LauncherState::OEMServerListState);
    }
};

// Downloads where the partner's servers are, and then what they are. Each file has several places.
class OEMServerListState : public LauncherStateBase {
public:
    LauncherAction ID() const override { return LauncherAction::OEMServerList; }

protected:
    void OnInitialization() override
    {
        AddTransition(LauncherState::ServerSelectState, LauncherAction::ServerSelect);
        AddTransition(LauncherState::SetupGameState, LauncherAction::SetupGame);
    }
    void OnEnter(LauncherAction) override
    {
        AgentConfig::Instance().loadFromXml();
        m_panel.emplace("ServerListUI");
        m_text = &m_panel->AddText("Text", {240, 330, 800, 60}, "正在读取服务器列表…", 24);
        Executors::RunOnCoroutineNoReturn(Run());
    }
    void OnExit() override { m_panel.reset(); }

private:
    // As long as it takes until the line is back.
    engine::Routine Run()
    {
        constexpr double kPause = 5; // seconds
        co_await FetchLists();
        while (!m_isThere) {
            co_await engine::RealSeconds(kPause);
            co_await FetchLists();
        }
        LauncherSharedData& data = LauncherSharedData::Instance();
        const std::string places = OEMServerList::Instance().config("officialupinfo");
        for (const std::string_view address : common::Split(places, ';'))
            data.updateInfoUrls.emplace_back(common::Trimmed(address));
        data.wxAppId = OEMServerList::Instance().config("wxappid");
        FSM()->Transition(LauncherState::ServerSelectState);
    }

    engine::Routine FetchLists()
    {
        const std::vector<std::string> versions = AgentConfig::Instance().clientVerUrls;
        const HttpUtility::Headers none;
        co_await Fetch(versions, none, "ClientVersion.xml", &ReadVersion);
        if (!m_isThere)
            co_return Fail("no client version url");
        const std::vector<std::string> lists = AppInfo::Instance().oemServerListUrls;
        const HttpUtility::Headers headers = OEMServerList::RequestHeaders();
        co_await Fetch(lists, headers, "OEMServerList", &ReadServers);
        if (!m_isThere)
            Fail("no OEMServerList url");
    }

    static bool ReadVersion(const std::string& bytes) { return AppInfo::Instance().loadFromXml(bytes); }
    static bool ReadServers(const std::string& bytes) { return OEMServerList::Instance().loadFromXml(bytes); }

    engine::Routine Fetch(std::vector<std::string> addresses, HttpUtility::Headers headers, const char* name,
                          bool (*read)(const std::string&))
    {
        constexpr int kPatience = 30; // seconds
        m_isThere = false;
        for (const std::string& address : addresses) {
            const HttpUtility::Reply reply = HttpUtility::AsyncGet(address, headers, kPatience);
            co_await engine::Done(reply);
            m_isThere = !reply->Failed() && read(reply->Result());
            if (m_isThere)
                co_return;
            CDebug::LogError("{} {} failed", reply->Failed() ? "download" : "load", name);
        }
    }
    void Fail(const char* why)
    {
        CDebug::LogError(why);
        if (m_text)
            m_text->SetString("读不到服务器列表，请检查网络，正在重试…");
    }

    std::optional<LauncherPanel> m_panel;
    engine::Ref<engine::ui::Text> m_text;
    bool m_isThere = false;
};

// First the groups, then the servers of one.
class ServerSelectState : public LauncherStateBase {
public:
    LauncherAction ID() const override { return LauncherAction::ServerSelect; }

protected:
    void OnInitialization() override { AddTransition(LauncherState::DownloadState, LauncherAction::Download); }
    void OnEnter(LauncherAction) override { ShowGroups(); }
    void OnExit() override { m_panel.reset(); }

private:
    static LauncherPanel::Place PlaceOf(size_t index)
    {
        constexpr size_t kColumns = 3;
        return {140 + float(index % kColumns) * 340, 140 + float(index / kColumns) * 64, 320, 50};
    }

    void ShowGroups()
    {
        m_panel.emplace("VersionSelectUI");
        m_panel->AddText("Title", {240, 50, 800, 40}, "选择版本", 28);
        const std::vector<ServerGroup>& groups = OEMServerList::Instance().serverGroupArray;
        for (size_t i = 0; i < groups.size(); ++i)
            m_panel->AddButton("Version" + std::to_string(i), PlaceOf(i), groups[i].groupName,
                               [this, i] { Later([this, i] { ShowServers(i); }); });
    }

    void ShowServers(size_t group)
    {
        const ServerGroup& shown = OEMServerList::Instance().serverGroupArray[group];
        m_panel.emplace("ServerSelectUI");
        m_panel->AddText("VersionText", {240, 50, 800, 40}, shown.groupName, 28);
        m_selected = &m_panel->AddText("SelectText", {240, 580, 800, 30}, "");
        m_panel->AddButton("ReturnButton", {340, 630, 200, 50}, "返回", [this] { Later([this] { ShowGroups(); }); });
        m_panel->AddButton("StartGameButton", {740, 630, 200, 50}, "开始游戏", [this] { Later([this] { Start(); }); });
        m_servers = OEMServerList::Instance().serversOf(shown);
        m_buttons.clear();
        for (size_t i = 0; i < m_servers.size(); ++i)
            m_buttons.push_back(m_panel->AddButton("Server" + std::to_string(i), PlaceOf(i), m_servers[i].serverName,
                                                   [this, i] { Choose(i); }));
    }

    void Choose(size_t index)
    {
        for (size_t i = 0; i < m_buttons.size(); ++i)
            m_buttons[i].SetChosen(i == index);
        m_selected->SetString(m_servers[index].serverName);
    }

    void Start()
    {
        for (size_t i = 0; i < m_buttons.size(); ++i) {
            if (!m_buttons[i].IsChosen())
                continue;
            const Server& server = m_servers[i];
            const bool hasOwn = !server.userResourceId.empty() && server.userResourceId != "0";
            LauncherSharedData& data = LauncherSharedData::Instance();
            data.serverId = server.serverId;
            data.userResourceId = hasOwn ? server.userResourceId : OEMServerList::Instance().config("userresourceid");
            return FSM()->Transition(LauncherState::DownloadState);
        }
    }

    // The press that asks for it comes from the panel that goes.
    static void Later(std::function<void()> act) { Executors::RunOnCoroutineNoReturn(InNextFrame(std::move(act))); }
    static engine::Routine InNextFrame(std::function<void()> act)
    {
        co_await engine::NextFrame();
        act();
    }

    std::optional<LauncherPanel> m_panel;
    std::vector<Server> m_servers;
    std::vector<LauncherPanel::Choice> m_buttons;
    engine::Ref<engine::ui::Text> m_selected;
};

} // namespace

bool AddRoad(LauncherFSM& launcher, std::string_view name)
{
    if (name == "launcher") {
        launcher.AddState(std::make_unique<SetupState>());
        launcher.AddState(std::make_unique<OEMServerListState>());
        launcher.AddState(std::make_unique<ServerSelectState>());
        launcher.AddState(MakeDownloadState());
        launcher.AddState(MakeSetupState(LauncherAction::SetupGame, false));
        return true;
    }
    if (name != "viewer" && name != "offline")
        return false;
    const bool views = name == "viewer";
    launcher.AddState(MakeToolLogin(views ? ToolLogin::Viewer : ToolLogin::Offline));
    launcher.AddState(
        MakeSetupState(views ? LauncherAction::ResViewSetupGame : LauncherAction::OfflineModeSetupGame, true));
    return true;
}
