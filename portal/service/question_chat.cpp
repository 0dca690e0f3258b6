/*
 * Keeps the entries of the help chat and the rows that show them side by side: row n shows entry
 * n, so ask and rate use a row's number as an index into the entries. onReady builds both from the
 * stored chat and the welcome entry; later entries come in through add, which also starts the
 * ten-minute wait again. ask and askCategory both lead to answer, which adds the user's line at
 * once and the reply a moment later. onClose stores the chat and leaves the wait to a timer that
 * doesn't need the page.
 */
#include "portal/service/question_chat.h"

#include "portal/api/reports.h"
#include "portal/app/core/app_context.h"
#include "portal/app/core/helpers.h"

#include <QFile>

namespace portal {
namespace {

constexpr auto humanHelp = "人工客服";
constexpr int greetAgainMs = 600000;

// Whoever comes back after ten minutes is greeted anew. This goes on while the chat is closed.
struct Idleness {
    Timer timer;
    bool isOver = false;
};
Idleness& idleness()
{
    static Idleness state;
    return state;
}

// An answer stands in its question.
const HelpQuestion& shownEntry(const HelpQuestion& entry)
{
    // Types "1" and "2" carry their answer as the first child. Without a child, as in the entries
    // made by said, the entry shows itself.
    const bool hasAnswer = entry.questionType == Text("1") || entry.questionType == Text("2");
    return hasAnswer && entry.question && !entry.question->empty() ? entry.question->front() : entry;
}

HelpQuestion said(const QString& text, bool isLeft)
{
    HelpQuestion entry;
    entry.title = text;
    entry.questionType = "1";
    entry.isLeft = isLeft;
    return entry;
}

// A question as the service says it: not rated yet.
HelpQuestion serviceCopy(HelpQuestion entry)
{
    entry.isLeft = true;
    entry.isEvaluate = false;
    entry.isShowInHelpAndFeedback = true;
    if (entry.haveHelp)
        entry.haveHelp = 0;
    // The children are reset as well, because the one that shownEntry picks is the one that gets
    // rated.
    if (entry.question)
        for (HelpQuestion& child : *entry.question)
            child = serviceCopy(child);
    return entry;
}

// subType is 3 for a question; rate passes 4 for a helpful answer and 5 for an unhelpful one.
void report(const QString& title, int subType = 3)
{
    ReportDetails details;
    details.searchTerm = title;
    spawn(nullptr, [=] { return ReportService::sendReport(9, subType, "service", details); });
}

} // namespace

QString helpFile()
{
    QFile file(":/qt/qml/portal/assets/files/question.json");
    return file.open(QFile::ReadOnly) ? QString::fromUtf8(file.readAll()) : QString();
}

ChatRow chatRow(const HelpQuestion& entry)
{
    const HelpQuestion& shown = shownEntry(entry);
    ChatRow row;
    row.left = entry.isLeft;
    const bool answers = shown.questionType == Text("1") || shown.questionType == Text("2");
    row.text = !answers && shown.hiddenTitle.value_or(0) != 0 ? "" : shown.title.value_or("");
    row.toHuman = shown.questionType == Text("2");
    const QString link = shown.link.value_or("");
    // The link is set only if the text contains it, since it is shown as a part of that text.
    if (answers && !link.isEmpty() && row.text->contains(link))
        row.link = link;
    if (shown.questionType == Text("0")) {
        row.choices.emplace();
        for (const HelpQuestion& child : shown.question.value_or(List<HelpQuestion>()))
            row.choices->push_back(child.title.value_or(""));
    }
    // -1 means that there is nothing to rate, as with the user's own lines. Otherwise 0 is not
    // rated yet, 1 helpful and 2 unhelpful, as serviceCopy and rate set them.
    row.rating = entry.isLeft ? shown.haveHelp.value_or(-1) : -1;
    return row;
}

void QuestionLogic::onReady()
{
    constexpr size_t most = 100;
    try {
        m_entries = loadStoredQuestionMessages();
    } catch (const std::exception& error) {
        qInfo("the stored chat can't be read, so it begins anew: %s", error.what());
    }
    // Read apart from the stored chat, so that a fault in one doesn't lose the other.
    try {
        m_welcome = fromJsonText<HelpQuestion>(helpFile().toUtf8());
    } catch (const std::exception& error) {
        qInfo("the questions can't be read: %s", error.what());
    }
    if (m_welcome.question && !m_welcome.question->empty() && !app().config.isMultiEdition())
        m_welcome.question->erase(m_welcome.question->begin()); // only for packages with several games
    // Keeps the first entry and the last 99: of 120 entries, those at 1 to 20 go and 100 are left.
    // A welcome added below can make it 101.
    if (m_entries.size() > most)
        m_entries.erase(m_entries.begin() + 1, m_entries.end() - (most - 1));
    if (m_entries.empty() || idleness().isOver)
        m_entries.push_back(m_welcome);
    List<ChatRow> rows;
    for (const HelpQuestion& entry : m_entries)
        rows.push_back(chatRow(entry));
    m_rows.show(std::move(rows));
    if (m_entries.size() > 2) // a chat that hasn't begun isn't greeted again
        waitForQuestion();
    emit grown(true);
}

void QuestionLogic::onClose()
{
    // A chat that holds nothing but the welcome isn't worth keeping.
    if (m_entries.size() > 1)
        storeQuestionMessages(m_entries);
    idleness().isOver = false;
    idleness().timer.stop();
    // The timer that ran until now calls into this object, so it gives way to one that merely sets
    // a flag for the next onReady.
    idleness().timer = app().clock.after(greetAgainMs, [] { idleness().isOver = true; });
}

void QuestionLogic::waitForQuestion()
{
    idleness().isOver = false;
    idleness().timer.stop();
    // add starts the wait again, so an open chat is greeted after each further ten minutes without
    // a new entry.
    idleness().timer = after(greetAgainMs, [this] { add(m_welcome); });
}

void QuestionLogic::add(const HelpQuestion& entry)
{
    m_entries.push_back(entry);
    m_rows.append({chatRow(entry)});
    waitForQuestion();
    emit grown(false);
}

void QuestionLogic::answer(const QString& question, const HelpQuestion& reply)
{
    constexpr int thinksMs = 100;
    add(said(question, false));
    after(thinksMs, [this, reply] { add(reply); });
    report(question);
}

void QuestionLogic::ask(int entry, int choice)
{
    // Copies, because add grows m_entries and may move what a reference points at.
    const auto choices = shownEntry(m_entries.at(size_t(entry))).question.value_or(List<HelpQuestion>());
    const HelpQuestion chosen = choices.at(size_t(choice));
    answer(chosen.title.value_or(""), serviceCopy(chosen));
}

void QuestionLogic::askCategory(int category)
{
    // Without the entry for several games, category 1 is at place 0; with it, at place 1. A
    // category of 0 would wrap round to a huge number, which the next check turns away.
    const size_t place = size_t(category) - (app().config.isMultiEdition() ? 0 : 1);
    if (!m_welcome.question || place >= m_welcome.question->size())
        return;
    const HelpQuestion chosen = (*m_welcome.question)[place];
    answer(chosen.title.value_or(""), chosen);
}

void QuestionLogic::rate(int entry, bool isHelpful)
{
    // `rated` and `shown` point into m_entries, which add may move, so the reply is added last.
    HelpQuestion& rated = m_entries.at(size_t(entry));
    HelpQuestion& shown = const_cast<HelpQuestion&>(shownEntry(rated)); // a part of `rated`
    if (shown.isEvaluate) {
        showToast("您已评价");
        return;
    }
    shown.isEvaluate = true;
    shown.haveHelp = isHelpful ? 1 : 2;
    m_rows.change(entry, [&](ChatRow& row) { row = chatRow(rated); });
    report(rated.title.value_or(""), isHelpful ? 4 : 5);
    HelpQuestion reply = said("谢谢您给我的赞，我会继续努力。", true);
    if (!isHelpful) {
        reply.title = "抱歉，给您带来不好的体验，我会继续学习，下次为您提供更好的服务。\n没有解决您的问题？\n"
                      "可以点击切换人工客服";
        // Type "2" makes chatRow mark the row as a way to human help, and the link is found
        // because the title ends with the same words.
        reply.questionType = "2";
        reply.link = humanHelp;
    }
    add(reply);
}

void QuestionLogic::copyLink(const QString& link)
{
    copyToClipboard(link);
    showToast("网址复制成功");
}

} // namespace portal
