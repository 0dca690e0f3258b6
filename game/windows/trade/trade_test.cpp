// Trading with other players, at stalls, on the market and in the mall: what is sent is what the player saw and said.
#include "game/gui/testing/open_box.h"
#include "game/gui/testing/window_looks.h"
#include "game/gui/testing/window_test.h"
#include "game/net/testing/sent_messages.h"
#include "game/roles/testing/test_town.h"
#include "game/script/testing/script_result.h"

#include "game/base/timer_manager.h"
#include "game/data/item_tables.h"
#include "game/gui/controls/wnd_check.h"
#include "game/gui/gui_form_manager.h"
#include "game/gui/rd_canvas.h"
#include "game/lua/game_gui_data_bridge.h"
#include "game/player/player_self.h"
#include "game/protocol/trade_messages.h"
#include "game/session/game_status.h"
#include "game/stores/game_item_data.h"
#include "game/stores/gui_data_manager.h"
#include "game/windows/trade/dealer_wnd.h"
#include "game/windows/trade/game_mall.h"
#include "game/windows/trade/game_stall.h"
#include "game/windows/trade/item_exchange.h"
#include "game/windows/trade/market_orders.h"
#include "game/windows/trade/player_trade.h"
#include "game/windows/trade/stalls.h"
#include "game/windows/trade/vip.h"
#include "game/windows/trade/visit_stall.h"

#include <gmock/gmock.h>

namespace {

using namespace protocol;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

// The windows have only what the cases press or read.
constexpr const char* kTradeParts = R"lua(
    local top = LuaGlobal.AttachPartent
    GUI:WndSetSizeM(top, 400, 250)
    local parts = ({
        ItemExchange = { buttons = "ExchangeOk SelfLock", items = "SelfItem1 SelfItem2 TargetItem1" },
        GameStall = { edits = "StallName", buttons = "StartStall", items = "Item0 Item1" },
        StallPrice = { edits = "Price", checks = "Check0 Check1", buttons = "OK Cancle" },
        VisitStallNew = { edits = "AmountEdit", buttons = "Buy PrevBtn NextBtn", list = "Item0 Item1" },
        MarketBuy = { edits = "COUNT TOTAL_VALUE", buttons = "OK" },
        MarketSell = { edits = "TOTAL_VALUE", buttons = "OK" },
        DelegateSell = { edits = "EDT_PRICE EDT_UNIT", checks = "RADIO_GOLD RADIO_YB", buttons = "OK" },
        GameMall = { edits = "PageEdit", buttons = "Buy Image0 Image1 SortImage0 Left Right Tab0 Tab1" },
        GameMallBulkBuy = { edits = "BulkCount", buttons = "Purchase" },
        VipWnd = { buttons = "BtnFilter0 BtnFilter1 BtnFilter2", edits = "EditPage" },
        VipAction = { buttons = "Button" },
    })[GUI:WndGetIDM(top):match("^(%a+)")] or {}
    Parts(top, parts)
    if parts.list then
        local list = GUI:WndCreateWnd(top, "ItemList", 0, 0, 100)
        Each(parts.list, function(name) GUI:ItemCtrlCreate(list, name, 0, 0, 0, 50, 50) end)
    end
)lua";

constexpr const char* kTradeLooks[] = {"ItemExchange", "GameStall",    "StallPrice", "VisitStallNew",
                                       "MarketBuy",    "DelegateSell", "GameMall",   "GameMallBulkBuy",
                                       "VipWnd",       "VipAction",    "MarketSell"};

class Trade : public testing::Test {
protected:
    static constexpr uint64_t kSelf = TestTown::kSelf, kOther = 11, kSword = 100001, kPotions = 100002;

    Trade()
    {
        m_windows.Open();
        HandlePlayerTradeMessages();
        HandleStallMessages();
        HandleMarketMessages();
        for (const auto& [id, name, stack] : {std::tuple(1, "sword", 1), {2, "potion", 20}}) {
            ItemDB row;
            row.Id = u16(id);
            row.Name = row.KeyName = name;
            row.Stack = u16(stack);
            row.Icon = 1000;
            row.CanPurchase = true;
            ItemDBMgr::Instance().Add(row.Id, row);
        }
        LuaManager::Instance().SetLuaGlobal("InputMoneyMaxCharNum", 12);
        Self().m_RoleProperty.Property[role_bag_size_0] = 40;
        Self().m_RoleProperty.Property64[role_gold] = 1'000'000'000'000;
        GameStatus::Instance().m_IsEnterMap = true;
        TimerManager::Instance().g_curTime += 100'000; // away from what earlier cases did
        Store().AddItem(Thing(kSword, 1, 22, 1));
        Store().AddItem(Thing(kPotions, 2, 23, 12));
        Pass();
        sent.Take();
    }
    ~Trade() override
    {
        for (const char* const window :
             {"ItemExchange", "GameStall", "VisitStallNew", "MarketBuy", "DelegateSell", "GameMall", "VipWnd"})
            GUIFormManager::Instance().CloseByName(window);
        Pass();
        Store().Forget();
        GUIDataManager::Instance().Forget();
        GameStatus::Instance().m_IsEnterMap = false;
        ItemDBMgr::Instance().Clear();
    }

    static PlayerSelf& Self() { return *PlayerSelf::Get(); }
    static GameItemData& Store() { return GameItemData::Instance(); }
    static ITEM_INFO_64 Thing(uint64_t guid, uint16_t id, int site, int amount)
    {
        ITEM_INFO_64 item;
        item.guid = guid;
        item.id = id;
        item.name = ItemDBMgr::Instance().Get(id)->Name;
        item.role = kSelf;
        item.site = u16(site);
        item.amount = u16(amount);
        return item;
    }
    void Pass()
    {
        for (int i = 0; i < 3; ++i) {
            Store().UpdataItemToUI();
            TimerManager::Instance().g_curTime += 40;
            m_windows.UpDatedataM();
        }
    }

    // ---- What is open

    RDWndBase* Window(const char* name) { return m_windows.GetDeskTopM()->FindChildM(name); }
    RDWndBase& Part(const char* window, const char* part)
    {
        RDWndBase* const found = Window(window) ? Window(window)->GetChildM(part) : nullptr;
        EXPECT_TRUE(found) << window << " " << part;
        static RDWndBase& none = *new RDWndBase("None", nullptr); // outlives the windows' manager
        return found ? *found : none;
    }
    void Press(const char* window, const char* part)
    {
        const auto player = m_windows.HearPlayer();
        RDWndBase& pressed = Part(window, part);
        for (const int event : {mouse_lbUp, mouse_lbClick}) // each window has its own
            pressed.RaiseEventM(event);
        Pass();
    }
    static const ItemGUIData& Slot(uint64_t guid)
    {
        auto& slots = GUIDataManager::Instance().m_PackageData.Data;
        return *std::ranges::find(slots, guid, &ItemGUIDataCL::ItemGUID);
    }

    const WindowLooks m_looks{kTradeParts, kTradeLooks};
    const TestTown m_town;
    TestWindows m_windows;
    SentMessages sent;
};

// ---- Between two players

TEST_F(Trade, OfFourWhoAskTheFirstIsRefused)
{
    for (const uint64_t who : {21, 22, 22, 23})
        TestTown::Tell(TradeP2PRequestNtf{who, "x"});
    EXPECT_THAT(sent.Take(), IsEmpty());
    TestTown::Tell(TradeP2PRequestNtf{24, "x"});
    EXPECT_THAT(sent.Take(), ElementsAre("TradeP2PResponse requestor=21 accepted=0"));
}

TEST_F(Trade, BothAgreeOnWhatBothHaveLocked)
{
    TestTown::Come(TestTown::Guest(kOther, 10, 10));
    TestTown::Tell(TradeP2POpenNtf{kOther, kSelf, "小棠", "阿澈"});
    RDWndBase& agree = Part("ItemExchange", "ExchangeOk");
    const auto lock = [&](uint64_t who, bool on) { TestTown::Tell(TradeP2PLockNtf{who, on}); };
    lock(kSelf, true);
    EXPECT_FALSE(agree.GetEnableM());
    sent.Take();
    const auto player = m_windows.HearPlayer();
    Part("ItemExchange", "SelfLock").RaiseEventM(mouse_lbClick);
    EXPECT_THAT(sent.Take(), IsEmpty()) << "the second of two taps would unlock it again";
    lock(kOther, true);
    EXPECT_TRUE(agree.GetEnableM());
    TestTown::Tell(TradeP2PConfirmeNtf{kSelf, 1});
    TestTown::Tell(TradeP2PConfirmeNtf{kOther, 1});
    lock(kOther, false); // he changes it after all: nobody has agreed
    EXPECT_FALSE(agree.GetEnableM());
    EXPECT_FALSE(TradeP2PDataMgr::Instance().self.isConfirmed || TradeP2PDataMgr::Instance().target.isConfirmed);
    TestTown::Events();
    TestTown::Tell(TradeP2PCloseNtf{kOther});
    Pass();
    EXPECT_THAT(TestTown::Events(), testing::Not(HasSubstr(std::to_string(LUA_EVENT_ONP2PTRADEOK))));
    EXPECT_FALSE(Window("ItemExchange"));
}

TEST_F(Trade, EndsWhenThePartnerIsGone)
{
    TestTown::Come(TestTown::Guest(kOther, 10, 10));
    TestTown::Me().SetServerPos(10, 11, false);
    TestTown::Tell(TradeP2POpenNtf{kSelf, kOther, "阿澈", "小棠"});
    Pass();
    EXPECT_TRUE(Window("ItemExchange"));
    TestTown::Vanish(kOther);
    sent.Take();
    Pass();
    EXPECT_FALSE(Window("ItemExchange"));
    EXPECT_THAT(sent.Take(), testing::Contains("TradeP2PClose"));
    TestTown::Tell(TradeP2PGoldNtf{kOther, 5}); // what nobody sees isn't agreed on
    EXPECT_THAT(sent.Take(), ElementsAre("TradeP2PClose"));
}

// ---- Stalls

TEST_F(Trade, AStallOffersWhatHasAPriceAndIsStillThere)
{
    TestTown::Tell(TradeStallReadyNtf{kSelf});
    GameStall* const stall = GUIFormManager::Instance().GetClass<GameStall>();
    ASSERT_TRUE(stall);
    EXPECT_TRUE(stall->MoveItemIn(Slot(kSword)));
    Press("StallPrice", "Cancle");
    EXPECT_FALSE(GUIDataManager::Instance().m_GameStallData.Data[0].HasData()) << "without a price it isn't for sale";
    const auto offer = [&](uint64_t thing, const char* price) {
        EXPECT_TRUE(stall->MoveItemIn(Slot(thing)));
        Part("StallPrice", "Price").SetTextM(price);
        dynamic_cast<RDWndCheck&>(Part("StallPrice", "Check1")).SetCheckM(true);
        Press("StallPrice", "OK");
    };
    offer(kSword, "5000000000");
    offer(kPotions, "3");
    Store().OnUpdataItem(Thing(kPotions, 2, 23, 15)); // three more
    EXPECT_FALSE(stall->MoveItemIn(Slot(kPotions))) << "it is there already";
    Store().OnReciveDelItem(kPotions); // drunk meanwhile
    Pass();
    sent.Take();
    Part("GameStall", "StallName").SetTextM("灯铺");
    Press("GameStall", "StartStall");
    EXPECT_THAT(sent.Take(),
                ElementsAre(testing::AllOf(HasSubstr("item_guids=[100001]"), HasSubstr("item_prices=[5000000000]"))));
    TestTown::Tell(TradeStallNtf{kSelf, "灯铺"});
    Pass();
    Press("GameStall", "StartStall"); // the second tap: that button takes the stall back now
    EXPECT_THAT(sent.Take(), IsEmpty());
    TestTown::Tell(TradeStallCloseNtf{kSelf}); // as when he has fallen
    Pass();
    EXPECT_FALSE(Window("GameStall"));
    Store().OnUpdataItem(Thing(kSword, 1, 22, 1)); // refined
    TestTown::Tell(TradeStallReadyNtf{kSelf});
    EXPECT_FALSE(GUIDataManager::Instance().m_GameStallData.Data[0].HasData()) << "the price was for the plain one";
}

TEST_F(Trade, AnAnswerBuysOnlyAtThePriceOfTheQuestion)
{
    TestTown::Come(TestTown::Guest(kOther, 10, 10));
    const auto show = [&](int64_t price) {
        TradeStallQueryNtf64 stall;
        stall.player_guid = kOther;
        stall.item_info = {Thing(200001, 2, 0, 9)};
        stall.item_prices = {price};
        stall.price_types = {0};
        TestTown::Tell(stall);
    };
    const auto ask = [&](const char* amount) {
        Part("VisitStallNew", "ItemList\\Item0").RaiseEventM(mouse_lbUp);
        Part("VisitStallNew", "AmountEdit").SetTextM(amount);
        Press("VisitStallNew", "Buy");
    };
    show(30);
    ask("4");
    show(300);
    OpenBox::Ok();
    EXPECT_THAT(sent.Take(), IsEmpty());
    show(30);
    ask("4");
    OpenBox::Ok();
    EXPECT_THAT(sent.Take(), ElementsAre("TradeStallBuy player_guid=11 item_guid=200001 item_amount=4"));
    ask("99");
    EXPECT_EQ(Part("VisitStallNew", "AmountEdit").GetTextM(), "9");
    OpenBox::Ok();
    EXPECT_THAT(sent.Take(), ElementsAre("TradeStallBuy player_guid=11 item_guid=200001 item_amount=9"));
    Store().Forget(); // the line was cut
    Pass();
    Pass();
    EXPECT_THAT(sent.Take(), ElementsAre("TradeStallQuery player_guid=11"));
}

TEST_F(Trade, AStallThatClosesBeforeItAnswersLeavesTheWayToTheOthers)
{
    for (const uint16_t who : {11, 12, 13}) {
        TestTown::Come(TestTown::Guest(who, who, 10));
        TestTown::Tell(TradeStallNtf{who, "灯铺"});
    }
    TradeStallQueryNtf64 stall;
    stall.player_guid = 11;
    TestTown::Tell(stall);
    Press("VisitStallNew", "NextBtn");
    EXPECT_THAT(sent.Take(), ElementsAre("TradeStallQuery player_guid=12"));
    EXPECT_FALSE(Part("VisitStallNew", "NextBtn").GetEnableM()) << "until it answers";
    TestTown::Tell(TradeStallCloseNtf{12});
    Pass();
    EXPECT_TRUE(Part("VisitStallNew", "NextBtn").GetEnableM());
    EXPECT_FALSE(Part("VisitStallNew", "PrevBtn").GetEnableM()) << "there is none";
    Press("VisitStallNew", "NextBtn");
    EXPECT_THAT(sent.Take(), ElementsAre("TradeStallQuery player_guid=13"));
}

TEST_F(Trade, AWishAsksForTheRestNextTime)
{
    GUIDataManager::Instance().AddStallBuyData({2, 5, 0, 30, 0});
    EXPECT_TRUE(OwnStall::Start("灯铺", {}));
    EXPECT_THAT(sent.Take(), testing::Contains(HasSubstr("item_nums=[5]")));
    TradeStallSellNtf brought;
    brought.buyer_guid = kSelf;
    brought.seller_guid = kOther;
    brought.item_id = 2;
    brought.item_amount = 3;
    TestTown::Tell(brought);
    EXPECT_EQ(GameStallLog::Instance().GetStallLogList().size(), 1u);
    EXPECT_TRUE(OwnStall::Start("灯铺", {}));
    EXPECT_THAT(sent.Take(), testing::Contains(HasSubstr("item_nums=[2]")));
    brought.item_amount = 2;
    TestTown::Tell(brought);
    EXPECT_FALSE(OwnStall::Start("灯铺", {})) << "nothing is left to wish for";
    EXPECT_THAT(sent.Take(), IsEmpty());
    GameStallLog::Instance().Forget();
}

TEST_F(Trade, ScriptsKeepTheListsOfAStall)
{
    CheckScripts({
        {"CL:AddStallSellData('100001', 5000000000, 0), CL:AddStallSellData('100002', 0, 0), "
         "CL:AddStallSellData('5', 9, 0)",
         "true false false"},
        {"CL:GetStallSellData(), LuaRet", "true {{100001 5000000000 0}}"},
        {"CL:AddStallBuyData(2, 4, 1, 30), CL:AddStallBuyData(77, 4, 1, 30)", "true false"},
        {"CL:GetStallBuyData(), LuaRet", "true {{2 4 1 30 0}}"},
        {"CL:RemoveStallSellData('100001') CL:RemoveStallBuyData(2) CL:GetStallSellData() return LuaRet", "{}"},
        {"CL:VisitStallBuyItem('100001', 1), CL:VisitStallSellItem('100002', 99)", "false false"},
        {"CL:GetStallState()", "0"},
    });
}

// ---- The market

TEST_F(Trade, OrdersAreAskedForOnceMoreBeforeTheyGoOut)
{
    GUIFormManager::Instance().ShowClass<DelegateSell>();
    DelegateSell* const dialog = GUIFormManager::Instance().GetClass<DelegateSell>();
    ASSERT_TRUE(dialog);
    EXPECT_TRUE(dialog->Take(Slot(kSword)));
    for (const char* const price : {"0", "", "4294967296"}) {
        Part("DelegateSell", "EDT_PRICE").SetTextM(price);
        Press("DelegateSell", "OK");
        OpenBox::Ok();
        EXPECT_THAT(sent.Take(), IsEmpty()) << price;
    }
    Part("DelegateSell", "EDT_PRICE").SetTextM("4294967295");
    Press("DelegateSell", "OK");
    Store().AddItem(Thing(kSword, 1, 22, 2)); // it has grown while he was asked
    OpenBox::Ok();
    EXPECT_THAT(sent.Take(), IsEmpty());
    Press("DelegateSell", "OK");
    OpenBox::Ok();
    EXPECT_THAT(sent.Take(),
                ElementsAre("DelegateSellCmd item_guid=100001 item_value=4294967295 item_unit=1 value_type=0"));
}

TEST_F(Trade, AStackThatHasGrownIsSoldForTheSumThatIsShown)
{
    GUIFormManager::Instance().ShowClass<MarketSell>();
    MarketSell* const dialog = GUIFormManager::Instance().GetClass<MarketSell>();
    ASSERT_TRUE(dialog);
    dialog->UpdateUI({.id = 5, .item_name = "potion", .item_num = 3, .item_value = 3, .item_unit = 1});
    const ItemGUIData& potions = Slot(kPotions);
    EXPECT_TRUE(dialog->Take(potions));
    EXPECT_EQ(Part("MarketSell", "TOTAL_VALUE").GetTextM(), "9") << "he wants no more";
    Store().AddItem(Thing(kPotions, 2, potions.ItemPos, int(potions.ItemCount) + 1));
    Press("MarketSell", "OK");
    EXPECT_THAT(sent.Take(), IsEmpty());
    Press("MarketSell", "OK");
    EXPECT_THAT(sent.Take(), ElementsAre("MarketSellCmd trade_id=5 item_guid=100002"));
}

TEST_F(Trade, NobodyBuysMoreThanAnOrderHas)
{
    GUIFormManager::Instance().ShowClass<MarketBuy>();
    MarketBuy* const dialog = GUIFormManager::Instance().GetClass<MarketBuy>();
    ASSERT_TRUE(dialog);
    DELEGATE_SELL_ITEM_64 order;
    order.id = 5;
    order.item = Thing(300001, 2, 0, 12);
    order.item_unit = 4;
    order.item_value = 4'000'000'000;
    dialog->UpdateUI(order);
    EXPECT_EQ(Part("MarketBuy", "TOTAL_VALUE").GetTextM(), "12000000000");
    Part("MarketBuy", "COUNT").SetTextM("7");
    Pass();
    EXPECT_EQ(Part("MarketBuy", "COUNT").GetTextM(), "3");
    Press("MarketBuy", "OK");
    EXPECT_THAT(sent.Take(), ElementsAre("MarketBuyCmd trade_id=5 count=3"));
}

TEST_F(Trade, NamesAreFoundAsTheyAreTyped)
{
    const std::vector<std::string> names = {"红莲汁", "蓝莲汁", "莲蓬", "竹节剑", "红莲灯", ""};
    std::vector<GoodsNames::Good> goods;
    for (const std::string& name : names)
        goods.push_back({name, uint16_t(goods.size())});
    GoodsNames search(std::move(goods));
    for (const std::string_view text : {"", "莲", "莲汁", "莲", "红莲", "红莲x", "", "红莲", "莲蓬"}) {
        std::vector<uint32_t> plain;
        for (uint32_t i = 0; i < names.size(); ++i)
            if (names[i].find(text) != std::string::npos)
                plain.push_back(i);
        const auto found = search.Matching(text);
        EXPECT_EQ(std::vector(found.begin(), found.end()), plain) << text;
    }
}

// ---- The mall and VIP

TEST_F(Trade, TheMallSellsWhatIsChosen)
{
    GUIFormManager::Instance().ShowClass<GameMall>();
    EXPECT_THAT(sent.Take(), ElementsAre("TradeMallListReq page_id=0", "TradeMallChartsReq"));
    TradeMallListAck goods;
    MALL_ITEM_INFO good;
    good.item_id = 2;
    good.price = good.discount = 8;
    good.num = 0;
    good.item_index = 30;
    goods.item_list.push_back(good);
    good.num = 50;
    good.item_index = 31;
    goods.item_list.push_back(good);
    TestTown::Tell(goods);
    Press("GameMall", "Image0");
    Press("GameMall", "Buy");
    EXPECT_FALSE(Window("GameMallBulkBuy")) << "sold out";
    Press("GameMall", "Image1");
    EXPECT_THAT(sent.Take(),
                ElementsAre("TradeMallItemDetailReq item_index=30", "TradeMallItemDetailReq item_index=31"));
    Press("GameMall", "Buy");
    EXPECT_TRUE(Window("GameMallBulkBuy"));
    GUIFormManager::Instance().GetClass<GameMall>()->BuyItem(good, 12, false);
    EXPECT_THAT(sent.Take(), ElementsAre("TradeMallBuy item_index=31 item_amount=12"));
    GUIFormManager::Instance().GetClass<GameMall>()->BuyItem(good, 12, true);
    goods.item_list[1].discount = 9;
    TestTown::Tell(goods);
    OpenBox::Ok();
    EXPECT_THAT(sent.Take(), IsEmpty()) << "he was asked about another price";
    Store().Forget(); // the line was cut, and the goods are forgotten
    Pass();
    EXPECT_THAT(sent.Take(), ElementsAre("TradeMallListReq page_id=0", "TradeMallChartsReq"));
}

TEST_F(Trade, WhatIsChosenStaysSoWhenTheGoodsAreSortedAnew)
{
    GUIFormManager::Instance().ShowClass<GameMall>();
    const auto buys = [&](int good) {
        sent.Take();
        Press("GameMall", "Buy");
        if (Window("GameMallBulkBuy")) {
            Press("GameMallBulkBuy", "Purchase");
            OpenBox::Ok();
        }
        const std::string request = "TradeMallBuy item_index=" + std::to_string(good) + " item_amount=1";
        EXPECT_EQ(sent.Take(), good ? std::vector{request} : std::vector<std::string>{});
    };
    const auto list = [](auto message, std::initializer_list<int> goods) {
        for (const int index : goods) {
            MALL_ITEM_INFO good;
            good.item_id = 2;
            good.num = 50;
            good.item_index = u32(index);
            message.item_list.push_back(good);
        }
        TestTown::Tell(message);
    };
    list(TradeMallListAck(), {30, 31, 32, 33, 34, 35, 36, 37, 38});
    list(TradeMallChartsAck(), {40, 41});
    Press("GameMall", "Image1");
    buys(31);
    list(TradeMallListAck(), {38, 30, 32, 33, 34, 35, 36, 37, 31});
    EXPECT_EQ(Part("GameMall", "PageEdit").GetTextM(), "2 / 2") << "he sees it";
    buys(31);
    list(TradeMallListAck(), {30, 32});
    buys(0); // it isn't sold any more
    Press("GameMall", "SortImage0");
    list(TradeMallChartsAck(), {41, 40});
    buys(40);
}

TEST_F(Trade, ADialogBuysOnlyWhatItWasOpenedForLast)
{
    GUIFormManager::Instance().ShowClass<GameMall>();
    MALL_ITEM_INFO good;
    good.item_id = 2;
    good.num = 50;
    GUIFormManager::Instance().GetClass<GameMall>()->ShowBulkBuyWnd(good);
    Pass();
    sent.Take();
    CheckScripts({{"Bought = '' "
                   "function BuyPotion() Bought = Bought .. 'potion' end "
                   "function BuySword() Bought = Bought .. 'sword' end "
                   "CL:ShowBulkBuyWnd('potion', 1, 5, 'BuyPotion') "
                   "UI:Lua_ShowBulkBuyWnd('sword', 1, 5, 'BuySword') return 1",
                   "1"}});
    Pass();
    Press("GameMallBulkBuy", "Purchase");
    EXPECT_THAT(sent.Take(), IsEmpty());
    CheckScripts({{"Bought", "sword"}});
}

TEST_F(Trade, WhatEndsIsAskedForAnew)
{
    for (const uint16_t id : {1, 2, 3}) {
        VipshopDB row;
        row.Id = id;
        row.Index = id;
        row.Level = uint8_t(id);
        VipshopDBMgr::Instance().Add(id, row);
    }
    GUIFormManager::Instance().ShowClass<VipWnd>();
    Store().Forget(); // the line was cut, and the answer with it
    sent.Take();
    Pass();
    EXPECT_THAT(sent.Take(), ElementsAre("VipItemListReq"));
    VipItemListAck actions;
    actions.vip_level = 1;
    actions.items = {{1, 0, 0, 10}, {2, 2, 3, 20}, {3, 0, 0, 30}}; // the second for 3 seconds more
    TestTown::Tell(actions);
    Pass();
    sent.Take();
    const auto wait = [&](int seconds) {
        for (int i = 0; i < seconds * 10; ++i) {
            TimerManager::Instance().g_curTime += 60;
            Pass();
        }
    };
    wait(2);
    EXPECT_THAT(sent.Take(), IsEmpty());
    wait(4);
    EXPECT_THAT(sent.Take(), testing::Contains("VipItemListReq"));
    VipshopDBMgr::Instance().Clear();
}

} // namespace
