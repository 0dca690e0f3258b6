#include "portal/service/feedback.h"

#include "common/json.h"
#include "portal/api/endpoints/account.h"
#include "portal/api/http.h"
#include "portal/api/identity.h"
#include "portal/api/reports.h"
#include "portal/app/core/app_context.h"
#include "portal/app/views/dialogs.h"
#include "portal/login/account_text.h"
#include "portal/login/user_state.h"

namespace portal {

void openQuestionChat()
{
    spawn(nullptr, [] { return ReportService::sendReport(9, 2, "service"); });
    router().open("/question_screen");
}

void FeedbackStartLogic::load()
{
    setStatus(Loading);
    loadState([this] { return fetch(); });
}

Task<> FeedbackStartLogic::fetch()
{
    const auto reply = co_await api(ep::feedbackType);
    if (reply.error) {
        tellFault(reply.error);
        std::rethrow_exception(reply.error);
    }
    if (reply.entity)
        m_types = reply.entity->list.value_or(List<FeedbackType>());
    emit changed();
}

QStringList FeedbackStartLogic::types() const
{
    QStringList names;
    for (const FeedbackType& type : m_types)
        names += type.name.value_or("");
    return names;
}

void FeedbackStartLogic::choose(int type)
{
    const FeedbackType& chosen = m_types.at(size_t(type));
    QVariantMap arguments{{"isFromPreStartPage", true}};
    if (chosen.id)
        arguments["questionType"] = *chosen.id;
    if (chosen.promptText)
        arguments["promptText"] = *chosen.promptText;
    replaceWith("/feedback_screen", arguments);
}

FeedbackFormLogic::FeedbackFormLogic(const Arguments& arguments) : m_arguments(arguments) {}

QString FeedbackFormLogic::account() const
{
    const auto& user = userState().user;
    return user ? displayAccountName(user->userName.value_or("")) : QString();
}

QString FeedbackFormLogic::hint() const
{
    return m_arguments.value<QString>("promptText", "请填写遇到的问题或功能建议，感谢你的支持~");
}

void FeedbackFormLogic::tellFull()
{
    showToast("字数已达上限~");
}

void FeedbackFormLogic::hand(const QString& detail, const QString& contact)
{
    if (detail.isEmpty())
        showToast("请先填写问题和意见");
    else
        submit([this, detail, contact] { return send(detail, contact); });
}

Task<> FeedbackFormLogic::send(QString detail, QString contact)
{
    DialogText refusal;
    refusal.message = "提交失败，请稍后重试";
    refusal.mainText = "我知道了";
    const auto isAsker = userState().asker();
    try {
        const List<Text> pictures = co_await uploadPictures(m_pictures->files());
        if (!isAsker()) // it would be the next user's
            co_return;
        OrderedJson feedback{{"contact", contact.toStdString()},
                             {"detail", detail.toStdString()},
                             {"questionType", nullptr},
                             {"screenshotList", OrderedJson::array()},
                             {"agentId", currentAgentId()},
                             {"appVersion", app().globals.version.toStdString()},
                             {"tid", app().host.subAgentId.toStdString()},
                             {"checkWord", 1},
                             {"groupId", currentGroupId()}};
        for (const Text& picture : pictures)
            feedback["screenshotList"].push_back(picture.toStdString());
        if (const auto type = m_arguments.find<Num>("questionType"))
            feedback["questionType"] = *type;
        for (const char* name : {"groupId", "feedbackType", "serverId"})
            if (const Num value = m_arguments.value<Num>(name); value != 0)
                feedback[name] = value;
        if (const QString name = m_arguments.value<QString>("groupName"); !name.isEmpty())
            feedback["groupName"] = name.toStdString();
        const Body body{QByteArray::fromStdString(feedback.dump())};
        co_await api(ep::addFeedback, body);
        refusal.message.clear();
    } catch (const ApiException& error) {
        refusal.message = QString::fromUtf8(error.what());
    } catch (const std::exception& error) {
        logException(error);
    }
    if (refusal.message.isEmpty())
        spawn([this] { return thank(); });
    else
        openDialog(refusal);
}

Task<> FeedbackFormLogic::thank()
{
    co_await tell("感谢您的反馈！");
    app().events.post(FeedbackSubmittedEvent{});
    if (closed())
        co_return;
    if (m_arguments.value<bool>("isFromPreStartPage", true))
        router().backToMain();
    else
        close(true);
}

} // namespace portal
