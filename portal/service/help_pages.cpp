#include "portal/service/help_pages.h"

#include "portal/app/core/app_context.h"
#include "portal/app/core/helpers.h"
#include "portal/app/views/dialogs.h"
#include "portal/service/question_chat.h"

namespace portal {
namespace {

List<HelpQuestion> shownChildren(const HelpQuestion& question)
{
    List<HelpQuestion> shown = question.question.value_or(List<HelpQuestion>());
    std::erase_if(shown, [](const HelpQuestion& child) {
        return child.title.value_or("").isEmpty() || !child.isShowInHelpAndFeedback;
    });
    return shown;
}

HelpLine lineOf(const HelpQuestion& entry, const QString& before = "")
{
    const QString text = before + entry.title.value_or("").trimmed(), link = entry.link.value_or("");
    return {text, !link.isEmpty() && text.contains(link) ? link : "", false};
}

// Three levels below the question.
List<HelpLine> answerOf(const HelpQuestion& question)
{
    List<HelpLine> lines;
    for (const HelpQuestion& answer : shownChildren(question)) {
        const List<HelpQuestion> parts = shownChildren(answer);
        lines.push_back(lineOf(answer, parts.empty() ? "" : "· "));
        for (const HelpQuestion& part : parts) {
            lines.push_back(lineOf(part));
            for (const HelpQuestion& detail : shownChildren(part))
                lines.push_back(lineOf(detail));
            lines.back().spaced = true;
        }
        lines.back().spaced = true;
    }
    return lines;
}

} // namespace

std::function<Task<>()> startAccountAppeal;

void HelpFeedbackLogic::onReady()
{
    try {
        m_categories = readFaq(helpFile());
    } catch (const std::exception& error) {
        qInfo("the questions can't be read: %s", error.what());
    }
    setStatus(Success);
    selectCategory(0);
}

QStringList HelpFeedbackLogic::categories() const
{
    QStringList names;
    for (const HelpQuestion& category : m_categories)
        names += category.title.value_or("");
    return names;
}

bool HelpFeedbackLogic::hasOfficialAccount() const
{
    return app().config.isKwzMulti();
}

void HelpFeedbackLogic::selectCategory(int category)
{
    m_category = category;
    List<HelpRow> rows;
    if (size_t(category) < m_categories.size())
        for (const HelpQuestion& question : m_categories[size_t(category)].question.value_or(List<HelpQuestion>()))
            rows.push_back({question.title, answerOf(question), false});
    m_rows.show(std::move(rows));
    emit changed();
}

void HelpFeedbackLogic::toggle(int row)
{
    m_rows.change(row, [](HelpRow& shown) { shown.expanded = !shown.expanded.value_or(false); });
}

void HelpFeedbackLogic::copyLink(const QString& link)
{
    copyToClipboard(link);
    showToast("网址复制成功");
}

void HelpFeedbackLogic::appeal()
{
    spawn([] { return startAccountAppeal(); }); // it covers the page itself
}

void HelpFeedbackLogic::showOfficialAccount()
{
    spawnOnce("account", [] {
        return []() -> Task<> {
            DialogText text;
            text.title = "官方公众号";
            text.message = "关注公众号：找岑霁";
            text.mainText = "取消";
            text.secondText = "复制";
            const Choice choice = co_await showAppDialog(text);
            if (choice != Choice::Second)
                co_return;
            copyToClipboard("找岑霁");
            showToast("复制成功");
        }();
    });
}

QString CustomerServiceLogic::qq() const
{
    return app().settings.text("serviceQq");
}

QString CustomerServiceLogic::phone() const
{
    return app().settings.text("servicePhone");
}

void CustomerServiceLogic::chat()
{
    copyToClipboard(qq());
    open("/service_qq_screen");
}

void CustomerServiceLogic::copyPhone()
{
    copyToClipboard(phone());
    showToast("复制成功");
}

QString QqChatLogic::url() const
{
    return app().settings.text("serviceChatUrl");
}

bool QqChatLogic::follows(const QString& link)
{
    if (!link.startsWith("mqqwpa"))
        return true;
    qInfo("即将打开 %s", qUtf8Printable(link));
    spawn([link] { return [](QVariant link) -> Task<> { co_await app().bridge.call("openQQ", link); }(link); });
    return false;
}

} // namespace portal
