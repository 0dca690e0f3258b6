// The game hall: open servers, versions, editions, adverts and searches.
#pragma once

#include "portal/api/endpoint.h"

namespace portal {

MODEL(ThemeIcon, (Num, iconId), (Num, themeId), (Text, iconImg))
MODEL(VersionBrief, (Num, id), (Text, verImg), (Text, verName))
MODEL(GameInfo, (Num, ableNew), (Text, advertSynopsis), (Num, authYear), (Flag, boolProp), (Text, byname),
      (Num, clientTypeAd), (Text, zozDownAddr), (Text, gameDesc), (Num, gameId), (Text, gameName), (Text, gameWeb),
      (Text, groupDir), (Num, groupId), (Text, groupName), (Text, h5GameWeb), (Num, id), (Num, isNew),
      (Flag, isPicUrls), (Num, isTest), (Num, isTop), (Num, isYellow), (Text, newSpecialEffects), (Text, oemUrl),
      (Text, propAddress), (Num, propValue), (Num, recommend), (Num, serverType), (Text, showTime), (Text, startTime),
      (Num, useCrown), (Text, useCrownSpecialEffects), (Text, useCrownSpecialEffectsV2), (List<VersionBrief>, verTypes),
      (Num, gameInfoTypeId), (Text, detailsSpecialEffects), (Text, welfareSpecialEffects), (Text, pcIcon),
      (Text, retroUrl), (List<ThemeIcon>, themeIcon), (List<ThemeIcon>, themeProp), (Text, appUrl), (Text, packageName),
      (Num, gameInfoId), (Text, iconUrl), (Num, agentId), (Num, isSupportCloud), (Num, cbgOpened), (Num, isShowVelTor))

MODEL(GameVersionItem, (Real, overallScore), (Real, gamerScore), (Num, scoreFlag), (Text, screenshot), (Num, sourceId),
      (Text, sourceName), (Num, id), (Text, shelfTime), (Text, versionIntroduce), (Text, versionName),
      (Num, isNewRecommend), (Num, verLabelId), (Text, verNewLabelUrl), (List<Text>, customLabels),
      (List<Text>, labelName), (Num, isSupportCloud), (Num, gameInfoTypeId), (Num, isShow3D))

MODEL(VersionDetailVideo, (Text, fileName), (Text, url))
MODEL(VersionDetailScreenshot, (Text, url))
MODEL(VersionDetailServer, (Num, advertId), (Num, serverId), (Text, serverName), (Text, showTime), (Text, advertTime),
      (Num, gid), (Text, oemurl), (Num, mainAgentId), (Text, mainAgentName), (Text, groupName), (Num, launchId),
      (Num, sourceId), (Local<Flag>, unavailable)) // by the zone status
MODEL(VersionDetail, (Text, gameInfoTagUrl), (Num, isShowGameInfoTag), (Text, shelfTime), (List<Text>, labelUrls),
      (Real, overallScore), (Real, gamerScore), (Num, scoreFlag), (List<VersionDetailScreenshot>, screenshots),
      (List<VersionDetailServer>, servers), (List<VersionDetailServer>, recentLyServers), (List<Text>, showLoggerList),
      (Num, sourceId), (Text, sourceName), (Real, versionBurst), (Real, versionExperience), (Num, id),
      (Text, versionIntroduce), (Text, versionName), (Text, versionStrategy), (Real, versionWelfare),
      (List<VersionDetailVideo>, videos), (Text, richTextStrategy), (Num, gameInfoTypeId), (Num, isShowVelTor))

MODEL(GiftCode, (Text, code), (Text, type), (Text, content))
MODEL(IdUrlEntry, (Num, id), (Text, url))
MODEL(DetailEntry, (Text, detail), (Num, id), (Text, type))
MODEL(AppTemplateDetailServerVOSList, (Text, advertTime), (Num, serverId))
MODEL(EditionInfo, (Num, editionId), (Text, serverExistFlag), (Text, templateName), (Text, welfareExistFlag))
MODEL(HomepageConfig, (Text, backgroundPicUrl), (List<EditionInfo>, homepageConfigBaseVOS))
MODEL(GameVersionInfo, (Text, advertDesc), (Text, advertSynopsis), (List<DetailEntry>, customerService),
      (Num, finalState), (List<GiftCode>, giftCodeList), (Num, id), (List<IdUrlEntry>, screenshots),
      (List<AppTemplateDetailServerVOSList>, cutServerVOS), (List<Num>, serverIds), (Text, templateName),
      (Text, templateNameSimp), (Text, templateWelfare), (Must<List<VersionBrief>>, verTypes))
MODEL(AdEntity, (Text, advertDesc), (Text, advertTime), (Num, agentId), (Text, agentName), (Text, byname),
      (List<DetailEntry>, customerService), (Num, gameServerId), (Text, gameServerName), (Num, groupId),
      (Text, groupName), (Num, id), (Text, oemurl), (List<IdUrlEntry>, screenshots), (Text, startTime), (Text, iconUrl),
      (Num, collectionNumber), (List<GiftCode>, giftCodeList), (Num, isShowVelTor), (Num, isShowGameInfoTag),
      (Num, gameInfoTypeId), (Text, gameInfoTagUrl))

MODEL(SearchKeyword, (Text, search), (Num, type), (Num, serviceId), (Text, searchDesc), (Position, matchIndex),
      (Local<Text>, keyword), (Local<Flag>, showHeader))
MODEL(VersionHighlight, (Text, hiLight), (Text, verName))
MODEL(VersionHighlightList, (List<VersionHighlight>, list))
MODEL(GameLabelType, (Num, labelTypeId), (Text, labelTypeName))

MODEL(DigitalPicEntry, (Num, agentId), (Text, digitalPic), (Num, groupId), (Text, groupName), (Text, oemUrl),
      (Num, orderId), (Num, serverId), (Num, qvxSign))
MODEL(Billboard, (List<DigitalPicEntry>, appBillboardContentReqBOS), (Text, bottomPic), (Text, featurePic), (Num, id),
      (Text, name))
MODEL(BillboardList, (List<Billboard>, list))

namespace ep {

// Servers that open today, soon, and that opened before.
inline constexpr Endpoint<List<GameInfo>> todayOpenAreaPage{.path = "/smallTarget/gameZone/ad/todayOpenAreaPage",
                                                            .cps = "/cps/app/advert/todayOpenAreaPage",
                                                            .qwy = "/smallTarget/gameZone/todayOpenAreaPage",
                                                            .query = "unixtime sign pageStart pageSize=30",
                                                            .sign = "requestKey unixtime",
                                                            .fail = Rethrow,
                                                            .kind = AgentListToday,
                                                            .quiet = Quiet::Always};
inline constexpr Endpoint<List<GameInfo>> futureOpenAreaPage{.path = "/smallTarget/gameZone/ad/futureOpenAreaPage",
                                                             .cps = "/cps/app/advert/futureOpenAreaPage",
                                                             .qwy = "/smallTarget/gameZone/futureOpenAreaPage",
                                                             .query = "unixtime sign pageStart pageSize=30",
                                                             .sign = "requestKey unixtime",
                                                             .fail = Rethrow,
                                                             .kind = AgentListFuture,
                                                             .log = "future open area error happened: ",
                                                             .quiet = Quiet::Always};
inline constexpr Endpoint<List<GameInfo>> historicalOpenAreaPage{.path =
                                                                     "/smallTarget/gameZone/ad/historicalOpenAreaPage",
                                                                 .cps = "/cps/app/advert/historicalOpenAreaPage",
                                                                 .qwy = "/smallTarget/gameZone/historicalOpenAreaPage",
                                                                 .query = "unixtime sign pageStart pageSize=30",
                                                                 .sign = "requestKey unixtime",
                                                                 .fail = Rethrow,
                                                                 .kind = AgentListHistory,
                                                                 .log = "history open area error happened: ",
                                                                 .quiet = Quiet::Always,
                                                                 .grouped = true};

inline constexpr Endpoint<List<GameVersionItem>> hallList{.path = "/qvx/app/hallManage/appHallListNew",
                                                          .cps = "/cps/app/hallManage/hallList",
                                                          .body = "isNew=1 showLogger pageSize=20 pageStart sortType",
                                                          .fail = Rethrow,
                                                          .quiet = Quiet::ExceptCps};
inline constexpr Endpoint<List<GameVersionItem>> appHallCloudList{
    .path = "/qvx/app/hallManage/appHallCloudList", .body = "random search? pageStart pageSize", .fail = Rethrow};
inline constexpr Endpoint<VersionDetail> editionDetail{.path = "/qvx/app/hallManage/appEditionDetailNew",
                                                       .cps = "/cps/app/hallManage/editionDetail",
                                                       .body = "id",
                                                       .fail = Rethrow};
inline constexpr Endpoint<Anything> appHallPlayedOrder{.path = "/qvx/app/hallManage/appHallPlayedOrder",
                                                       .body = "launchId unixtime sign",
                                                       .sign = "requestKey unixtime launchId"};
inline constexpr Endpoint<HomepageConfig> getTemplateConfiguration{.path = "/smallTarget/getTemplateConfiguration",
                                                                   .verb = Get,
                                                                   .query = "groupId",
                                                                   .kind = ProfileConfig,
                                                                   .log = "profile config req exception: "};
inline constexpr Endpoint<GameVersionInfo> getTemplateDetail{.path = "/smallTarget/getTemplateDetail",
                                                             .body = "editionId sign unixtime",
                                                             .sign = "editionId requestKey",
                                                             .kind = ProfileDetail,
                                                             .log = "profile detail req exception: "};

inline constexpr Endpoint<AdEntity> adInfo{.path = "/smallTarget/gameZone/ad/adInfo",
                                           .cps = "/cps/app/advert/adInfo",
                                           .query = "advertId unixtime sign",
                                           .sign = "requestKey unixtime",
                                           .fail = Rethrow,
                                           .kind = AdInfoReq};
inline constexpr Endpoint<AdEntity> qwyInfo{.path = "/smallTarget/gameZone/qwyInfo",
                                            .query = "id unixtime sign",
                                            .sign = "requestKey unixtime",
                                            .fail = Rethrow,
                                            .kind = AdInfoReq};

inline constexpr Endpoint<List<GameVersionItem>> appHallSearch{
    .path = "/qvx/app/search/appHallSearch", .body = "showLogger pageSize=20 pageStart search type", .fail = Rethrow};
inline constexpr Endpoint<List<SearchKeyword>> openAreaSearch{.path = "/qvx/app/search/openAreaSearch",
                                                              .query = "unixtime sign searchName",
                                                              .sign = "requestKey unixtime",
                                                              .kind = OpenAreaSearch,
                                                              .log = "getSearchKeywordsList error happened: ",
                                                              .quiet = Quiet::Always};
inline constexpr Endpoint<List<GameInfo>> openAreaSearchDetails{
    .path = "/qvx/app/search/openAreaSearchDetails",
    .query = "unixtime sign searchName type pageStart pageSize=20 serviceId",
    .sign = "requestKey unixtime",
    .fail = Rethrow,
    .kind = OpenAreaSearch};
// The same searches of the agent search page.
inline constexpr Endpoint<List<Text>> zoneSearch{.path = "/smallTarget/gameZone/ad/openAreaSearch",
                                                 .cps = "/cps/app/advert/openAreaSearch",
                                                 .qwy = "/smallTarget/gameZone/openAreaSearch",
                                                 .query = "unixtime sign searchName",
                                                 .sign = "requestKey unixtime",
                                                 .fail = Rethrow,
                                                 .kind = OpenAreaSearch,
                                                 .quiet = Quiet::Always};
inline constexpr Endpoint<List<GameInfo>> zoneSearchDetails{.path = "/smallTarget/gameZone/ad/openAreaSearchDetails",
                                                            .cps = "/cps/app/advert/openAreaSearchDetails",
                                                            .qwy = "/smallTarget/gameZone/openAreaSearchDetails",
                                                            .query =
                                                                "unixtime sign searchName type pageStart pageSize=50",
                                                            .sign = "requestKey unixtime",
                                                            .fail = Rethrow,
                                                            .kind = OpenAreaSearch,
                                                            .quiet = Quiet::Always};

inline constexpr Endpoint<List<Text>> getDic{
    .path = "/smallTarget/getDic", .verb = Get, .kind = HotSearch, .log = "hot search exception: "};
inline constexpr Endpoint<VersionHighlightList> openAreaLabelNew{.path = "/smallTarget/gameZone/openAreaLabelNew",
                                                                 .query = "unixtime sign",
                                                                 .sign = "requestKey unixtime",
                                                                 .kind = HotSearch,
                                                                 .log = "hot search exception: "};
inline constexpr Endpoint<List<GameLabelType>> searchServiceLabel{.path = "/qvx/app/search/serviceLabel"};
inline constexpr Endpoint<List<GameLabelType>> hallServiceLabel{.path = "/app/task/hall/serviceLabel"};
inline constexpr Endpoint<BillboardList> getBillboardList{.path = "/smallTarget/getBillboardList",
                                                          .body = "sign unixtime",
                                                          .sign = "unixtime requestKey",
                                                          .kind = GetBillboradList,
                                                          .log = "get billboradr list req exception: ",
                                                          .quiet = Quiet::Always};

} // namespace ep

// The words of the search page, marked "0" where the backend gives no highlight.
Task<BaseApiResponse<List<VersionHighlight>>> hotSearch();

// The ranking boards of the search pages. The brand's multi-game package has none.
Task<BaseApiResponse<BillboardList>> getBillboardList();

} // namespace portal
