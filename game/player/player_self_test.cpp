#include "game/player/player_self.h"

#include "game/base/timer_manager.h"
#include "game/data/item_tables.h"
#include "game/data/map_tables.h"
#include "game/data/skill_tables.h"
#include "game/framework/modules.h"
#include "game/protocol/item_messages.h"
#include "game/scene/game_scene_manager.h"
#include "game/stores/game_item_data.h"

#include <gmock/gmock.h>

namespace {

using namespace protocol;
using testing::ElementsAre;
using testing::IsEmpty;

SkillDB& Skill(uint16_t id, uint32_t rest, uint16_t chain, uint32_t chainRest)
{
    SkillDB skill;
    skill.Id = id, skill.CD = rest, skill.Chain = chain, skill.ChainCD = chainRest;
    SkillDBMgr::Instance().Add(id, skill);
    return *SkillDBMgr::Instance().Get(id);
}

class SkillRests : public testing::Test {
protected:
    SkillRests()
    {
        Skill(1, 1000, 5, 1000);
        Skill(2, 3000, 5, 1000);
        Skill(3, 500, 6, 0);
    }
    ~SkillRests() override
    {
        SkillDBMgr::Instance().Clear();
        SkillCoolDowns::ForgetLasting();
    }
    static void Wait(uint32_t milliseconds) { TimerManager::Instance().g_curTime += milliseconds; }

    const std::vector<uint16_t> learned{1, 2, 3};
    SkillCoolDowns rests;
};

TEST_F(SkillRests, ShortenWithTheRolesSpeed)
{
    SkillDB& skill = *SkillDBMgr::Instance().Get(1);
    EXPECT_EQ(SkillCoolDowns::Length(skill, 25), 800u);
    EXPECT_EQ(SkillCoolDowns::Length(skill, -100), 1000u);
    skill.UseAttackSpeed = 1;
    EXPECT_EQ(SkillCoolDowns::Length(skill, 25), 1000u);
    skill.ClientCD = 700;
    EXPECT_EQ(SkillCoolDowns::Length(skill, 0), 700u);
}

TEST_F(SkillRests, AreSharedInAChain)
{
    rests.Begin(2, 0, learned); // 3030 of its own
    Wait(100);
    rests.Begin(1, 0, learned);
    EXPECT_EQ(rests.Get(2)->length, 3030u) << "a longer one goes on";
    EXPECT_FALSE(rests.IsResting(3));
    Wait(1029);
    EXPECT_TRUE(rests.IsResting(1));
    Wait(1);
    EXPECT_FALSE(rests.IsResting(1));
    EXPECT_TRUE(rests.IsResting(2));
    rests.Clear(2, 0, learned);
    EXPECT_FALSE(rests.IsResting(2));
}

TEST_F(SkillRests, TakeTheServersTimes)
{
    SkillCoolDowns::SetLasting(3, 900);
    SkillCoolDowns::SetNext(3, 300);
    rests.Begin(3, 0, learned);
    EXPECT_EQ(rests.Get(3)->length, 330u);
    Wait(400);
    EXPECT_FALSE(rests.IsResting(3));
    rests.Begin(3, 0, learned);
    EXPECT_EQ(rests.Get(3)->length, 930u);
    rests.Init(1, 0, 400);
    Wait(399);
    EXPECT_TRUE(rests.IsResting(1));
    Wait(1);
    EXPECT_FALSE(rests.IsResting(1));
}

// Keeps what it would send.
class QuietSelf : public PlayerSelf {
public:
    explicit QuietSelf(uint64_t id) { DBID = id; }
    void SendPkg(const Layout& layout, const void* message) override
    {
        if (&layout == &ItemMove::kLayout)
            sites.push_back(static_cast<const ItemMove*>(message)->dest_site);
        else
            ++applied;
    }
    std::vector<int> sites;
    int applied = 0;
};

TEST_F(SkillRests, ItemsWaitForTheirSkillAndMayBeForbidden)
{
    Framework::Instance().OnInitialization();
    Client::Instance().OnInitialization();
    QuietSelf self(7);
    ItemOwner::Player = &self;
    ItemDBMgr::Instance().Clear();
    ItemDB ring, potion;
    ring.Id = 1, ring.Type = item_type_equip, ring.SubType = equip_ring;
    potion.Id = 2, potion.Type = item_type_consumable, potion.SkillId = 3, potion.KeyName = "potion";
    ItemDBMgr::Instance().Add(1, ring);
    ItemDBMgr::Instance().Add(2, potion);
    for (u16 id : {1, 2}) {
        ITEM_INFO_64 item;
        item.guid = 100000u + id, item.id = id, item.role = 7, item.site = 22;
        GameItemData::Instance().AddItem(item);
    }
    for (int i = 0; i < 3; ++i)
        EXPECT_TRUE(self.UseItem(100001));
    EXPECT_THAT(self.sites, ElementsAre(10, 11, 10));
    EXPECT_TRUE(self.UseItem(100002));
    EXPECT_TRUE(self.UseItem(100002));
    EXPECT_EQ(self.applied, 1) << "the second has to wait";

    MapDBMgr::Instance().Clear();
    MapDB map;
    map.Id = 1, map.KeyName = "town", map.ItemId = "other,potion";
    MapDBMgr::Instance().Add(1, map);
    Managers::Scene()->Map.MapName = "town";
    Wait(5000);
    EXPECT_FALSE(self.UseItem(100002));
    EXPECT_EQ(self.applied, 1);
    ItemOwner::Player = nullptr;
    GameItemData::Instance().Forget();
    ItemDBMgr::Instance().Clear();
    MapDBMgr::Instance().Clear();
    Framework::Instance().Release();
}

} // namespace
