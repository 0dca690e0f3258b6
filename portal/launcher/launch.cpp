#include "portal/launcher/launch.h"

#include "common/json.h"
#include "portal/api/endpoints/games.h"
#include "portal/api/identity.h"
#include "portal/api/reports.h"
#include "portal/app/core/app_context.h"
#include "portal/app/core/helpers.h"
#include "portal/app/views/dialogs.h"
#include "portal/launcher/download_fault.h"
#include "portal/launcher/setting_files.h"
#include "portal/launcher/stage_plans.h"
#include "portal/login/user_state.h"

#include <filesystem>

namespace portal {
namespace {

OrderedJson textOrNull(const std::optional<QString>& text)
{
    return text ? OrderedJson(text->toStdString()) : OrderedJson();
}

OrderedJson accountInfo()
{
    const UserState& state = userState();
    if (!state.user)
        return OrderedJson::object();
    return {{"user_name", textOrNull(state.user->userName)},
            {"token", state.token.toStdString()},
            {"platform", state.platform.toStdString()}};
}

// Who brought the player here, as the game's servers want to know it.
QString rjPoint(const GameStart& start)
{
    if (!userState().isVersionHallShown() || !start.qvxSign)
        return {};
    const AppContext& context = app();
    const std::pair<const char*, QString> fields[] = {
        {"tid", context.host.subAgentId},
        {"version", context.globals.version},
        {"zoz_agent_id", QString::number(currentAgentId())},
        {"zoz_gid", QString::number(currentGroupId())},
        {"game_gid", QString::number(start.list->groupId())},
        {"zoz_type", "android"},
        {"trace_id", traceId()},
        {"sub_tid", context.config.subTid},
        {"is_app_store", "0"},
        {"package_type", QString::number(int(context.config.packageType))},
        {"game_info_id", QString::number(gameInfoId(start.paths.kind))},
    };
    QString text = "qvx";
    for (const auto& [name, value] : fields)
        text += QString("|") + name + ":" + value;
    return text;
}

OrderedJson payload(const GameStart& start, const LibraryChoice& library, bool hasCloudDevice, bool hidesSecrets)
{
    const AppContext& context = app();
    const auto text = [](const QString& value) { return value.toStdString(); };
    OrderedJson account = accountInfo();
    if (hidesSecrets && account.contains("token"))
        account["token"] = "***";
    OrderedJson json{
        {"wxAppId", text(context.launcher.wechatAppId(context.config, context.settings))},
        {"agentId", text(QString::number(currentAgentId()))},
        {"accountInfo", account.dump()},
        {"deviceId", text(context.globals.deviceId)},
        {"showCloudFloatingIcon", true},
        {"cloudDeviceId", start.cloudDeviceId},
        {"gameGroupDir", text(start.list->folderName)},
        {"cookie", hidesSecrets ? "***" : text(context.prefs.getString("RJ_LOGIN_COOKIE"))},
        {"packageIndex", int(context.config.packageType)},
        {"tid", text(context.config.subTid)},
        {"serverSupportCloudGame", hasCloudDevice},
        {"cloudApi", textOrNull(context.config.cloudApiPath)},
    };
    if (start.paths.is3D()) {
        json["showVerName"] = text(library.showVerName);
        json["hookType"] = std::to_string(int(library.hookType));
        json["rjPoint"] = text(rjPoint(start));
    } else {
        json["rjPoint"] = text(rjPoint(start));
        json["soPath"] = text(library.path);
    }
    return json;
}

// What an earlier start of the server put on the 2D game's first screen.
void clearStartGuiResources(const GameStart& start)
{
    const QString area = QString::number(start.server->serverId.value_or(0));
    std::error_code failed;
    std::filesystem::remove_all((start.paths.extraFolder() + "/" + area + "/GUIRes/Start").toStdString(), failed);
}

Task<> jumpToGame(QString data, QString gameType)
{
    const QVariant argument = QVariantMap{{"data", data}, {"gameType", gameType}};
    try {
        co_await app().bridge.callUtility("jumpToGame", argument);
    } catch (const std::exception& error) {
        qInfo("the host didn't start the game: %s", error.what());
        gameReturn().gameLaunched = false;
        showToast("更新出错，请联系客服。");
    }
}

class CollectTipLogic : public PageLogic {
    Q_OBJECT
    Q_PROPERTY(bool silent READ silent WRITE setSilent NOTIFY silentChanged)
public:
    bool silent() const { return app().prefs.getBool("collection_tip"); }
    void setSilent(bool silent)
    {
        app().prefs.setBool("collection_tip", silent);
        emit silentChanged();
    }

signals:
    void silentChanged();
};

} // namespace

QString launchPayload(const GameStart& start, const LibraryChoice& library, bool hasCloudDevice)
{
    return QString::fromStdString(payload(start, library, hasCloudDevice, false).dump());
}

void launchGame(const GameStart& start, const LibraryChoice& library, bool hasCloudDevice)
{
    const AppContext& context = app();
    rewriteServerList(*start.list, start.server->serverId.value_or(0), start.paths.serverListFile(),
                      context.launcher.wechatAppId(context.config, context.settings));
    try {
        rewriteStartSettings(start.paths.startSettingFile(), resourceKind(*start.server), start.paths.is3D());
    } catch (const DownloadException& error) { // the game has older ones, or its own
        qInfo("%s", error.what());
        spawn(nullptr,
              [code = error.code, clip = error.clip] { return ReportService::reportError(0, code, clip, "download"); });
    }
    if (!start.paths.is3D())
        clearStartGuiResources(start);
    copyToClipboard("");
    qInfo("GameData: %s", payload(start, library, hasCloudDevice, true).dump().c_str());
    gameReturn().gameLaunched = true;
    if (!start.qvxSign)
        gameReturn().followPromptEnabled = false;
    spawn(nullptr, [data = launchPayload(start, library, hasCloudDevice),
                    type = QString(start.paths.is3D() ? "jvq" : "veltor")] { return jumpToGame(data, type); });
}

GameReturn& gameReturn()
{
    static GameReturn state;
    return state;
}

Task<> showCollectGameTipDialog()
{
    const bool isSilent = app().prefs.getBool("collection_tip");
    qInfo("showCollectGameTipDialog = %d", isSilent);
    if (isSilent || !app().config.isMultiEdition())
        co_return;
    const CollectionReqVO game = lastEnteredGame();
    const Num followed = co_await isCollection(game);
    if (followed != 0) {
        qInfo("showCollectGameTipDialog result =  %lld", followed);
        co_return;
    }
    co_await router().mainScreenOnTop(); // the user may have gone on to another page
    DialogText text;
    text.message = "游戏信息是动态展示的，建议您添加到关注，方便下次游戏";
    text.mainText = "不添加";
    text.secondText = "添加到关注";
    text.content = "launcher/CollectTip.qml";
    text.contentLogic = std::make_shared<CollectTipLogic>();
    const Choice choice = co_await showAppDialog(text);
    if (choice != Choice::Second)
        co_return;
    try {
        const Body body = bodyOf(game);
        co_await api(ep::collection, body);
        showToast("关注成功");
        app().events.post(ServerCollectionChangeEvent{game.groupId.value_or(0), true});
    } catch (const std::exception& error) {
        showErrorToast(error);
    }
    qInfo("close CollectGameTipsDialog");
}

} // namespace portal

#include "launch.moc"
