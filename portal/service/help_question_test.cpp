#include "portal/service/help_question.h"
#include "portal/testing/offline.h"

namespace portal {

using Questions = OfflineTest;

TEST_F(Questions, TheChatIsKeptForTheDay)
{
    EXPECT_TRUE(loadStoredQuestionMessages().empty());
    List<HelpQuestion> entries(150);
    for (size_t i = 0; i < entries.size(); ++i)
        entries[i].title = QString("第 %1 句").arg(i);
    entries[0].isLeft = false;
    storeQuestionMessages(entries);
    const auto read = loadStoredQuestionMessages();
    ASSERT_EQ(read.size(), 100u);
    EXPECT_FALSE(read[0].isLeft);
    EXPECT_EQ(read[1].title, "第 51 句");
    EXPECT_TRUE(read[99].isLeft);

    context->clock.advance(12 * 3600 * 1000);
    EXPECT_TRUE(loadStoredQuestionMessages().empty());
    context->prefs.setString("RJ_QUESTION_MESSAGE_KEY", R"({"saveTime":"2026-05-02","saveContent":"[1,2,3]"})");
    EXPECT_THROW(loadStoredQuestionMessages(), std::exception);
    clearQuestionMessages();
    EXPECT_FALSE(context->prefs.containsKey("RJ_QUESTION_MESSAGE_KEY"));
}

TEST_F(Questions, TheHelpPageLeadsToNoHumanHelp)
{
    const auto questions = readFaq(R"({"question": [{"title": "multi"}, {"title":
        "等一下。若您需要人工客服帮助，请点击切换 人工客服"}, {"title": "人工客服"}]})");
    ASSERT_EQ(questions.size(), 2u);
    EXPECT_EQ(questions[0].title, "等一下。");
    EXPECT_EQ(questions[1].title, "");
}

} // namespace portal
