#include "common/json.h"
#include "game/settings/basic_setting.h"
#include "game/stores/testing/items_fixture.h"

#include "game/gui/testing/open_box.h"
#include "game/gui/testing/window_test.h"
#include "game/protocol/item_extension.h"
#include "game/settings/game_setting_parse.h"
#include "game/stores/bag.h"
#include "game/stores/game_data_obsever.h"
#include "game/stores/item_json.h"
#include "game/stores/item_util.h"
#include "game/util/values/custom_map.h"

#include <gmock/gmock.h>

#include <functional>
#include <stdexcept>

using namespace protocol;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::UnorderedElementsAre;

namespace {

using ItemStore = ItemsFixture;

TEST_F(ItemStore, KeepsOwnItemsAndForATimeThoseOfOthers)
{
    ItemOwner::Player = nullptr;
    Store().AddItem(Item(100001, 2, 22));
    EXPECT_EQ(Store().GetItemInfoByID(100001), nullptr) << "nobody is in the world yet";
    ItemOwner::Player = &player;
    ItemOwner::Hero = &hero;
    Store().AddItem(Item(100001, 2, 22, 3));
    Store().AddItem(Item(100002, 2, 22, 4, kHero));
    EXPECT_THAT(TakeEvents(), ElementsAre("6(potion,100001,2,3)", "80(potion,100002,2)"));
    Store().AddItem(Item(100003, 2, 22, 5, kStranger));
    Store().AddItem(Item(100003, 2, 22, 6, kStranger));
    EXPECT_EQ(Store().GetItemInfoByID(100003)->amount, 5) << "the earliest";
    EXPECT_EQ(Store().GetItemInfoByIDNoTemp(100003), nullptr);
    EXPECT_THAT(TakeEvents(), IsEmpty());
    EXPECT_EQ(Store().GetItemGUIDByPackagePos(0), 100001u);
    EXPECT_EQ(Store().GetItemGUIDByPackagePos(200), 0u);
    Store().DelTempItem(100003);
    EXPECT_EQ(Store().GetItemInfoByID(100003)->amount, 6);
}

TEST_F(ItemStore, ChangesSingleFields)
{
    Store().AddItem(Item(100001, 2, 22));
    Store().ChangeItem(100001, item_att_amount, 0x10005);
    EXPECT_EQ(Store().GetItemInfoByID(100001)->amount, 5);
    EXPECT_THROW(Store().ChangeItem(100001, item_att_cd, 1), std::runtime_error);
    Store().ChangeItem(999999, item_att_cd, 1); // nobody's
}

TEST_F(ItemStore, KnowsHowLongThingsLast)
{
    Store().AddItem(Item(100001, 5, 22));
    EXPECT_TRUE(Store().IsItemTimeOut(100001)) << "without a life";
    Store().ChangeItem(100001, item_att_life, 60);
    EXPECT_FALSE(Store().IsItemTimeOut(100001));
    EXPECT_EQ(Store().GetItemTime(100001), TimerManager::Instance().g_curTime);
    EXPECT_TRUE(Store().IsItemTimeOut(5));
}

TEST_F(ItemStore, FillsTheViewsOnceForManyChanges)
{
    struct Bag : ItemView {
        void OnBagFilled() override { ++redrawn; }
        int redrawn = 0;
    } bag;
    for (int i = 0; i < 400; ++i)
        Store().AddItem(Item(200000 + uint64_t(i), 2, 22 + i));
    Store().UpdataItemToUI();
    Store().UpdataItemToUI();
    EXPECT_EQ(bag.redrawn, 1);
    EXPECT_EQ(Store().GetCurPackageSize(), 200);
    EXPECT_EQ(Slots().m_PackageData.Data[199].ItemGUID, 200199u);
    EXPECT_EQ(Slots().m_PackageData.Data[3].ImageID, 1002);
    EXPECT_TRUE(Slots().m_PackageData.Data[39].Invalidate);
    EXPECT_EQ(Slots().m_WareHouseData.Data[0].ItemGUID, 200200u);
    EXPECT_EQ(Slots().m_AdvWareHouseData.Data[143].ItemGUID, 200383u);
    EXPECT_EQ(Slots().m_PackToolData.Data[4].ItemGUID, 200388u);
}

TEST_F(ItemStore, TellsWhatIsPutOnAndTakenOff)
{
    Store().AddItem(Item(100001, 1, site_weapon));
    Store().AddItem(Item(100002, 5, site_mount));
    Store().UpdataItemToUI();
    EXPECT_THAT(TakeEvents(), ElementsAre("56(sword,100001,1,1)", "56(lantern,100002,5,16)"));
    Refresh();
    EXPECT_THAT(TakeEvents(), IsEmpty());
    Store().ChangeItem(100001, item_att_pos, 30);
    Store().UpdataItemToUI();
    EXPECT_THAT(TakeEvents(), ElementsAre("73(100001)"));
    Store().ChangeItem(100002, item_att_pos, 411);
    Store().UpdataItemToUI();
    EXPECT_THAT(TakeEvents(), ElementsAre("73(100002)", "56(lantern,100002,5,411)"));
    EXPECT_EQ(Slots().m_RoleEquiment.At(411)->ItemGUID, 100002u);
}

TEST_F(ItemStore, ListsWhatNeedsRepair)
{
    struct {
        int site, current, most;
        bool isListed, isHeros;
    } const cases[] = {{1, 2000, 10000, true, false}, {2, 2001, 10000, false, false}, {3, 1600, 8000, true, false},
                       {4, 1601, 8000, false, false}, {5, 0, 8000, true, false},      {6, 0, 8000, false, false},
                       {1, 0, 8000, false, true},     {2, 1, 8000, true, true}};
    ItemOwner::Hero = &hero;
    std::vector<uint64_t> expected, listed;
    uint64_t guid = 300000;
    for (const auto& one : cases) {
        ITEM_INFO_64 item = Item(++guid, 1, one.site, 1, one.isHeros ? kHero : kPlayer);
        item.durability = one.current;
        item.max_durability = one.most;
        Store().AddItem(item);
        if (one.isListed)
            expected.push_back(guid);
    }
    Refresh();
    for (const EquimentDurabilityNotice& notice : Store().GetBrokenEquimentList())
        listed.push_back(notice.ItemGUID);
    EXPECT_EQ(listed, expected);
}

TEST_F(ItemStore, TheSkillBarCountsAllStacks)
{
    ItemGUIDataCL& slot = Slots().m_SkillBarData.Data[4];
    slot.Type = GUIITEM_ITEM;
    slot.ItemID = 2;
    for (int i = 0; i < 3; ++i)
        Store().AddItem(Item(100001 + uint64_t(i), 2, 22 + i, 5 << i));
    Store().AddItem(Item(100009, 2, site_warehouse, 50));
    Store().UpdataItemToUI();
    EXPECT_EQ(slot.ItemCount, 35u);
}

TEST_F(ItemStore, TheItemInTheHandLeavesItsCellUntilItIsPutDownOrGone)
{
    Store().AddItem(Item(100001, 2, 22, 5));
    Store().UpdataItemToUI();
    ItemGUIDataCL& cell = Slots().m_PackageData.Data[0];
    MouseManager::Instance().SetMouseGUIItem(&cell);
    Refresh();
    EXPECT_FALSE(cell.HasData());
    MouseManager::Instance().RestoreDrag();
    EXPECT_EQ(cell.ItemGUID, 100001u);
    MouseManager::Instance().SetMouseGUIItem(&cell);
    Store().OnReciveDelItem(100001);
    Store().UpdataItemToUI();
    EXPECT_FALSE(MouseManager::Instance().HasMouseGUIItemData());
}

TEST_F(ItemStore, StacksWhatWasPickedUpOntoItsOwnersStack)
{
    GameSettingParse::Instance().GetGameBasicSetting()->m_BasicSettingData[ITEMOVERLAP] = true;
    ItemOwner::Hero = &hero;
    Store().AddItem(Item(100001, 2, 25, 5, kHero)); // first in order, but the hero's
    ITEM_INFO_64 bound = Item(100002, 2, 26, 5);
    bound.is_bound = 1;
    Store().AddItem(bound);
    Store().AddItem(Item(100003, 2, 27, 5));
    Store().AddItemOverlap(100010);
    Store().AddItem(Item(100010, 2, 40));
    EXPECT_THAT(player.sent, ElementsAre("move 100010 to 27"));
    Store().AddItem(Item(100011, 2, 41)); // bought
    EXPECT_EQ(player.sent.size(), 1u);
}

TEST_F(ItemStore, OpensAPackWhenThereIsRoom)
{
    player.attributes[role_bag_size_0] = 2;
    Store().AddItem(Item(100001, 3, 22));
    Store().UpdataItemToUI();
    EXPECT_TRUE(Store().UNPackItemByItemID(2)) << "the player is told that there is no room";
    EXPECT_THAT(player.sent, IsEmpty());
    EXPECT_FALSE(Store().UNPackItemByItemID(2)) << "at once";
    TimerManager::Instance().g_curTime += 1001;
    player.attributes[role_bag_size_0] = 3;
    Refresh();
    EXPECT_TRUE(Store().UNPackItemByItemID(2));
    EXPECT_FALSE(Store().UNPackItemByItemID(1)) << "nothing holds swords";
    EXPECT_THAT(player.sent, ElementsAre("use 100001"));
}

TEST_F(ItemStore, CountsABagOfAnySize)
{
    for (const int64_t size : {std::numeric_limits<int64_t>::max(), int64_t(1) << 31, int64_t(0x7fffffff)}) {
        for (int page = 0; page < PackData::PAGE_COUNT; ++page)
            player.attributes[role_attr(role_bag_size_0 + page)] = size;
        EXPECT_GE(player.GetPakageSiteCount(), PackData::PAGE_COUNT * PackData::SIZE) << size;
    }
}

TEST_F(ItemStore, AsksBeforeBoundThingsAreDropped)
{
    TestWindows windows;
    windows.Open();
    Store().AddItem(Item(100001, 2, 22));
    Store().AddItem(Item(100002, 1, site_weapon));
    Store().AddItem(Item(100003, 4, 23));
    Store().AddItem(Item(100004, 2, 24));
    Store().ChangeItem(100004, item_att_is_bound, 1);
    for (uint64_t guid = 100001; guid <= 100004; ++guid) {
        Store().OnReqItem(guid);
        EXPECT_EQ(OpenBox::Find() != nullptr, guid != 100001) << guid;
    }
    EXPECT_THAT(std::exchange(player.sent, {}), ElementsAre("drop 100001"));
    OpenBox::Ok();
    EXPECT_THAT(player.sent, ElementsAre("drop 100004"));
    Store().OnReqItem(100004);
    Store().OnReciveDelItem(100004);
    OpenBox::Ok(); // it has gone meanwhile
    EXPECT_EQ(player.sent.size(), 1u);
}

TEST_F(ItemStore, ScriptsThatHearOfAnItemMayEndEverything)
{
    const ScriptSpy spy("OnGameLuaEvent", [](int) { GameItemData::Instance().Forget(); });
    Store().AddItem(Item(100001, 2, 22));
    Store().AddItem(Item(100002, 1, site_weapon));
    Store().UpdataItemToUI();
    EXPECT_EQ(Store().GetItemInfoByID(100001), nullptr);
}

TEST_F(ItemStore, CellsOfTheBagRunOnOverItsPages)
{
    BagPages pages;
    pages.open = {40, 30, 0, 20, 0};
    EXPECT_EQ(pages.Capacity(), 90);
    for (const auto& [view, data] : std::initializer_list<std::pair<int, int>>{{0, 0}, {69, 69}, {70, 120}, {89, 139}})
        EXPECT_EQ(pages.ToData(view), data);
    EXPECT_EQ(pages.ToData(90), -1);
    EXPECT_EQ(pages.ToData(-1), -1);
}

// ---- Slots

TEST(ItemSlots, HandlesNeverComeBack)
{
    uint32_t handle = 0;
    {
        ItemGUIDataCL slot;
        handle = slot.Handle;
        EXPECT_EQ(ItemGUIData::GetItemGUIData(handle), &slot);
    }
    EXPECT_FALSE(ItemGUIData::IsItemGUIDataExist(handle));
    EXPECT_EQ(ItemGUIData().Handle, handle + 1);
}

TEST(ItemSlots, KnowWhereTheyBelongAndWhetherTheyAreEmpty)
{
    for (const auto& [position, place] : std::initializer_list<std::pair<int, GUIITEM_POS>>{{-1, INVALID_POS},
                                                                                            {1, EQUIMENT_POS},
                                                                                            {21, EQUIMENT_POS},
                                                                                            {22, PACKAGE_POS},
                                                                                            {221, PACKAGE_POS},
                                                                                            {222, INVALID_POS},
                                                                                            {410, INVALID_POS},
                                                                                            {583, EQUIMENT_POS},
                                                                                            {100029, SKILLBAR_POS},
                                                                                            {300100, GAMESTALL_POS},
                                                                                            {300224, VISITSTALL_POS}}) {
        ItemGUIDataCL slot;
        slot.ItemPos = position;
        EXPECT_EQ(slot.GetItemPos(), place) << position;
        slot.ItemID = 3;
        EXPECT_EQ(slot.HasData(), place == SKILLBAR_POS) << position;
        slot.ItemGUID = 100001;
        slot.ItemCount = 0;
        EXPECT_EQ(slot.HasData(), place != SKILLBAR_POS) << position;
    }
}

TEST_F(ItemStore, ARestingSkillShowsOnAllThatUseIt)
{
    for (const auto& [id, chain, pause] :
         std::initializer_list<std::tuple<uint16_t, uint16_t, uint32_t>>{{31, 5, 300}, {32, 5, 300}, {33, 6, 300}}) {
        SkillDB skill;
        skill.Id = id, skill.Chain = chain, skill.ChainCD = pause, skill.CD = 2000;
        SkillDBMgr::Instance().Add(id, skill);
    }
    ItemDBMgr::Instance().Get(2)->SkillId = 31;
    ItemGUIDataCL used, mate, other, potion;
    used.Type = mate.Type = other.Type = GUIITEM_SKILL;
    used.ItemID = 31, mate.ItemID = 32, other.ItemID = 33, potion.ItemID = 2;
    GameDataObsever::Instance().CDTimeNotify(31, 500);
    const uint32_t now = TimerManager::Instance().g_curTime;
    EXPECT_EQ(std::pair(used.CDTime, used.CDStartTick), std::pair(2000u, now - 500));
    EXPECT_EQ(std::pair(potion.CDTime, potion.CDStartTick), std::pair(2000u, now - 500));
    EXPECT_EQ(std::pair(mate.CDTime, mate.CDStartTick), std::pair(300u, now));
    EXPECT_FALSE(other.InCDState);
}

// ---- Extensions and JSON

TEST_F(ItemStore, ReadsExtensionsAndCleansOldNames)
{
    ITEM_INFO_64 item = Item(100001, 1, 22);
    EXPECT_EQ(ItemUtil::GetItemExt(&item).RefineLevel, 0);
    Equip64 equip;
    equip.RefineLevel = 9;
    equip.Quality[5] = {0x1234, 7};
    WriteExtension(item, equip);
    ItemUtil::CheckEquipPropName(item);
    EXPECT_EQ(ItemUtil::GetItemExt(&item).Quality[5].attr_name, 0x34);
    EXPECT_EQ(ItemUtil::GetItemExt(&item).RefineLevel, 9);
    item.ext_len = 20; // cut short
    EXPECT_EQ(ItemUtil::GetItemExt(&item).RefineLevel, 0);
    item.id = 2;
    EXPECT_EQ(ItemUtil::GetItemExt(&item).RefineLevel, 0);
}

TEST_F(ItemStore, OnlyWhatCanBeWornNowIsBetter)
{
    const uint16_t kOld = 1, kNew = 11;
    Row(kNew, "new sword", item_type_equip, 1).SubType = equip_weapon;
    ItemDB& sword = *ItemDBMgr::Instance().Get(kNew);
    sword.Quality = 2;
    sword.Level = 8;
    Store().AddItem(Item(100002, kNew, 22));
    for (const bool wearsOne : {false, true}) {
        if (wearsOne)
            Store().AddItem(Item(100001, kOld, 1));
        Refresh();
        player.attributes[role_level] = 7;
        EXPECT_FALSE(BagTools::CompareBetter(100002));
        player.attributes[role_level] = 8;
        EXPECT_TRUE(BagTools::CompareBetter(100002));
    }
    ItemDBMgr::Instance().Get(kOld)->Quality = 2;
    EXPECT_FALSE(BagTools::CompareBetter(100002)) << "as good as what is worn";
}

TEST_F(ItemStore, ReadsItemsFromJson)
{
    ITEM_INFO_64 item;
    ASSERT_TRUE(GameItemJson::Json2Item(item, R"({"g":"1A2B3C","i":1,"n":"Potion","s":23,"a":5,"d":-1,"lf":2147483648,
        "eq":{"q":[[0,1,2],[5,3,40000000000],["x"]],"r":[[6,7,8]],"lc":-3},"cus":{"i":{"a":1,"b":"2"},"s":{"c":"d"}}})"));
    EXPECT_EQ(item.guid, 0x1A2B3Cu);
    EXPECT_EQ(item.durability, -1);
    EXPECT_EQ(item.life, 0u);
    const Equip64 equip = ItemUtil::GetItemExt(&item);
    EXPECT_EQ(equip.Quality[5].attr_value, 40000000000);
    EXPECT_EQ(equip.RefineLevel, 6);
    EXPECT_EQ(equip.LuckCurse, -3);
    CustomMap custom;
    ASSERT_TRUE(custom.Deserialize(item.custom));
    EXPECT_EQ(custom.GetInt("a"), 1);
    EXPECT_FALSE(custom.HasInt("b"));
    EXPECT_EQ(custom.GetStr("c"), "d");

    for (const char* bad :
         {"", "{}", "[]", "{", "7", R"({"g":1,"i":1,"n":"","s":1,"a":1})", R"({"g":"1","i":70000,"n":"","s":1,"a":1})",
          R"({"g":"1","i":1,"n":"","s":1})", R"({"g":"1","i":1,"n":"","s":1,"a":1,"eq":{"q":[[6,1,2]]}})",
          R"({"g":"1","i":1,"n":"","s":1,"a":1,"eq":{"q":[[0,1]]}})"})
        EXPECT_FALSE(GameItemJson::Json2Item(item, bad)) << bad;
}

TEST(ItemJson, TellsJsonFromOtherTexts)
{
    nlohmann::json data;
    EXPECT_TRUE(GameItemJson::IsJson("\n {\"a\":1}\r"));
    EXPECT_FALSE(GameItemJson::IsJson("{"));
    EXPECT_TRUE(GameItemJson::TryParse(std::string_view("{\"a\":1}\0", 8), data));
    EXPECT_EQ(*GameItemJson::GetJsonValue(data, "a"), 1);
    EXPECT_EQ(GameItemJson::GetJsonValue(data, "b"), nullptr);
    EXPECT_FALSE(GameItemJson::TryParse("{}", data));
    EXPECT_FALSE(GameItemJson::TryParse("{a:}", data)) << "damaged, but looks like it";
    EXPECT_TRUE(data.is_null());
}

} // namespace
