// The calls that have a rule of their own.
#include "portal/api/endpoints/account.h"
#include "portal/api/endpoints/app_config.h"
#include "portal/api/endpoints/games.h"
#include "portal/api/endpoints/hall.h"
#include "portal/api/identity.h"
#include "portal/app/core/app_context.h"

namespace portal {

LoginReqVO newLoginRequest()
{
    const AppContext& context = app();
    return {
        .appType = 3,
        .appVersion = context.globals.version,
        .chanel = "",
        .gId = currentGroupId(),
        .mainAgentId = currentAgentId(),
        .mainAgentName = context.launcher.appName,
        .tId = tidNumber().value_or(0),
        .traceId = traceId(),
        .clientType = "1",
        .deviceId = context.globals.deviceId,
        .platform = "1",
        .subTid = context.config.subTid,
    };
}

Body loginBody(LoginReqVO request)
{
    for (auto text : {&LoginReqVO::userName, &LoginReqVO::passWord, &LoginReqVO::cellphone, &LoginReqVO::verycode,
                      &LoginReqVO::code, &LoginReqVO::appId, &LoginReqVO::appKey, &LoginReqVO::token})
        if ((request.*text).value_or("").isEmpty())
            (request.*text).reset();
    return bodyOf(request);
}

Task<BaseApiResponse<NewUserFlag>> sendCode(QString phone, CaptchaPurpose purpose, QString account)
{
    const int appType = int(purpose);
    const QString userName = account.isEmpty() ? phone : account;
    auto reply = co_await api(ep::sendCode, appType, phone, userName);
    co_return reply;
}

static Task<Text> uploadPicture(QByteArray file)
{
    const auto reply = co_await api(ep::uploadScreenshot, file);
    if (reply.error)
        std::rethrow_exception(reply.error);
    if (!reply.entity || reply.entity->ossUrl.value_or("").isEmpty())
        throw Failure("the stored picture has no address");
    co_return *reply.entity->ossUrl;
}

Task<List<Text>> uploadPictures(QList<QByteArray> files)
{
    std::vector<Task<Text>> uploads;
    for (const QByteArray& file : files)
        uploads.push_back(uploadPicture(file));
    List<Text> addresses;
    for (Task<Text>& upload : uploads) {
        const Text address = co_await upload;
        addresses.push_back(address);
    }
    co_return addresses;
}

Task<Num> checkOneClick()
{
    if (!app().config.isMultiEdition())
        co_return 0;
    const auto reply = co_await api(ep::checkOneClick);
    co_return reply.entity ? reply.entity->config.value_or(0) : 0;
}

Task<BaseApiResponse<List<VersionHighlight>>> hotSearch()
{
    BaseApiResponse<List<VersionHighlight>> words;
    Envelope& envelope = words;
    if (app().config.isQwyMulti()) {
        auto reply = co_await api(ep::openAreaLabelNew);
        envelope = reply;
        if (reply.entity)
            words.entity = std::move(reply.entity->list).value_or(List<VersionHighlight>());
        co_return words;
    }
    const auto reply = co_await api(ep::getDic);
    envelope = reply;
    for (const Text& word : reply.entity)
        words.entity.push_back({"0", word});
    co_return words;
}

Task<BaseApiResponse<BillboardList>> getBillboardList()
{
    if (app().config.isQwyMulti())
        co_return BaseApiResponse<BillboardList>();
    auto reply = co_await api(ep::getBillboardList);
    co_return reply;
}

CollectionReqVO& lastEnteredGame()
{
    static CollectionReqVO game;
    return game;
}

Task<Num> isCollection(CollectionReqVO request)
{
    const auto missing = [](const std::optional<Text>& text) { return text.value_or("").isEmpty(); };
    if (!request.groupId || missing(request.groupName) || !request.mainAgentId || missing(request.mainAgentName) ||
        missing(request.oemUrl))
        co_return -1;
    request.type = 1;
    const Body body = bodyOf(request);
    const auto reply = co_await api(ep::isCollection, body);
    co_return reply.entity&& reply.entity->collectionFlag.value_or(false) ? 1 : 0;
}

} // namespace portal
