#include "game/windows/quests/quest_texts.h"

#include <fmt/format.h>
#include <gmock/gmock.h>

namespace {

using namespace protocol;
using testing::ElementsAre;

QuestData& Quests()
{
    return QuestData::Instance();
}

// Quest 1 belongs to the main story.
void Know(int id, std::string_view progressing)
{
    QuestTemplate::Instance().Parse(
        "test", fmt::format(R"(<quests><quest id="{0}" name="quest {0}" type="{1}"><tracker>)"
                            "<progressing>{2}</progressing><accomplishing/></tracker></quest></quests>",
                            id, id == 1 ? 1 : 2, progressing));
}

QuestAddNtf Quest(int id, std::vector<QUEST_HUNTING_INFO> huntings = {})
{
    QuestAddNtf quest;
    quest.quest_id = u16(id);
    quest.quest_name = fmt::format("quest {}", id);
    quest.huntings = std::move(huntings);
    return quest;
}

class QuestTextsTest : public testing::Test {
protected:
    ~QuestTextsTest() override { Quests().Forget(); }
};

TEST_F(QuestTextsTest, GoalsCountAndAreMarkedWhenTheyAreDone)
{
    Know(7, "Hunt #MONSTER0#\\nTalk to #NPCLINK&lt;STR:Elder,NPCKEYNAME:elder&gt;#");
    Quests().Add(Quest(7, {{.id = 3, .count = 9, .required = 10}}));
    const QuestHolder& quest = QuestTemplate::Instance().Get_config(7);
    const std::string talk = "Talk to  #COLORCOLOR_GREENG##NPCLINK<STR:Elder,NPCKEYNAME:elder,QUESTID:7>##COLOREND#";
    const std::string done = "#COLORCOLOR_DARK# (完成)#COLOREND#";
    EXPECT_THAT(QuestTexts::Goals(quest, Quests().FindTrace(7)),
                ElementsAre("Hunt #COLORCOLOR_GREENG#(9/10)#COLOREND# \n", fmt::format("{}\n", talk)));
    Quests().Update({.quest_id = 7, .data_type = quest_goal_hunting, .id = 0, .value = 10});
    EXPECT_THAT(QuestTexts::Goals(quest, Quests().FindTrace(7)),
                ElementsAre(fmt::format("Hunt #COLORCOLOR_GREENG#(10/10)#COLOREND# {}\n", done),
                            fmt::format("{}{}\n", talk, done)));
}

TEST_F(QuestTextsTest, TheNextStopIsWhereSomethingIsMissing)
{
    Know(
        8,
        "#LINK&lt;STR:crabs,MAP:field&gt;# #MONSTER0#\\nshells #ITEM0#\\n#LINK&lt;STR:foxes,MAP:field&gt;# #MONSTER1#");
    QuestAddNtf quest = Quest(8, {{.id = 1, .count = 0, .required = 2}, {.id = 3, .count = 0, .required = 1}});
    quest.collect_items.push_back({.id = 301, .count = 0, .required = 1});
    Quests().Add(quest);
    const auto reach = [](quest_goal kind, int place, int value) {
        Quests().Update({.quest_id = 8, .data_type = u8(kind), .id = place, .value = value});
        return QuestTexts::NextStop(8);
    };
    EXPECT_EQ(QuestTexts::NextStop(8), "crabs");
    EXPECT_EQ(reach(quest_goal_hunting, 0, 2), "crabs") << "a shell is missing";
    EXPECT_EQ(reach(quest_goal_item, 0, 1), "foxes");
    EXPECT_EQ(reach(quest_goal_hunting, 1, 1), "");
}

TEST_F(QuestTextsTest, BrokenCodesAreTextsAndEnd)
{
    constexpr std::pair<const char*, const char*> kCases[] = {
        {"a # b", "a # b"}, {"#MONSTER9#x", "x"},  {"#MONSTER0", ""},          {"#NPCLINK", "#NPCLINK"},
        {"###", "###"},     {"#ITEMGROUP#y", "y"}, {"#UNKNOWN#", "#UNKNOWN#"}, {"", ""},
    };
    const QuestTraceData trace;
    for (const auto& [text, written] : kCases) {
        const std::string all = QuestTexts::Trace(text, trace);
        EXPECT_TRUE(all.find(written) != all.npos) << text << " became " << all;
        EXPECT_LT(all.size(), 200u) << text;
    }
}

TEST_F(QuestTextsTest, TheMainStoryComesFirst)
{
    const auto ids = [](const auto& list) {
        std::vector<uint32_t> all;
        for (const QuestTraceData& trace : list)
            all.push_back(trace.QuestID);
        return all;
    };
    Know(1, "");
    Know(5, "");
    Know(6, "");
    Quests().SetAcceptable({1, 5});
    EXPECT_THAT(ids(Quests().GetCanAcceptQuestTraceData()), ElementsAre(1));
    for (const int id : {5, 6, 1, 5})
        Quests().Add(Quest(id));
    EXPECT_THAT(ids(Quests().GetQuestTraceData()), ElementsAre(1, 5, 6));
    EXPECT_TRUE(Quests().GetCanAcceptQuestTraceData().empty());
    EXPECT_TRUE(Quests().GetEnableAcceptQuestList().empty());

    Quests().OnQuestReady(5);
    Quests().Update({.quest_id = 5, .data_type = 99, .id = 0, .value = 1}); // nothing like that is counted
    Quests().Remove(5);
    EXPECT_FALSE(Quests().IsQuestReady(5));
    Quests().Add(Quest(77)); // without a template
    Quests().Remove(77);
    EXPECT_THAT(ids(Quests().GetQuestTraceData()), ElementsAre(1, 6));
}

} // namespace
