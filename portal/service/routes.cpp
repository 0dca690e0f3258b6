/*
 * Gives the router the table of the pages for messages, help and feedback. A row joins a route to
 * its QML file, to the need for a login and to the function that makes the page's logic. Help, the
 * question chat and customer service open without a login, while messages and the feedback form
 * need one.
 */
#include "portal/service/routes.h"

#include "portal/service/feedback.h"
#include "portal/service/help_pages.h"
#include "portal/service/message_detail.h"
#include "portal/service/message_logic.h"
#include "portal/service/question_chat.h"

namespace portal {

std::span<const Route> serviceRoutes()
{
    // Static because the returned span only points at the rows and doesn't keep them alive.
    static const Route rows[]{
        {"/message_list_screen", "service/MessagesPage.qml", Login::Yes, make<MessageLogic>},
        {"/message_detail_screen", "service/MessageDetailPage.qml", Login::Yes, make<MessageDetailLogic>,
         [] {
             // The same form that MessageLogic::show passes: JSON text under "message".
             return QVariantMap{{"message", R"({"id": 801, "feedbackId": 29, "type": 7, "title": "您的反馈有了回复",
                                                "createTime": "2026-05-01 10:00:00", "content": "已经处理，谢谢您。"})"}};
         }},
        {"/customer_feedback_screen", "service/HelpPage.qml", Login::No, make<HelpFeedbackLogic>},
        {"/question_screen", "service/QuestionChatPage.qml", Login::No, make<QuestionLogic>},
        {"/custom_service_screen", "service/CustomerServicePage.qml", Login::No, make<CustomerServiceLogic>},
        {"/service_qq_screen", "service/QqChatPage.qml", Login::No, make<QqChatLogic>},
        {"/feedback_start_screen", "service/FeedbackStartPage.qml", Login::Yes, make<FeedbackStartLogic>},
        {"/feedback_screen", "service/FeedbackFormPage.qml", Login::Yes, make<FeedbackFormLogic>},
    };
    return rows;
}

} // namespace portal
