#include "portal/games/comment_editor.h"

#include "portal/api/user_errors.h"
#include "portal/app/core/toast.h"
#include "portal/app/views/dialogs.h"

namespace portal {
namespace {

constexpr int shortest = 10; // characters

struct Score {
    const char* caption;
    const char* hint;
};
constexpr Score scores[]{
    {"请打分", "围绕游戏画面、玩法、操作、氪金等方面写下你的真实体验和想法(10字以上)～"},
    {"讨厌", "讨厌/不喜欢这个版本么？提点意见吧！"},
    {"不喜欢", "不喜欢/不喜欢这个版本么？提点意见吧！"},
    {"还可以", "还可以/写下你的打分理由吧。"},
    {"很不错", "很不错/写写喜欢这个版本的原因吧，比如玩法、画面、或者游戏经验。"},
    {"棒极了", "棒极了/写写喜欢这个版本的原因吧，比如玩法、画面、或者游戏经验。"},
};

const Score& describe(int score)
{
    return scores[score >= 1 && score <= 5 ? score : 0];
}

} // namespace

CommentEditLogic::CommentEditLogic(const Arguments& arguments)
    : m_versionId(arguments.required<Num>("versionId")), m_comment(arguments.find<UserCommentItem>("comment"))
{
    if (!m_comment)
        return;
    m_text = m_comment->content.value_or("");
    m_score = int(m_comment->scoreCode.value_or(0));
    m_canSubmit = true; // until something changes
}

void CommentEditLogic::update()
{
    m_canSubmit = m_text.size() >= shortest && m_score >= 1;
    emit changed();
}

void CommentEditLogic::setScore(int score)
{
    m_score = score;
    update();
}

void CommentEditLogic::setText(const QString& text)
{
    if (text == m_text)
        return;
    m_text = text;
    update();
}

QString CommentEditLogic::caption() const
{
    return describe(m_score).caption;
}

QString CommentEditLogic::hint() const
{
    return describe(m_score).hint;
}

void CommentEditLogic::submit()
{
    const QString content = m_text.trimmed();
    if (m_score == 0)
        showToast("打完分之后再发送吧", true);
    else if (content.isEmpty())
        showToast("写点内容再发送吧", true);
    else if (content.size() < shortest)
        showToast("请输入10个字以上再发布～", true);
    else
        spawnOnce("submit", [this, content] { return send(content); });
}

Task<> CommentEditLogic::send(QString content)
{
    const std::optional<Num> id = m_comment ? m_comment->id : std::nullopt;
    QString refusal;
    try {
        co_await api(ep::saveComment, m_versionId, m_score, content, id);
        showToast(m_comment ? "修改成功" : "发布成功", true);
        close();
        co_return;
    } catch (const ApiException& error) {
        refusal = describeApiError(error).value_or(""); // none for an ended session, which has its own dialog
    } catch (const std::exception&) {
        showToast("网络链接失败，请检查后重试");
        co_return;
    }
    if (refusal.isEmpty())
        co_return;
    co_await tell(refusal);
}

} // namespace portal
