// A chain of quests from one person to the next, as the servers tell it and the player walks it.
#include "game/handlers/quest_handlers.h"

#include "game/data/quest_tables.h"
#include "game/net/testing/sent_messages.h"
#include "game/player/player_self.h"
#include "game/protocol/quest_messages.h"
#include "game/roles/testing/test_town.h"
#include "game/script/api/gui_public_api.h"
#include "game/stores/main_quest.h"
#include "game/stores/npc_talks.h"
#include "game/stores/quest_data.h"

#include <fmt/format.h>
#include <gmock/gmock.h>

namespace {

using namespace protocol;
using testing::ElementsAre;
using testing::IsEmpty;

// Quest 1 is taken from the boatman and given back to the weaver, who has quest 2 for herself.
class QuestFlow : public testing::Test {
protected:
    static constexpr uint16_t kBoatman = 31, kWeaver = 32;

    QuestFlow()
    {
        HandleQuestMessages();
        Person(kBoatman, "boatman", 12, 10);
        Person(kWeaver, "weaver", 60, 60);
        NpcQuestBindingDBMgr::Instance().FromXml(R"(<root>
            <content NpcKeyName="boatman" QuestId="1" Accept="1" Accomplish="0"/>
            <content NpcKeyName="weaver" QuestId="1" Accept="0" Accomplish="1"/>
            <content NpcKeyName="weaver" QuestId="2" Accept="1" Accomplish="1"/></root>)");
        QuestTemplate::Instance().Parse("test", R"(<quests>
            <quest id="1" name="first" type="2" visible="1" next_id="2"/>
            <quest id="2" name="second" type="2" visible="1"/>
            <quest id="3" name="hunt" type="2" visible="1"><achievements><group_huntings>
                <group n="5"><group_hunting keyname="泥壳蟹"/></group></group_huntings></achievements></quest>
            <quest id="4" name="story" type="1" visible="1"/>
            </quests>)");
        Me().SetServerPos(10, 10, false);
        sent.Take();
    }
    ~QuestFlow() override
    {
        QuestData::Instance().Forget();
        NpcQuestBindingDBMgr::Instance().Clear();
    }

    static PlayerSelf& Me() { return *PlayerSelf::Get(); }
    static void Person(uint16_t id, const char* name, uint16_t x, uint16_t y)
    {
        NpcDB row;
        row.Id = id;
        row.Name = row.KeyName = name;
        NpcDBMgr::Instance().Add(id, row);
        NPCAppearNtf person;
        person.npc_guid = TestTown::Id(E_OBJ_NPC, id);
        person.template_id = id;
        person.dst_x = x;
        person.dst_y = y;
        TestTown::Tell(person);
    }

    // What was asked of people since.
    std::vector<std::string> Talks()
    {
        std::vector<std::string> all = sent.Take();
        std::erase_if(all, [](const std::string& line) { return !line.starts_with("NpcSelect"); });
        return all;
    }

    const TestTown m_town;
    SentMessages sent;
    std::vector<std::string> opened; // "quest state"
    const DoorFilled<void(const NpcTalks::Quest&, uint64_t)> m_show{
        NpcTalks::ShowQuest, [this](const NpcTalks::Quest& quest, uint64_t) {
            opened.push_back(fmt::format("{} {}", quest.info, quest.state));
        }};
};

TEST_F(QuestFlow, LeadsFromOnePersonToTheNext)
{
    QuestAddNtf quest;
    quest.quest_id = 1;
    quest.quest_name = "first";
    TestTown::Tell(quest);
    TestTown::Tell(QuestReadyNtf{1});
    TestTown::Tell(QuestCompleteNtf{1});
    EXPECT_FALSE(QuestData::Instance().FindTrace(1));
    EXPECT_THAT(opened, IsEmpty()) << "the weaver is far away";
    EXPECT_THAT(Talks(), IsEmpty());

    NpcTalks::Select(kBoatman); // he only talks
    EXPECT_THAT(Talks(), testing::SizeIs(1));
    EXPECT_TRUE(NpcTalks::CheckShowNPCWndForm());

    Me().SetServerPos(58, 60, false);
    EXPECT_FALSE(NpcTalks::CheckShowNPCWndForm()) << "he has walked away";
    NpcTalks::Select(kWeaver);
    EXPECT_THAT(opened, IsEmpty()) << "the server hasn't said that it can be had";
    EXPECT_THAT(Talks(), testing::SizeIs(1));
    QuestQueryCanAcceptNtf offers;
    offers.quests = {2};
    TestTown::Tell(offers);
    NpcTalks::Select(kWeaver);
    EXPECT_THAT(opened, ElementsAre("second 2"));
    EXPECT_THAT(Talks(), IsEmpty());
    NpcTalks::Select(kWeaver); // once only
    EXPECT_THAT(Talks(), testing::SizeIs(1));
}

TEST_F(QuestFlow, TheNextIsOfferedWhereOneWasHandedIn)
{
    QuestData::Instance().m_NextAutoMoveData = {2, {}, NEXT_AUTO_ACCEPT_QUEST};
    TestTown::Tell(QuestCompleteNtf{1});
    EXPECT_THAT(sent.Take(), ElementsAre("QuestQueryCanAccept")) << "some servers wait for it";
    QuestQueryCanAcceptNtf offers;
    offers.quests = {2};
    TestTown::Tell(offers);
    EXPECT_THAT(opened, ElementsAre("second 2"));
}

TEST_F(QuestFlow, TheStoryIsAskedForUntilItGoesOn)
{
    EXPECT_TRUE(AskForMainQuest());
    EXPECT_THAT(sent.Take(), ElementsAre(testing::StartsWith("QuestQueryCanAccept")));

    QuestQueryCanAcceptNtf offers;
    offers.quests = {4};
    TestTown::Tell(offers);
    EXPECT_FALSE(AskForMainQuest()) << "it is on offer";
    QuestAddNtf quest;
    quest.quest_id = 4;
    TestTown::Tell(quest);
    TestTown::Tell(QuestQueryCanAcceptNtf());
    EXPECT_FALSE(AskForMainQuest()) << "it is under way";
}

TEST_F(QuestFlow, ALinkEndsTheWayBeforeIt)
{
    const auto follow = [](int x, const char* quest) {
        RichEditScripData link;
        link.Set("MAP", "town");
        link.Set("POSX", std::to_string(x));
        link.Set("POSY", "20");
        link.Set("QUESTID", quest);
        GUIPublicApi::OnRichEditLinkControl(link);
    };
    follow(40, "3");
    EXPECT_EQ(Me().AutoMovePos().x, 40);
    EXPECT_TRUE(Me().GetQuestAction().m_hasMonsterTarget) << "he will fight there";
    follow(50, "1");
    EXPECT_EQ(Me().AutoMovePos().x, 50);
    EXPECT_FALSE(Me().GetQuestAction().m_hasMonsterTarget);
}

TEST_F(QuestFlow, ALinksPersonIsFoundByNumberAndName)
{
    for (const auto& [link, person] : {std::pair("#NPCLINK<STR:x,NPCKEYNAME:weaver>#", "weaver"),
                                       {"#NPCLINK<NPCID:31>#", "boatman"},
                                       {"#NPCLINK<NPCID:999>#", ""},
                                       {"#NPCLINK<STR:x", ""},
                                       {"", ""}})
        EXPECT_EQ(NpcTalks::PersonOf(std::string_view(link)), person) << link;
}

} // namespace
