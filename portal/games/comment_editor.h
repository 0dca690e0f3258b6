// Writes a comment on a version: one to five stars and a text.
#pragma once

#include "portal/api/endpoints/social.h"
#include "portal/app/core/router.h"

namespace portal {

class CommentEditLogic : public PageLogic {
    Q_OBJECT
    Q_PROPERTY(int score READ score WRITE setScore NOTIFY changed)
    Q_PROPERTY(QString caption READ caption NOTIFY changed)
    Q_PROPERTY(QString hint READ hint NOTIFY changed)
    Q_PROPERTY(QString text READ text WRITE setText NOTIFY changed)
    Q_PROPERTY(bool canSubmit READ canSubmit NOTIFY changed)
public:
    explicit CommentEditLogic(const Arguments& arguments);

    int score() const { return m_score; }
    void setScore(int score);
    QString caption() const;
    QString hint() const;
    QString text() const { return m_text; }
    void setText(const QString& text);
    // Only how the button looks: a tap says what is missing.
    bool canSubmit() const { return m_canSubmit; }
    Q_INVOKABLE void submit();

signals:
    void changed();

private:
    Task<> send(QString content);
    void update();

    const Num m_versionId;
    const std::optional<UserCommentItem> m_comment; // none: a new one
    int m_score = 0;
    QString m_text;
    bool m_canSubmit = false;
};

} // namespace portal
