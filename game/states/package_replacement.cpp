#include "game/states/package_replacement.h"

#include "common/json.h"
#include "game/base/debug.h"
#include "game/base/executors.h"
#include "game/gui/controls/message_box.h"
#include "game/net/network_utility.h"
#include "game/platform/platform_sdk.h"
#include "game/session/server_list.h"
#include "game/util/files/path_util.h"
#include "game/util/files/path_utility.h"
#include "game/util/files/web_request_file_downloader.h"
#include "game/util/tables/load_manager.h"
#include "game/util/values/number_text.h"

#include "engine/core/device.h"

#include <filesystem>

namespace {

constexpr double kLastOldVersion = 20220606.90;

void InstallApk(const std::string& path)
{
    LoadManager::Instance().SetPercent(1);
    PlatformSDK::Call("installApk", nlohmann::json::array({path}));
}

void DownloadApkComplete(const std::string& path, const std::function<void()>& enter)
{
    enter();
    MessageBox::Tell(
        "亲爱的玩家：检测到游戏应用程序重要版本更新，为不影响您的后续游戏体验，将为您安装新版本，给您带来的不便"
        "敬请谅解。",
        [path] { InstallApk(path); });
}

engine::Routine DownloadApk(std::string url, std::string path, std::function<void()> enter)
{
    CDebug::Log("savePath: {}", path);
    const std::string arriving = FileUtility::GetTempPathByFile(path);
    const auto download = WebRequestFileDownloader().DownloadFileAsync(url, arriving);
    download->OnProgressCallback(
        [](const ProgressInfo& progress) { LoadManager::Instance().SetPercent(progress.Value()); });
    co_await engine::Done(download);
    bool isThere = false;
    if (download->Failed()) {
        CDebug::LogError("DownApk Error: {}", ErrorText(download->Exception()));
    } else {
        const auto placed = Executors::RunAsync([=] { return FileUtility::MoveDownloadFileSafely(arriving, path); });
        co_await engine::Done(placed);
        isThere = !placed->Failed() && placed->Result();
    }
    if (isThere) {
        CDebug::Log("DownOK");
        DownloadApkComplete(path, enter);
    } else {
        enter();
        MessageBox::Tell("新版本下载失败，请稍后重新进入游戏再试。");
    }
}

} // namespace

bool PackageReplacement::IsDue(std::string_view groupName, std::string_view versionName)
{
    const std::string list = ";" + ServerList::Instance().GetSiteValue("m_ReplacedPackages") + ";";
    if (groupName.empty() || list.find(fmt::format(";{};", groupName)) == list.npos)
        return false;
    double version = 0;
    ParseNumber(versionName, version);
    return version <= kLastOldVersion;
}

std::string PackageReplacement::GetAppUrl(std::string_view groupName)
{
    const std::string base = ServerList::Instance().GetSiteValue("m_PackageUrl");
    if (base.empty())
        return {};
    const std::string promoter = ServerList::Instance().GetSiteValue("m_PromoterID");
    const std::string folder = promoter.empty() || promoter == "0" ? "" : promoter + "/";
    return fmt::format("{0}/serverlist-m/mobilegame/zoz/{1}/{2}{1}.apk?tick={3}", base, groupName, folder,
                       NetworkUtility::GetTickCount());
}

void PackageReplacement::ReInstallApp(std::function<void()> enter)
{
    const std::string package = engine::Device::Fact("application_id"), version = engine::Device::Fact("version");
    CDebug::Log("包名：{} 版本：{}", package, version);
    const std::string groupName = package.substr(package.rfind('.') + 1);
    const std::string url = IsDue(groupName, version) ? GetAppUrl(groupName) : std::string();
    if (url.empty())
        return enter();
    LoadManager::Instance().SetText("检测到游戏应用重要更新，正在下载apk，请耐心等候");
    const std::string path = PathUtility::GetResource3DPath(groupName + ".apk");
    std::error_code ignored;
    if (std::filesystem::exists(path, ignored))
        return DownloadApkComplete(path, enter);
    Executors::RunOnCoroutineNoReturn(DownloadApk(url, path, std::move(enter)));
}
