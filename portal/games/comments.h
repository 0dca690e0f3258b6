// What players say of the game's versions: a version's comments, the user's own and those that he liked.
#pragma once

#include "portal/api/endpoints/social.h"
#include "portal/app/core/list_logic.h"

namespace portal {

enum class CommentOperation { Create, Edit, Delete, Like, Unlike };
enum class CommentPlace { Version, User }; // a version's page, the user's lists

// A comment changed. The lists of the place where it was done know already.
struct CommentChangeEvent {
    CommentPlace source;
    CommentOperation operation;
    UserCommentItem comment;
};

class CommentListLogic : public ListLogic<UserCommentItem> {
    Q_OBJECT
public:
    // Rows are counted from 0; -1 is a comment that stands above the list.
    Q_INVOKABLE void unfold(int row);
    Q_INVOKABLE void like(int row);
    Q_INVOKABLE void openVersion(int row);
    Q_INVOKABLE bool isOffShelf(int row); // its version
    // Asks whether to change or to delete it.
    Q_INVOKABLE void showActions(int row);

protected:
    explicit CommentListLogic(CommentPlace place) : m_place(place) {}

    virtual UserCommentItem* at(int row);
    int find(const UserCommentItem& comment) const; // its row, or -1
    void tell(CommentOperation operation, const UserCommentItem& comment) const;

    virtual bool isOwn(int row) = 0;
    // After the editor closed: the comment as the server has it now.
    virtual void onEdited(const UserCommentItem& comment) = 0;
    virtual void onDeleted(const UserCommentItem& comment) = 0;

    // Opens the editor for a comment, or for a new one, and waits until it closes.
    Task<> edit(Num versionId, std::optional<UserCommentItem> comment);

private:
    Task<> sendLike(UserCommentItem comment);
    Task<> askForAction(UserCommentItem comment);
    Task<> remove(UserCommentItem comment);

    const CommentPlace m_place;
};

// The user's own comment stands above the list, not in it.
class VersionDetailCommentViewLogic : public CommentListLogic {
    Q_OBJECT
    Q_PROPERTY(bool hasOwn READ hasOwn NOTIFY ownChanged)
    Q_PROPERTY(QVariantMap own READ own NOTIFY ownChanged)
    Q_PROPERTY(bool sortsByPlayTime READ sortsByPlayTime NOTIFY sortChanged)
public:
    explicit VersionDetailCommentViewLogic(Num versionId)
        : CommentListLogic(CommentPlace::Version), versionId(versionId)
    {
    }
    void onInit() override;
    void onReady() override;

    bool hasOwn() const { return ownComment.has_value(); }
    QVariantMap own() const;
    bool sortsByPlayTime() const { return m_byPlayTime; }
    Q_INVOKABLE void sortByPlayTime(bool byPlayTime);
    // Writes the user's first comment on the version, or changes it.
    Q_INVOKABLE void publishOrEdit();

    const Num versionId;
    std::optional<UserCommentItem> ownComment;

signals:
    void ownChanged();
    void sortChanged();

protected:
    Task<List<UserCommentItem>> loadPage(int page) override;
    bool firstPageEnds(size_t received) const override { return received < fullPage(); }

private:
    UserCommentItem* at(int row) override;
    bool isOwn(int row) override { return row < 0; }
    void onEdited(const UserCommentItem& comment) override;
    void onDeleted(const UserCommentItem& comment) override;
    void setOwn(std::optional<UserCommentItem> comment);
    void reloadSoon();
    void onLoginChanged();
    void onCommentChanged(const CommentChangeEvent& event);
    Task<> publish();

    bool m_byPlayTime = false;
};

// The comments that the user liked, or wrote.
class UserCommentListViewLogic : public CommentListLogic {
    Q_OBJECT
    Q_PROPERTY(bool likedOnes MEMBER m_likedOnes CONSTANT)
public:
    explicit UserCommentListViewLogic(bool likedOnes) : CommentListLogic(CommentPlace::User), m_likedOnes(likedOnes) {}
    void onInit() override;
    // To the versions that can be commented on.
    Q_INVOKABLE void findVersion();

protected:
    Task<List<UserCommentItem>> loadPage(int page) override;
    bool firstPageEnds(size_t received) const override { return received == 0; }

private:
    bool isOwn(int row) override;
    void onEdited(const UserCommentItem& comment) override { upsert(comment); }
    void onDeleted(const UserCommentItem& comment) override;
    void upsert(const UserCommentItem& comment);
    void onCommentChanged(const CommentChangeEvent& event);

    const bool m_likedOnes;
};

} // namespace portal
