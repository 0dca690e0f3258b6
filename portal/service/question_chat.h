// Questions and answers as a chat. All answers come from a file of the app; the talk is kept for the day.
#pragma once

#include "portal/app/core/list_model.h"
#include "portal/app/core/page_logic.h"
#include "portal/service/help_question.h"

namespace portal {

// How one entry is shown. `link` is a part of the text: an address to copy, or the way to human help.
MODEL(ChatRow, (Flag, left), (Text, text), (Text, link), (Flag, toHuman), (List<Text>, choices), (Num, rating))
ChatRow chatRow(const HelpQuestion& entry);

class QuestionLogic : public PageLogic {
    Q_OBJECT
    Q_PROPERTY(QObject* rows READ rows CONSTANT)
public:
    void onReady() override;
    void onClose() override;

    QObject* rows() { return &m_rows; }
    const List<HelpQuestion>& entries() const { return m_entries; }

    // One of the lines that an entry offers.
    Q_INVOKABLE void ask(int entry, int choice);
    // 1 to 4, as the file has them.
    Q_INVOKABLE void askCategory(int category);
    Q_INVOKABLE void rate(int entry, bool isHelpful);
    Q_INVOKABLE void copyLink(const QString& link);

signals:
    void grown(bool jumps); // new entries at the end: the chat moves there, or stands there at once

private:
    void add(const HelpQuestion& entry);
    void answer(const QString& question, const HelpQuestion& reply);
    void waitForQuestion();

    List<HelpQuestion> m_entries;
    ListModel<ChatRow> m_rows;
    HelpQuestion m_welcome; // its questions are the categories
};

// The file with the questions; "" when it can't be read.
QString helpFile();

} // namespace portal
