#include "game/data/creature_tables.h"
#include "game/data/db_manager.h"
#include "game/data/growth_tables.h"
#include "game/data/item_tables.h"
#include "game/data/language_texts.h"
#include "game/data/magic_configs.h"
#include "game/data/map_tables.h"
#include "game/data/prohibited_words.h"
#include "game/data/quest_tables.h"
#include "game/data/quest_template.h"
#include "game/data/skill_tables.h"
#include "game/data/table_lists.h"

#include <gtest/gtest.h>

#include <set>

namespace {

std::string Root(std::string_view rows)
{
    return fmt::format("<root>{}</root>", rows);
}

} // namespace

TEST(Tables, EveryTableIsLoadedOnceAndAllItsFormsAgree)
{
    std::set<IDataPool*> all;
    for (IDataPool* pool : DBDataPoolsInfo::GetDataPools()) {
        SCOPED_TRACE(pool->ClassName());
        EXPECT_TRUE(all.insert(pool).second);
        EXPECT_EQ(pool->CfgPathType(), PathType::DB);
        // A row with another value in every column comes back the same from the binary form.
        std::string row = "<content";
        std::vector<std::string> columns;
        int value = 1;
        for (const RecordField& field : pool->RealTypes().front()->Fields())
            if (!field.IsNested()) {
                columns.push_back(field.name);
                row += fmt::format(" {}=\"{}\"", field.name, value++ % 120);
            }
        if (columns.empty())
            continue;
        std::string text = row + "/>";
        std::string path = pool->ItemName();
        const std::string last = path.substr(path.rfind('/') + 1);
        text.replace(1, 7, last);
        for (size_t cut = path.rfind('/'); cut != path.npos; cut = path.rfind('/')) {
            path.erase(cut);
            const std::string name = path.substr(path.rfind('/') + 1);
            text = fmt::format("<{0}>{1}</{0}>", name, text);
        }
        ASSERT_EQ(pool->FromXml(text), "");
        ASSERT_GE(pool->Count(), 1);
        const std::string xml = pool->XmlText(), binary = pool->BinaryTable(columns);
        pool->Clear();
        EXPECT_EQ(pool->FromBinary(binary), "");
        EXPECT_EQ(pool->XmlText(), xml);
        pool->Clear();
    }
    EXPECT_EQ(all.size(), 41u);
}

TEST(Tables, RowsAnswerByKeyNameAndScriptsByNumber)
{
    ItemDBMgr& items = ItemDBMgr::Instance();
    ASSERT_EQ(items.FromXml(Root(R"(<content Id="1" KeyName="lamp" Suit="7"/><content Id="2" KeyName="lamp" Suit="7"/>
                                    <content Id="3" ModelScale="0" Stack="-1"/>)")),
              "");
    EXPECT_EQ(items.GetByKeyName("lamp")->Id, 1);
    EXPECT_EQ(items.GetByKeyName("Lamp"), nullptr);
    EXPECT_EQ(items.Get(1)->ModelScale, 100);
    EXPECT_EQ(items.Get(3)->ModelScale, 0);
    EXPECT_EQ(items.Get(3)->Stack, 0) << "no such number";
    ItemDB more;
    more.Id = 9, more.KeyName = "late";
    items.Add(9, more);
    EXPECT_EQ(items.GetByKeyName("late")->Id, 9);
    more.Dropable = 2, more.FashionId = 12, more.Attr2 = 3, more.Attr10Value = -4, more.UniversalItemForSuit = 5;
    for (const auto& [number, value] : std::initializer_list<std::pair<int, Value>>{
             {51, true}, {147, 12}, {10003, 3}, {10020, -4}, {10021, 5}, {-1, {}}, {148, {}}, {10000, {}}, {10022, {}}})
        EXPECT_TRUE(ITEM_PROP_VALUE_SWITCH(number, more) == value) << number;
    SuitDB suit;
    suit.AttValue25 = -6, suit.SuitCountType = 7;
    EXPECT_TRUE(SUIT_PROP_VALUE_SWITCH(77, suit) == Value(-6));
    EXPECT_TRUE(SUIT_PROP_VALUE_SWITCH(78, suit) == Value(7));
    DBManager::Instance().LoadData();
    EXPECT_EQ(*DBManager::Instance().GetSuitData(7), (std::vector<uint16_t>{1, 2}));
    EXPECT_EQ(DBManager::Instance().GetSuitData(0), nullptr);
    items.Clear();
    EXPECT_EQ(items.GetByKeyName("lamp"), nullptr);

    SkillDB skill;
    skill.CommonAttack = 7, skill.DamageType = 2, skill.UseAttackSpeed = 5, skill.FlyErrorRange = -3;
    EXPECT_TRUE(SKILL_PROP_VALUE_SWITCH(5, skill) == Value(true));
    EXPECT_TRUE(SKILL_PROP_VALUE_SWITCH(7, skill) == Value(2));
    EXPECT_TRUE(SKILL_PROP_VALUE_SWITCH(35, skill) == Value(5)) << "the chain's pause has no number";
    EXPECT_TRUE(SKILL_PROP_VALUE_SWITCH(140, skill) == Value(-3));
    EXPECT_TRUE(SKILL_PROP_VALUE_SWITCH(141, skill).IsNone());
    EXPECT_TRUE(SKILL_PROP_VALUE_SWITCH(-1, skill).IsNone());
    BuffDB buff;
    buff.ChangeColor = 4, buff.BuffUseMsTime = 1;
    EXPECT_TRUE(BUFF_PROP_VALUE_SWITCH(72, buff) == Value(4));
    EXPECT_TRUE(BUFF_PROP_VALUE_SWITCH(81, buff) == Value(1));
}

TEST(Tables, JumpsMakeTheirWayBack)
{
    JumpConfig& jumps = JumpConfig::Instance();
    ASSERT_EQ(jumps.FromXml(R"(<regions><jump_region><jump from_map="a" to_map="b" from_left="1" AutoGenJumpPoint="1"/>
                               <jump from_map="c" to_map="a" AutoGenJumpPoint="2"/></jump_region></regions>)"),
              "");
    ASSERT_EQ(jumps.Count(), 3);
    EXPECT_EQ(jumps.Get(1)->from_map, "b");
    EXPECT_EQ(jumps.Get(1)->to_left, 1u);
    EXPECT_EQ(jumps.Get(2)->from_map, "c");
    jumps.Clear();
}

TEST(Quests, TextsGoalsAndRewardsComeFromTheirFile)
{
    ItemDBMgr::Instance().FromXml(Root(R"(<content Id="5" KeyName="shell"/>)"));
    MonsterDBMgr::Instance().FromXml(Root(R"(<content Id="6" KeyName="crab"/>)"));
    QuestTemplate& quests = QuestTemplate::Instance();
    ASSERT_TRUE(quests.Parse("a.xml", R"(<quests><quest id="70000" name="old"/>
        <quest id="100" name="硬壳" type="1" next_id="101"><description>
	打蟹
</description><tracker><progressing>p</progressing><accomplishing>a</accomplishing></tracker>
        <achievements><huntings><hunting keyname="crab" n="3"/></huntings></achievements>
        <rewards exp="7"><awards><award keyname="shell" n="2" bind_require="1"/></awards>
        <optionals><optional keyname="shell"/></optionals></rewards></quest></quests>)"));
    EXPECT_TRUE(quests.Has_config(4464)) << "ids have 16 bits";
    const QuestHolder& quest = quests.Get_config(100);
    EXPECT_EQ(quest.desc, "打蟹\n");
    EXPECT_EQ(quest.nextid, 101);
    EXPECT_FALSE(quest.visible);
    EXPECT_EQ(quest.achievements.huntings.at(0).id, 6);
    EXPECT_EQ(quest.rewards.attr_exts.size(), 6u);
    EXPECT_EQ(quest.rewards.Get_rewards_sites_n(), 2);

    EXPECT_EQ(quests.Get_config(999).id, 0);
    EXPECT_TRUE(quests.Get_config(999).visible);
    EXPECT_FALSE(quests.Has_config(999)) << "asking makes none";

    for (const char* bad : {
             R"(<rewards><awards><award keyname="nothing"/></awards></rewards>)",
             R"(<requirements><repeat times="0"/></requirements>)",
             R"(<requirements><time type="5"><section start="01:00:00" end="01:00:00"/></time></requirements>)",
             R"(<requirements><time type="3" enable="1"/></requirements>)",
             R"(<tracker><progressing/></tracker>)",
         })
        EXPECT_FALSE(quests.Parse("b.xml", fmt::format(R"(<quests><quest id="100">{}</quest></quests>)", bad))) << bad;
    EXPECT_EQ(quests.Get_config(100).name, "硬壳") << "a bad one replaces nothing";
    ItemDBMgr::Instance().Clear();
    MonsterDBMgr::Instance().Clear();
}

TEST(Texts, MarkersBecomePlaces)
{
    MultiLanguageManager& texts = MultiLanguageManager::Instance();
    ASSERT_EQ(texts.FromXml("<Content><Text>%d 个 %s，% d 次</Text><Text>50% 和 %5d %D %</Text><Text/></Content>"), "");
    EXPECT_EQ(texts.GetText(0), "{0} 个 {1}，{2} 次");
    EXPECT_EQ(texts.GetText(1), "50% 和 %5d %D %");
    EXPECT_EQ(texts.GetText(2), "");
    EXPECT_EQ(texts.GetText(3), "");
    EXPECT_EQ(texts.GetText(-1), "");
    texts.Clear();
}

TEST(ProhibitedWords, ChatIsMaskedAndNamesAreRefused)
{
    ProhibitWordCfgMgr& words = ProhibitWordCfgMgr::Instance();
    words.AddChatWord("坏话");
    for (const char* word : {"官方", "*", "a*b", "x|"})
        words.AddAccountWord(word);
    words.AddServerWords("毒\r\n\r\n黑市\n");
    EXPECT_EQ(words.ReplaceBanChatWord("说坏话，买毒"), "说**，买*");
    EXPECT_TRUE(words.IsBanChatWord("坏话"));
    EXPECT_FALSE(words.IsBanChatWord("毒"));
    struct Case {
        const char* name;
        bool isBanned;
    };
    for (const auto& [name, isBanned] : {Case{"官12345方", true},
                                         {"官123456方", false},
                                         {"官官123456方", false},
                                         {"小黑市", true},
                                         {"坏话", false},
                                         {"a__b", true},
                                         {"ba", false},
                                         {"x1", false},
                                         {"x1|", true},
                                         {"", false}})
        EXPECT_EQ(words.IsBanAccountWordRegex(name), isBanned) << name;
}
