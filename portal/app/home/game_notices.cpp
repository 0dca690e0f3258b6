#include "portal/app/home/game_notices.h"

#include "portal/app/core/app_context.h"
#include "portal/app/core/helpers.h"
#include "portal/app/core/router.h"
#include "portal/app/views/web_html.h"
#include "portal/login/user_data.h"
#include "portal/login/user_state.h"

namespace portal {
namespace {

struct NoticeKind {
    const char *title, *caption, *picture, *dates;
};
constexpr int newServer = 2;
constexpr NoticeKind kinds[]{
    {"活动公告：", "活动时间：", "activity", nullptr},
    {"活动公告：", "活动时间：", "activity", "yyyy年M月d日"},
    {"新服公告：", "开服时间：", "new_server", "yyyy年M月d日HH:mm"},
    {"合服公告", "合服时间：", "merge_server", "M月d日HH:mm"},
    {"维护公告", "维护时间：", "maintain", "M月d日HH:mm"},
};

size_t kindOf(const ActivityInfo& notice)
{
    constexpr Num activity = 1;
    const Num type = notice.type.value_or(activity);
    return size_t(type >= 0 && type < Num(std::size(kinds)) ? type : activity);
}

QString readKey(Num type)
{
    return QString("RJ_NOTICE_KEY_%1").arg(type);
}

QString timeText(const std::optional<Text>& time, const NoticeKind& kind)
{
    const QDateTime date = readDate(time.value_or(""));
    return !date.isValid() ? "" : kind.dates ? formatDate(date, kind.dates) : *time;
}

NoticeRow rowOf(const ActivityInfo& notice)
{
    constexpr int textWidth = 300;
    const size_t type = kindOf(notice);
    const NoticeKind& kind = kinds[type];
    const QString text = notice.activity.value_or("");
    NoticeRow row;
    row.id = notice.id.value_or(0);
    row.type = notice.type.value_or(0);
    row.title = kind.title;
    row.name = notice.name.value_or("");
    row.caption = kind.caption;
    row.time = type == newServer
                   ? timeText(notice.openingTime, kind)
                   : timeText(notice.activityStartTime, kind) + "至" + timeText(notice.activityEndTime, kind);
    row.picture = kind.picture;
    row.isHtml = text.startsWith('<');
    row.text = *row.isHtml ? webHtml(text, textWidth) : text;
    row.unread = isUnread(notice);
    return row;
}

} // namespace

bool isUnread(const ActivityInfo& notice)
{
    return app().prefs.getInt(readKey(notice.type.value_or(0))) != notice.id.value_or(0);
}

GameNoticesLogic::GameNoticesLogic(const List<ActivityInfo>& notices, Num first)
{
    std::vector<NoticeRow> rows;
    for (const ActivityInfo& notice : notices)
        rows.push_back(rowOf(notice));
    const auto isFirst = [&](const NoticeRow& row) {
        return first != 0 ? row.id == first : row.unread.value_or(false);
    };
    const auto found = std::ranges::find_if(rows, isFirst);
    m_selected = found == rows.end() ? 0 : int(found - rows.begin());
    rows.at(size_t(m_selected)).unread = false; // for this showing; a tap makes it last
    m_notices.show(std::move(rows));
}

void GameNoticesLogic::select(int index)
{
    m_selected = index;
    const NoticeRow& notice = m_notices[index];
    app().prefs.setInt(readKey(notice.type.value_or(0)), notice.id.value_or(0));
    m_notices.change(index, [](NoticeRow& row) { row.unread = false; });
    emit selectedChanged();
}

Task<> showNoticeDialog(Num first)
{
    const List<ActivityInfo> notices = userState().latestNotices;
    if (notices.empty())
        co_return;
    ShowOptions options;
    options.kind = PageKind::Dialog;
    const auto logic = std::make_shared<GameNoticesLogic>(notices, first);
    const QFuture<QVariant> closed = router().show("app/home/GameNoticesDialog.qml", logic, options)->result();
    co_await closed;
}

Task<> showGameNotices()
{
    const auto stays = router().stay();
    co_await loadLatestNotices();
    if (!stays())
        co_return;
    if (userState().latestNotices.empty())
        showToast("暂无公告");
    else
        co_await showNoticeDialog(0);
}

} // namespace portal
