#include "portal/service/message_detail.h"

#include "portal/app/core/app_context.h"
#include "portal/app/views/dialogs.h"
#include "portal/service/message_logic.h"

namespace portal {

QVariantList cloudNotice(const UserNotificationDescription& message)
{
    QVariantList runs;
    const auto word = [&](const QString& text) { runs.push_back(QVariantList{text, false}); };
    const auto value = [&](const std::optional<Text>& text, const char* after = "") {
        runs.push_back(QVariantList{text.value_or("") + after, true});
    };
    word("您使用的云设备：");
    value(message.spaceName, "\n");
    const Num starts = message.startNum.value_or(0);
    switch (message.type.value_or(0)) {
    case 13:
        word("挂机区服：");
        value(message.gameServerName, "\n");
        word(message.cloudContent.value_or(
            "因游戏区服或服务器维护等原因意外退出，为避免云设备资源浪费，可及时前往【在玩-游戏】重新选择游戏云挂机。\n"
            "因区服维护、服务器维护等不可控原因造成云挂机意外退出的情况为正常现象，非登录器技术和服务问题，感谢您的谅解"
            "。"));
        break;
    case 14:
        word("因没有及时续费已自动到期。该云设备共为您累计挂机");
        value(QString::number(starts));
        word(starts == 0 ? "次。" : "次，最后挂机区服：");
        if (starts != 0)
            value(message.onHookStartTime.value_or("") + '-' + message.onHookEndTime.value_or("") + ' ' +
                  message.gameServerName.value_or(""));
        break;
    case 15:
        word("挂机区服：");
        value(message.gameServerName, "\n");
        word("角色：");
        value(message.playerName, "\n");
        word(message.cloudContent.value_or(""));
        break;
    default:
        break;
    }
    return runs;
}

MessageDetailLogic::MessageDetailLogic(const Arguments& arguments)
{
    if (const QString text = arguments.value<QString>("message"); !text.isEmpty())
        m_message = fromJsonText<UserNotificationDescription>(text.toUtf8());
}

void MessageDetailLogic::onReady()
{
    loadState([this] { return load(); });
}

// Without an answer the message shows what it has, and stays unread.
Task<> MessageDetailLogic::load()
{
    const UserNotificationDescription& own = m_message;
    BaseApiResponse<UserNotificationDescription> reply;
    if (isReply())
        reply = co_await api(ep::queryFeedbackDetail, own.feedbackId, own.feedBackReplyId, own.id, own.partitionMonth);
    else
        reply = co_await api(ep::queryCloudDetail, own.spaceInfId, own.id, own.type, own.partitionMonth);
    if (reply.error) {
        tellFault(reply.error);
        co_return;
    }
    const UserNotificationDescription detail = reply.entity.value_or(UserNotificationDescription());
    if (isReply()) {
        m_message.help = detail.help;
        m_message.detail = detail.detail;
        m_message.collectHelp = detail.collectHelp;
        m_message.screenshotList = detail.screenshotList;
    } else {
        for (const auto field :
             {&UserNotificationDescription::spaceName, &UserNotificationDescription::gameServerName,
              &UserNotificationDescription::onHookStartTime, &UserNotificationDescription::onHookEndTime,
              &UserNotificationDescription::cloudContent, &UserNotificationDescription::playerName})
            m_message.*field = detail.*field;
        m_message.startNum = detail.startNum;
    }
    emit changed();
    app().events.post(MessageReadEvent{m_message.id.value_or(0)});
}

void MessageDetailLogic::rate(int value)
{
    if (m_message.help)
        showToast("您已评价~");
    else
        spawnOnce("rate", [this, value] { return send(value); });
}

Task<> MessageDetailLogic::send(int value)
{
    const auto feedback = m_message.feedbackId, answer = m_message.feedBackReplyId;
    const auto reply = co_await api(ep::updateFeedbackHelp, feedback, answer, value);
    if (reply.error) {
        showErrorToast(reply.error);
        co_return;
    }
    m_message.help = value;
    emit changed();
}

void MessageDetailLogic::showPictures(int first)
{
    const List<Text> all = m_message.screenshotList.value_or(List<Text>());
    showImageGallery(QStringList(all.begin(), all.end()), first);
}

} // namespace portal
