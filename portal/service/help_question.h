// The tree of help questions, which is also what the question chat is made of.
#pragma once

#include "portal/api/model.h"
#include "portal/app/core/task.h"

namespace portal {

MODEL(HelpQuestion, (Text, title), (Text, questionType), (IfSet<List<HelpQuestion>>, question), (Text, link),
      (Int, haveHelp), (Yes, isLeft), (Int, hiddenTitle), (No, isEvaluate), (Yes, isShowInHelpAndFeedback),
      (Local<Flag>, expanded))

// The chat of today, or nothing. Throws when the stored text is damaged.
List<HelpQuestion> loadStoredQuestionMessages();
// Keeps the greeting and the 99 latest entries until tomorrow.
void storeQuestionMessages(const List<HelpQuestion>& entries);
void clearQuestionMessages();

// The questions of the help page: without those that lead to human help, and without the first category.
List<HelpQuestion> readFaq(QString text);

} // namespace portal
