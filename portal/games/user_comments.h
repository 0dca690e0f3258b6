// The user's comments, and those that he liked, beside each other.
#pragma once

#include "portal/games/comments.h"

namespace portal {

class UserCommentsLogic : public PageLogic {
    Q_OBJECT
    Q_PROPERTY(QList<QObject*> lists READ lists CONSTANT)
public:
    void onInit() override;
    QList<QObject*> lists() const { return {m_written.get(), m_liked.get()}; }

private:
    const std::shared_ptr<UserCommentListViewLogic> m_written = std::make_shared<UserCommentListViewLogic>(false);
    const std::shared_ptr<UserCommentListViewLogic> m_liked = std::make_shared<UserCommentListViewLogic>(true);
};

} // namespace portal
