// The way to help: questions by category, the service's contacts, and its chat on the web.
#pragma once

#include "portal/app/core/list_model.h"
#include "portal/app/core/page_logic.h"
#include "portal/service/help_question.h"

namespace portal {

// A line of an answer. `link` is a part of it that can be copied.
MODEL(HelpLine, (Text, text), (Text, link), (Flag, spaced))
MODEL(HelpRow, (Text, title), (List<HelpLine>, lines), (Flag, expanded))

class HelpFeedbackLogic : public PageLogic {
    Q_OBJECT
    Q_PROPERTY(QStringList categories READ categories NOTIFY changed)
    Q_PROPERTY(int category READ category NOTIFY changed)
    Q_PROPERTY(QObject* questions READ questions CONSTANT)
    Q_PROPERTY(bool hasOfficialAccount READ hasOfficialAccount CONSTANT)
public:
    void onReady() override;

    QStringList categories() const;
    int category() const { return m_category; }
    QObject* questions() { return &m_rows; }
    bool hasOfficialAccount() const;

    Q_INVOKABLE void selectCategory(int category);
    Q_INVOKABLE void toggle(int row);
    Q_INVOKABLE void copyLink(const QString& link);
    Q_INVOKABLE void appeal();
    Q_INVOKABLE void showOfficialAccount();

signals:
    void changed();

private:
    List<HelpQuestion> m_categories;
    int m_category = 0;
    ListModel<HelpRow> m_rows;
};

// Filled in by the account pages: begins the way back into an account that can't be entered.
extern std::function<Task<>()> startAccountAppeal;

class CustomerServiceLogic : public PageLogic {
    Q_OBJECT
    Q_PROPERTY(QString qq READ qq CONSTANT)
    Q_PROPERTY(QString phone READ phone CONSTANT)
public:
    QString qq() const;
    QString phone() const;
    Q_INVOKABLE void chat();
    Q_INVOKABLE void copyPhone();
};

// The service's chat on the web. Its links to the messenger go to the host.
class QqChatLogic : public PageLogic {
    Q_OBJECT
    Q_PROPERTY(QString url READ url CONSTANT)
public:
    QString url() const;
    Q_INVOKABLE bool follows(const QString& link);
};

} // namespace portal
