// What the user has to say: first its kind, then the form.
#pragma once

#include "portal/api/endpoints/messages.h"
#include "portal/app/core/router.h"
#include "portal/app/views/form_page.h"

namespace portal {

// The user has sent some feedback.
struct FeedbackSubmittedEvent {};

// The help chat, from the pages about feedback.
void openQuestionChat();

class FeedbackStartLogic : public PageLogic {
    Q_OBJECT
    Q_PROPERTY(QStringList types READ types NOTIFY changed)
public:
    void onReady() override { load(); }
    QStringList types() const;

    Q_INVOKABLE void load();
    Q_INVOKABLE void choose(int type);
    Q_INVOKABLE void openChat() { openQuestionChat(); }

signals:
    void changed();

private:
    Task<> fetch();
    List<FeedbackType> m_types;
};

class FeedbackFormLogic : public FormPageLogic {
    Q_OBJECT
    Q_PROPERTY(QString account READ account CONSTANT)
    Q_PROPERTY(QString hint READ hint CONSTANT)
    Q_PROPERTY(QObject* pictures READ pictures CONSTANT)
public:
    explicit FeedbackFormLogic(const Arguments& arguments);

    QString account() const;
    QString hint() const;
    QObject* pictures() const { return m_pictures.get(); }

    Q_INVOKABLE void tellFull();
    Q_INVOKABLE void hand(const QString& detail, const QString& contact);
    Q_INVOKABLE void openChat() { openQuestionChat(); }

private:
    Task<> send(QString detail, QString contact);
    Task<> thank();

    const Arguments m_arguments;
    const std::shared_ptr<PictureRow> m_pictures = std::make_shared<PictureRow>(3);
};

} // namespace portal
