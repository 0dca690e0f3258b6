#include "game/states/download_state.h"

#include "game/base/executors.h"
#include "game/base/http_utility.h"
#include "game/resources/resource_update.h"
#include "game/session/launcher_shared_data.h"
#include "game/session/launcher_util.h"
#include "game/session/oem_server_list.h"
#include "game/session/server_list.h"
#include "game/states/launcher_panel.h"
#include "game/util/files/path_utility.h"
#include "game/util/global_config.h"

#include "engine/core/device.h"

#include <pugixml.hpp>

#include <optional>

namespace {

constexpr int kPatience = 30; // seconds

class DownloadState : public Veltor3DFramework::FSMState<LauncherState, LauncherAction> {
public:
    LauncherAction ID() const override { return LauncherAction::Download; }

protected:
    void OnInitialization() override
    {
        AddTransition(LauncherState::DownloadState, LauncherAction::Download);
        AddTransition(LauncherState::SetupGameState, LauncherAction::SetupGame);
    }
    void OnEnter(LauncherAction) override
    {
        ShowPanel();
        Executors::RunOnCoroutineNoReturn(Run());
    }
    void OnExit() override { m_panel.reset(); }

private:
    struct Bar {
        engine::Ref<engine::ui::Image> fill;
        engine::Ref<engine::ui::Text> percentage;
        void Show(float value) const
        {
            fill->SetFillAmount(value);
            percentage->SetString(fmt::format("{:.0f}%", value * 100));
        }
    };

    void ShowPanel()
    {
        m_panel.emplace("DownloadUI");
        m_stage = &m_panel->AddText("updateStageContent", {240, 270, 800, 40}, "正在检查资源…", 24);
        m_all = {&m_panel->AddBar("updateStageProgressBar", {290, 330, 620, 18}),
                 &m_panel->AddText("updateSchedulePercentage", {920, 324, 80, 30}, "")};
        m_file = &m_panel->AddText("downloadFileName", {240, 370, 800, 30}, "");
        m_one = {&m_panel->AddBar("downloadFileNameProgressBar", {290, 410, 620, 10}),
                 &m_panel->AddText("downloadFileNamePercentage", {920, 400, 80, 30}, "")};
    }

    void Show(const ResourceUpdate::Progress& progress) const
    {
        constexpr const char* kStages[] = {"更新官方资料", "更新代理资料", "更新自定义资源"};
        if (!m_panel)
            return;
        m_stage->SetString(kStages[progress.kind]);
        m_file->SetString(progress.file.substr(progress.file.rfind('/') + 1));
        m_one.Show(progress.ofFile);
        m_all.Show(progress.ofAll);
    }

    void Fail(const std::string& why) const
    {
        CDebug::LogError(why);
        m_stage->SetString(m_triesOn ? "资源更新中断，请检查网络和存储空间，正在重试…"
                                     : "资源更新失败，请检查网络后重新进入。");
        m_file->SetString(why);
    }

    // As long as it takes until the line is back.
    engine::Routine Run()
    {
        constexpr double kPause = 5; // seconds
        co_await Update();
        while (m_triesOn) {
            co_await engine::RealSeconds(kPause);
            co_await Update();
        }
    }

    engine::Routine Update()
    {
        m_hasInfo = false;
        co_await FetchUpdateInfo();
        m_triesOn = !m_hasInfo;
        if (!m_hasInfo)
            co_return Fail("download UpdateInfo failed");
        std::vector<BaseFileData> lists = Lists();
        if (std::ranges::any_of(lists, [](const BaseFileData& list) { return !list.HasUrls(); }))
            co_return Fail("the server list names no place for some resources");
        const auto update = std::make_shared<ResourceUpdate>(std::move(lists));
        update->onProgress = [this](const ResourceUpdate::Progress& progress) { Show(progress); };
        co_await ResourceUpdate::Run(update);
        m_triesOn = !update->Failure().empty() && update->MayWorkLater();
        if (!update->Failure().empty())
            co_return Fail(update->Failure());
        if (!LauncherUtil::SaveServerList())
            co_return Fail("the chosen server can't be stored");
        FSM()->Transition(LauncherState::SetupGameState);
    }

    engine::Routine FetchUpdateInfo()
    {
        const std::vector<std::string> places = LauncherSharedData::Instance().updateInfoUrls;
        for (int i = 0; i < ResourceUpdate::kMaxDownloadTryCount && !places.empty(); ++i) {
            const std::string& address = places[size_t(i) % places.size()];
            const HttpUtility::Headers none;
            const HttpUtility::Reply reply = HttpUtility::AsyncGet(address, none, kPatience);
            co_await engine::Done(reply);
            m_hasInfo = !reply->Failed() && UpdateInfo::Instance().loadFromXmlData(reply->Result());
            if (m_hasInfo)
                co_return;
            CDebug::LogError("download UpdateInfo failed URL:{}", address);
        }
    }

    static std::vector<BaseFileData> Lists()
    {
        const LauncherSharedData& launcher = LauncherSharedData::Instance();
        const OEMServerList& servers = OEMServerList::Instance();
        std::vector<BaseFileData> lists;
        BaseFileData& official = lists.emplace_back(BaseFileData::Official);
        if (GlobalConfig::USE_TEST_RESOUCE) {
            PathUtility::downloadURL = ServerList::Instance().GetSiteValue("m_TestResUrl") +
                                       "/resource3d/Resource3D_Test/UpdateInfo/" + engine::Device::Platform() + "/";
            official.AddUrl(PathUtility::downloadURL);
        } else {
            for (const std::string& info : launcher.updateInfoUrls)
                official.AddUrl(info.substr(0, info.rfind('/')));
        }
        BaseFileData& area = lists.emplace_back(BaseFileData::Extra);
        area.AddUrls(servers.config("updateserver"), std::to_string(launcher.serverId));
        area.TestServerUseOssUrlFirst();
        if (launcher.HasUserResource()) {
            std::string places = servers.config("downmmpkurl");
            if (places.empty())
                places = servers.config("miniclient");
            if (GlobalConfig::USE_TEST_RESOUCE)
                places = servers.config("miniclient2");
            lists.emplace_back(BaseFileData::User).AddUrls(places, "UserResource/" + launcher.userResourceId);
        }
        return lists;
    }

    std::optional<LauncherPanel> m_panel;
    engine::Ref<engine::ui::Text> m_stage, m_file;
    Bar m_one, m_all;
    bool m_hasInfo = false, m_triesOn = false;
};

} // namespace

std::unique_ptr<Veltor3DFramework::FSMState<LauncherState, LauncherAction>> MakeDownloadState()
{
    return std::make_unique<DownloadState>();
}

bool UpdateInfo::loadFromXmlData(std::string_view data)
{
    pugi::xml_document document;
    const pugi::xml_parse_result parsed = document.load_buffer(data.data(), data.size());
    if (!parsed) {
        CDebug::Log("读取UpdateInfo.xml错误，原因为：{}", parsed.description());
        return false;
    }
    const std::pair<std::string_view, std::string*> texts[] = {{"m_VerFileMd5", &md5Str},
                                                               {"m_strPatchDirUrl", &patchDirUrl},
                                                               {"m_strFullResDir", &fullResUrl},
                                                               {"m_strMainMD5Dir", &mainMD5Dir},
                                                               {"m_APKFileData2MD5", &apkFileData2MD5},
                                                               {"m_APKFileData3MD5", &apkFileData3MD5}};
    for (const pugi::xpath_node& found : document.select_nodes("//class/group/data[@name and @value]")) {
        const std::string_view name = found.node().attribute("name").value(),
                               value = found.node().attribute("value").value();
        for (const auto& [key, text] : texts)
            if (name == key)
                *text = value;
        if (name == "m_bUpdateResByMPK")
            updateResByMPK = value == "true";
    }
    return true;
}
