// Who stands on which side when a castle is fought over.
#include "game/stores/family_data.h"

#include <gmock/gmock.h>

namespace {

using namespace protocol;
using testing::UnorderedElementsAre;

CASTLE_INFO Castle(bool isRunning, const char* map, const char* owner = "", const char* attackers = "",
                   const char* otherMap = "")
{
    CASTLE_INFO castle;
    castle.is_start = isRunning;
    castle.dst_map = map;
    castle.basilica_map = otherMap;
    castle.own_family = owner;
    castle.attack_families = attackers;
    return castle;
}

class CastleWars : public testing::Test {
protected:
    CastleWars()
    {
        wars.OnRecv_FamilyAllyTableNtf(Alliances(1, {{"C", "D"}, {"A", "E"}}));
        CastleNtf ntf;
        ntf.castles = {Castle(false, "quiet", "C", "A"), Castle(true, "bridge", "C", "A&B", "hall"),
                       Castle(false, "field")};
        wars.OnRecv_CastleWarNtf(ntf);
    }
    ~CastleWars() override { wars.Forget(); }

    static FamilyAllyTableNtf Alliances(u8 type, std::vector<FAMILY_ALLY_INFO> pairs)
    {
        FamilyAllyTableNtf ntf;
        ntf.type = type;
        ntf.table = std::move(pairs);
        return ntf;
    }
    // Of A to E, of X who takes no part, and of somebody without a family: own, enemy, third.
    std::string SidesFor(const char* own, const char* map = "bridge")
    {
        std::string sides;
        for (const char* const family : {"A", "B", "C", "D", "E", "X", ""})
            sides += "oet"[int(wars.GetCastleWarSide(map, own, family))];
        return sides;
    }

    FamilyDataMgr& wars = FamilyDataMgr::Instance();
};

TEST_F(CastleWars, AlliesStandByTheirFriends)
{
    const CastleWarRelation* const war = wars.GetCurCastleWarRelation("bridge");
    ASSERT_TRUE(war);
    EXPECT_EQ(wars.GetCurCastleWarRelation("hall"), war);
    EXPECT_FALSE(wars.IsCastleWarRunning("quiet") || wars.IsCastleWarRunning("field") || wars.IsCastleWarRunning(""));
    EXPECT_THAT(war->_CastleWarProtectAlly, UnorderedElementsAre("D"));
    EXPECT_THAT(war->_CastleWarAttackAlly, UnorderedElementsAre("E"));
    EXPECT_TRUE(wars.IsCastleWarEnemy("bridge", "C", "A") && wars.IsCastleWarEnemy("bridge", "B", "C"));
    EXPECT_FALSE(wars.IsCastleWarEnemy("bridge", "D", "A")) << "allies don't count here";
    EXPECT_FALSE(wars.IsCastleWarEnemy("bridge", "C", "C") || wars.IsCastleWarEnemy("field", "C", "A"));
    EXPECT_FALSE(wars.IsCastleWarNoRel("hall", "E"));
    EXPECT_TRUE(wars.IsCastleWarNoRel("bridge", "X") && wars.IsCastleWarNoRel("bridge", ""));

    EXPECT_EQ(SidesFor("C"), "eeooett");
    EXPECT_EQ(SidesFor("A"), "oeeeott");
    EXPECT_EQ(SidesFor("X"), "eeeeeoe") << "a stranger has only enemies there";
    EXPECT_EQ(SidesFor(""), "eeeeeee");
}

TEST_F(CastleWars, SidesFollowTheAlliances)
{
    EXPECT_EQ(SidesFor("C"), "eeooett");
    wars.OnRecv_FamilyAllyTableNtf(Alliances(2, {{"D", "C"}}));
    EXPECT_EQ(SidesFor("C"), "eeotett");
    wars.OnRecv_FamilyAllyTableNtf(Alliances(1, {{"C", "E"}}));
    EXPECT_EQ(SidesFor("C"), "eeotott");
    wars.OnRecv_FamilyAllyTableNtf(Alliances(2, {{"C", "E"}, {"A", "E"}})); // ends one at a time
    EXPECT_EQ(SidesFor("C"), "eeotott");
    wars.DelCastleWarAllyItem("A", "E");
    EXPECT_THAT(wars.GetCurCastleWarRelation("bridge")->_CastleWarAttackAlly, testing::IsEmpty());

    wars.ClearFamilyData();
    EXPECT_TRUE(wars.IsCastleWarRunning("bridge")) << "who leaves his family still sees the war";
    wars.Forget();
    EXPECT_FALSE(wars.IsCastleWarRunning("bridge") || wars.IsAnyCastleWarRunning() || wars.GetFamilyAllys("C"));
}

} // namespace
