// How the backend sets up this package: switches, addresses, labels, splash, notices, skins.
#pragma once

#include "portal/api/endpoint.h"

namespace portal {

MODEL(OneClickCheckResult, (Int, config))
MODEL(PlayCheckResult, (Int, pageType))

MODEL(AgentLabelInfo, (Text, labelType), (Text, labelDesc), (Num, labelConfig), (Text, labelUrl), (Num, sort))
MODEL(RemoteAppConfig, (Text, haoSoufuMap), (Num, versionScoreConfig), (Num, oemGameServerLabelConfig),
      (Num, oemGameGroupLabelConfig), (Num, myPageTradingCompany), (Num, agentHomePageTradingCompany),
      (Text, tradingCompanyTip), (Text, cloudPageDeepUrl), (Text, cloudPageLightUrl), (Text, cloudAutoLevel),
      (Text, cloudTutorial), (Num, chooseServerSwitch), (Num, getOemCloudServersSwitch), (Text, jvqBkH5Url),
      (Text, rjBkH5Url), (List<AgentLabelInfo>, labelDes))

MODEL(HrefModule, (Num, isShow), (Text, hrefType), (Text, hrefPage), (Text, picUrl))
MODEL(LoggerConfigEntity, (Flag, displayFlag), (Flag, inGameLoginFlag), (Flag, needRegistEntrance),
      (Flag, showOpenTime), (Flag, qvxCooperateFlag), (Text, wxAppId), (Text, gameAlias), (Num, isShowGameAlias),
      (Num, isShowUserScore), (List<HrefModule>, cloudEventZone), (Num, versionHallShowFlag),
      (Num, showAdvertSpaceFlag), (Num, gameInfoId), (Num, rjBankShowFlag), (Num, friendShareShowFlag))
MODEL(AppLoggerConfig, (Text, wxShareUrl), (Num, isShowUserScore), (Num, rjBankShowFlag), (Num, friendShareShowFlag),
      (Num, showAdvertSpaceFlag), (Num, gameInfoId))

MODEL(SplashData, (Num, seconds), (Text, url), (Num, isSkip), (Flag, haveSplash), (Text, md5), (Text, localFilePath))
MODEL(LinkModule, (Int, moduleHrefId), (Text, moduleHrefName), (Text, moduleHrefPicture), (Int, hrefId), (Text, param),
      (Text, htmlUrl), (Int, hrefSubId))
MODEL(LinkModuleList, (IfSet<List<LinkModule>>, bannerList), (Int, seconds))

MODEL(NoticeContent, (Text, content))
MODEL(AppNoticeConfig, (Num, id), (Num, type), (Text, notice), (Text, url), (Num, isClose))
MODEL(ThemeSkinPack, (Text, md5), (Text, resUrl), (Num, themeId), (Text, andVersionNum), (Text, iosVersionNum))
MODEL(LoadedPicConfig, (Num, groupId), (List<Text>, pics))

namespace ep {

inline constexpr Endpoint<OneClickCheckResult> checkOneClick{.path = "/qvx/user/checkOneClick"};
inline constexpr Endpoint<PlayCheckResult> checkPlay{.path = "/qvx/user/checkPlay"};
inline constexpr Endpoint<RemoteAppConfig> loggerGlobalConfig{.path = "/smallTarget/loggerGlobalConfig"};
inline constexpr Endpoint<AppLoggerConfig> getConfig{.path = "/app/logger/config/getConfig",
                                                     .body = "agentId generalZozType groupId tid versionType=1"};
inline constexpr Endpoint<LoggerConfigEntity> getLoggerConfig{.path = "/smallTarget/getLoggerConfig",
                                                              .verb = Get,
                                                              .query = "groupId",
                                                              .kind = GetLoggerConfig,
                                                              .log = "custom auth config req exception: "};
inline constexpr Endpoint<Text> loggerDetail{
    .path = "/app/logger/config/detail", .body = "agentId generalZozType groupId tid versionType=1", .fail = Rethrow};
inline constexpr Endpoint<SplashData> queryModuleHrefSplash{.path = "/qvx/app/module/queryModuleHrefSplash"};
inline constexpr Endpoint<LinkModuleList> queryHrefModule{.path = "/qvx/app/module/queryHrefModule"};
inline constexpr Endpoint<ThemeSkinPack> getResourceBundle{.path = "/qvx/app/theme/getResourceBundle",
                                                           .query = "themeId"};
inline constexpr Endpoint<NoticeContent> getVersionUpdateContent{.path = "/smallTarget/getVersionUpdateContent",
                                                                 .body = "multi_type version_type=1 masterPackageId",
                                                                 .kind = VersionUpdate,
                                                                 .log = "version update  exception: "};
inline constexpr Endpoint<AppNoticeConfig> getNoticeConfig{
    .path = "/app/logger/config/getNoticeConfig", .body = "{}", .kind = VersionUpdate, .log = "app notice exception: "};
inline constexpr Endpoint<LoadedPicConfig> getLoadedPicByTemplate{.path = "/app/logger/config/getLoadedPicByTemplate",
                                                                  .body =
                                                                      "groupId gameSeverId gameInfoId sign unixtime",
                                                                  .sign = "groupId requestKey",
                                                                  .kind = GetLoadedPic,
                                                                  .log = "sendReport exception: "};

} // namespace ep

// The one-key login switch. Only the multi-game packages have one; in the others it is off.
Task<Num> checkOneClick();

} // namespace portal
