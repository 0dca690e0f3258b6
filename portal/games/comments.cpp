#include "portal/games/comments.h"

#include "portal/app/core/app_context.h"
#include "portal/app/core/router.h"
#include "portal/app/core/toast.h"
#include "portal/app/views/dialogs.h"
#include "portal/login/real_name_prompt.h"

namespace portal {
namespace {

constexpr auto editorRoute = "/version_detail_modify_comment_screen";

// The rows of the sheet close it with their number.
enum Action { NoAction, Change, Remove };

template <class Rows>
void drop(Rows& rows, int row)
{
    if (row >= 0)
        rows.remove(row);
}

} // namespace

UserCommentItem* CommentListLogic::at(int row)
{
    return row >= 0 && row < rows().count() ? const_cast<UserCommentItem*>(&rows()[row]) : nullptr;
}

int CommentListLogic::find(const UserCommentItem& comment) const
{
    const auto& all = const_cast<CommentListLogic*>(this)->rows().rows();
    const auto found = std::ranges::find(all, comment.id, &UserCommentItem::id);
    return found == all.end() ? -1 : int(found - all.begin());
}

void CommentListLogic::tell(CommentOperation operation, const UserCommentItem& comment) const
{
    app().events.post(CommentChangeEvent{m_place, operation, comment});
}

void CommentListLogic::unfold(int row)
{
    if (UserCommentItem* comment = at(row))
        comment->expanded = true; // kept for the next time that it is shown
}

bool CommentListLogic::isOffShelf(int row)
{
    const UserCommentItem* comment = at(row);
    return comment && comment->versionStatus == 0;
}

void CommentListLogic::openVersion(int row)
{
    const UserCommentItem* comment = at(row);
    if (!comment || !comment->versionId)
        return;
    if (isOffShelf(row))
        showToast("当前版本已下架");
    else
        router().open("/version_detail_screen", {.inTab = true, .arguments = {{"versionId", *comment->versionId}}});
}

void CommentListLogic::like(int row)
{
    const UserCommentItem* comment = at(row);
    if (!app().isLoggedIn())
        open("/login_screen");
    else if (isOwn(row))
        showToast("请不要给自己点赞");
    else if (comment)
        spawnOnce("like", [this, comment = *comment] { return sendLike(comment); });
}

Task<> CommentListLogic::sendLike(UserCommentItem comment)
{
    const bool isLiked = !comment.like.value_or(false);
    try {
        co_await api(ep::likeComment, comment.id, isLiked);
    } catch (const std::exception& error) {
        showErrorToast(error);
        co_return;
    }
    comment.like = isLiked;
    comment.likeNumber = std::max<Num>(0, comment.likeNumber.value_or(0) + (isLiked ? 1 : -1));
    if (const int row = find(comment); row >= 0)
        rows().change(row, [&](UserCommentItem& shown) {
            shown.like = comment.like;
            shown.likeNumber = comment.likeNumber;
        });
    showToast(isLiked ? "点赞成功" : "取消点赞成功");
    tell(isLiked ? CommentOperation::Like : CommentOperation::Unlike, comment);
}

void CommentListLogic::showActions(int row)
{
    if (const UserCommentItem* comment = at(row))
        spawnOnce("actions", [this, comment = *comment] { return askForAction(comment); });
}

Task<> CommentListLogic::askForAction(UserCommentItem comment)
{
    ShowOptions options;
    options.kind = PageKind::Sheet;
    const auto sheet = router().show("games/CommentActions.qml", std::make_shared<PageLogic>(), options);
    const QFuture<QVariant> closed = sheet->result();
    const QVariant chosen = co_await closed;
    if (chosen.toInt() == Change) {
        const Num version = comment.versionId.value_or(0);
        co_await edit(version, comment);
    } else if (chosen.toInt() == Remove) {
        co_await remove(comment);
    }
}

Task<> CommentListLogic::edit(Num versionId, std::optional<UserCommentItem> comment)
{
    PushOptions options;
    options.arguments["versionId"] = versionId;
    if (comment)
        options.arguments["comment"] = QVariant::fromValue(*comment);
    const QString editor = editorRoute;
    co_await router().push(editor, options);
    std::optional<UserCommentItem> now;
    try {
        const auto reply = co_await api(ep::getVersionComment, versionId);
        now = reply.entity;
    } catch (const std::exception& error) {
        showErrorToast(error);
    }
    if (!now)
        co_return;
    now->mine = true;
    onEdited(*now);
    tell(comment ? CommentOperation::Edit : CommentOperation::Create, *now);
}

Task<> CommentListLogic::remove(UserCommentItem comment)
{
    const bool agreed = co_await confirm("确认要删除这条评价吗？", "取消", "确定");
    if (!agreed)
        co_return;
    try {
        co_await api(ep::deleteComment, comment.id);
    } catch (const std::exception& error) {
        showErrorToast(error);
        co_return;
    }
    showToast("删除成功");
    onDeleted(comment);
    tell(CommentOperation::Delete, comment);
}

void VersionDetailCommentViewLogic::onInit()
{
    on<LoginStateChangeEvent>([this](const LoginStateChangeEvent&) { onLoginChanged(); });
    on<CommentChangeEvent>([this](const CommentChangeEvent& event) { onCommentChanged(event); });
}

void VersionDetailCommentViewLogic::onReady()
{
    CommentListLogic::onReady();
    spawn([this] { return api(ep::totalScore, versionId); }); // its answer shows nowhere
}

QVariantMap VersionDetailCommentViewLogic::own() const
{
    return ownComment ? toMap(*ownComment) : QVariantMap();
}

void VersionDetailCommentViewLogic::setOwn(std::optional<UserCommentItem> comment)
{
    ownComment = std::move(comment);
    if (ownComment)
        ownComment->mine = true;
    emit ownChanged();
}

UserCommentItem* VersionDetailCommentViewLogic::at(int row)
{
    return row < 0 ? (ownComment ? &*ownComment : nullptr) : CommentListLogic::at(row);
}

Task<List<UserCommentItem>> VersionDetailCommentViewLogic::loadPage(int page)
{
    const QString sortType = m_byPlayTime ? "game_length" : "content_time";
    auto reply = co_await api(ep::gameVersionCommentList, versionId, page, sortType);
    std::optional<UserCommentItem> own;
    if (page == 1 && app().isLoggedIn()) {
        const auto written = co_await api(ep::getVersionComment, versionId);
        own = written.entity;
    } else if (page > 1) {
        own = ownComment;
    }
    List<UserCommentItem>& comments = reply.entity;
    const size_t received = comments.size();
    const auto isOwnOne = [&](const UserCommentItem& comment) { return own && comment.id == own->id; };
    if (const auto found = std::ranges::find_if(comments, isOwnOne); found != comments.end()) {
        own->listPosition = (page - 1) * Num(fullPage()) + (found - comments.begin());
        comments.erase(found);
    }
    tellReceived(received);
    withRows([this, own] { setOwn(own); });
    co_return std::move(comments);
}

void VersionDetailCommentViewLogic::sortByPlayTime(bool byPlayTime)
{
    if (std::exchange(m_byPlayTime, byPlayTime) == byPlayTime)
        return;
    emit sortChanged();
    refresh();
}

void VersionDetailCommentViewLogic::publishOrEdit()
{
    if (app().isLoggedIn())
        spawnOnce("publish", [this] { return publish(); });
    else
        open("/login_screen");
}

Task<> VersionDetailCommentViewLogic::publish()
{
    enum Verdict { Allowed = 0, NoRealName = 1, BeingVerified = 2, AllowedToo = 10 };
    if (ownComment) {
        const std::optional<UserCommentItem> own = ownComment;
        co_await edit(versionId, own);
        co_return;
    }
    const auto stays = router().stay();
    std::optional<Num> code;
    try {
        const auto verdict = co_await api(ep::publishVerify, versionId);
        if (verdict.entity)
            code = verdict.entity->code;
    } catch (const std::exception& error) {
        showErrorToast(error);
    }
    if (!stays())
        co_return;
    if (code == Allowed || code == AllowedToo) {
        const std::optional<UserCommentItem> none;
        co_await edit(versionId, none);
    } else if (code == NoRealName) {
        co_await showRealNameAuthDialogIfNeeded();
    } else if (code == BeingVerified) {
        showToast("实名认证中，请稍后再试");
    }
}

void VersionDetailCommentViewLogic::onEdited(const UserCommentItem& comment)
{
    setOwn(comment);
}

void VersionDetailCommentViewLogic::onDeleted(const UserCommentItem& comment)
{
    setOwn({});
    drop(rows(), find(comment));
}

void VersionDetailCommentViewLogic::reloadSoon()
{
    constexpr int pauseMs = 300; // the server needs a moment
    (void)after(pauseMs, [this] { refresh(); });
}

// Without a user nobody has liked anything, and his own comment is one like the others.
void VersionDetailCommentViewLogic::onLoginChanged()
{
    if (app().isLoggedIn()) {
        reloadSoon();
        return;
    }
    for (int row = 0; row < rows().count(); ++row)
        rows().change(row, [](UserCommentItem& comment) { comment.like.reset(); });
    if (ownComment && ownComment->listPosition >= 0) {
        UserCommentItem comment = *ownComment;
        comment.expanded = comment.mine = false;
        rows().insert(int(std::min<Num>(comment.listPosition, rows().count())), {comment});
    }
    setOwn({});
}

void VersionDetailCommentViewLogic::onCommentChanged(const CommentChangeEvent& event)
{
    if (event.source == CommentPlace::Version || event.comment.versionId != versionId)
        return;
    if (event.operation != CommentOperation::Like && event.operation != CommentOperation::Unlike) {
        onLoginChanged();
        return;
    }
    const UserCommentItem& now = event.comment;
    if (const int row = find(now); row >= 0)
        rows().change(row, [&](UserCommentItem& comment) {
            const auto take = [&](auto field) {
                if (now.*field)
                    comment.*field = now.*field;
            };
            take(&UserCommentItem::billboardType);
            take(&UserCommentItem::scoreCode);
            take(&UserCommentItem::gameLengthStr);
            take(&UserCommentItem::content);
            take(&UserCommentItem::contentTimeStr);
            take(&UserCommentItem::ipProvince);
            take(&UserCommentItem::like);
            take(&UserCommentItem::likeNumber);
        });
}

void UserCommentListViewLogic::onInit()
{
    on<CommentChangeEvent>([this](const CommentChangeEvent& event) { onCommentChanged(event); });
}

Task<List<UserCommentItem>> UserCommentListViewLogic::loadPage(int page)
{
    const auto& endpoint = m_likedOnes ? ep::allLikeCommentsList : ep::allVersionCommentsList;
    auto reply = co_await api(endpoint, page);
    for (UserCommentItem& comment : reply.entity)
        comment.mine = !m_likedOnes;
    co_return std::move(reply.entity);
}

bool UserCommentListViewLogic::isOwn(int row)
{
    const UserCommentItem* comment = at(row);
    return comment && comment->selfBoolean.value_or(false);
}

void UserCommentListViewLogic::findVersion()
{
    constexpr int versionsTab = 1;
    router().backToMain();
    app().events.post(SwitchTabEvent{versionsTab});
}

void UserCommentListViewLogic::onDeleted(const UserCommentItem& comment)
{
    drop(rows(), find(comment));
    if (rows().count() == 0)
        setStatus(Empty);
}

void UserCommentListViewLogic::upsert(const UserCommentItem& comment)
{
    if (const int row = find(comment); row >= 0)
        rows().change(row, [&](UserCommentItem& shown) { shown = comment; });
    else
        rows().insert(0, {comment});
    setStatus(Success);
}

void UserCommentListViewLogic::onCommentChanged(const CommentChangeEvent& event)
{
    const bool isLike = event.operation == CommentOperation::Like || event.operation == CommentOperation::Unlike;
    if (event.source == CommentPlace::User || isLike != m_likedOnes)
        return;
    if (event.operation == CommentOperation::Delete)
        onDeleted(event.comment);
    else
        upsert(event.comment);
}

} // namespace portal
