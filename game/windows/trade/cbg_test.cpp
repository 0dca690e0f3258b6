// The treasure house: what is offered is what the player saw and said, and who may sell is asked first.
#include "game/gui/testing/open_box.h"
#include "game/gui/testing/window_looks.h"
#include "game/gui/testing/window_test.h"
#include "game/net/testing/sent_messages.h"
#include "game/roles/testing/test_town.h"

#include "common/cipher_keys.h"
#include "game/cells/wnd_item_ctrl.h"
#include "game/data/item_tables.h"
#include "game/gui/gui_form_manager.h"
#include "game/platform/urls_manager.h"
#include "game/player/player_self.h"
#include "game/stores/game_item_data.h"
#include "game/stores/gui_data_manager.h"
#include "game/util/files/path_utility.h"
#include "game/windows/trade/cbg_dealer_wnd.h"
#include "game/windows/trade/cbg_market.h"
#include "sample/server/web_server.h"

#include <fmt/format.h>
#include <gmock/gmock.h>

namespace {

using namespace protocol;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

constexpr const char* kLook = R"lua(
    local top = LuaGlobal.AttachPartent
    local function panel(parent, name) return GUI:WndCreateWnd(parent, name, 0, 0, 0) end
    local function edits(parent, names)
        for name in names:gmatch("%S+") do GUI:EditCreate(parent, name, 0, 0, 100, 20) end
    end
    local function buttons(parent, names)
        for name in names:gmatch("%S+") do GUI:ButtonCreate(parent, name, 0, 0, 30) end
    end
    buttons(top, "SellBtn RoleSellBtn MyTradeBtn RecordBtn SellRoleBtn ChangeBtn UpBtn DownBtn ConfirmSellRoleBtn")
    edits(top, "PageEdit ColTitle5 ColTitle6 ColTitle10 ColTitle11")
    for row = 1, 5 do
        buttons(top, "OperateBtn" .. row .. " ItemBkImg" .. row)
        edits(top, "ItemName" .. row .. " ItemPrice" .. row .. " PlayerName" .. row .. " SEdit" .. row ..
            " Buy_PlayerName" .. row)
        GUI:ItemCtrlCreate(top, "Item" .. row, 0, 0, 60, 50, 50)
    end
    for _, name in ipairs({ "BottomBuyWnd", "BottomRecordWnd" }) do
        edits(panel(top, name), "BB_KeyNameEdit BB_KeyNameEdit2")
        buttons(GUI:WndFindChildM(top, name), "BB_SearchBtn")
    end
    local mine = panel(top, "BottomMineWnd")
    GUI:ItemCtrlCreate(mine, "BM_Item", 0, 0, 0, 50, 50)
    edits(mine, "BM_PriceEdit BM_ItemCountEdit BM_CanGetPrice")
    buttons(mine, "BM_SellBtn")
    edits(panel(top, "AroundImage7"), "Price")
    local verify = panel(panel(top, "VerifyWnd"), "VerifyWndBG")
    edits(verify, "PhoneNumber title2 VerifyCode ID_number SendCode")
    buttons(verify, "SubmitBtn")
    GUI:WndRegistScriptEx(GUI:WndFindChildM(top, "ChangeBtn"), 1002, "ShowSelling", "x")
    function ShowSelling(_, _, _, _, param) shown = (shown or "") .. param end
)lua";

constexpr const char* kMarketLooks[] = {"VeltorBaoku"};

class TreasureHouseTest : public testing::Test {
protected:
    static constexpr uint64_t kSword = 100001;

    TreasureHouseTest()
    {
        EXPECT_EQ(common::CipherKeys::Load("sample/content/settings/ciphers.cfg"), "");
        m_windows.Open();
        HandleTreasureHouseMessages();
        ItemDB row;
        row.Id = 1;
        row.Name = "剑";
        row.Icon = 1000;
        ItemDBMgr::Instance().Add(u16(1), row);
        GameStatus::Instance().m_IsEnterMap = true;
        GameStatus::Instance().m_ServerVersion = 2;
        CBGRules::The() = {};
        Self().m_RoleProperty.Property[role_level] = 10;
        TimerManager::Instance().g_curTime += 100'000;
        for (const auto& [guid, amount] : {std::pair(kSword, 3), {kSword + 1, 1}})
            GameItemData::Instance().AddItem(Thing(guid, amount));
        m_web.Handle("/api/services/app/Session/ZftSignPreCheck",
                     [this](const sample::WebQuery&) { return sample::WebAnswer{200, m_signing}; });
        UrlsManager::Instance().Apply(fmt::format(
            R"(<info><item key="cbgapi" value="{0}"/><item key="cbgh5" value="{0}"/></info>)", m_web.Address()));
    }
    ~TreasureHouseTest() override
    {
        GUIFormManager::Instance().CloseClass<CBGDealerWnd>();
        Pass();
        GameItemData::Instance().Forget();
        GUIDataManager::Instance().Forget();
        GameStatus::Instance().m_IsEnterMap = false;
        GameStatus::Instance().m_ServerVersion = 0;
        ItemDBMgr::Instance().Clear();
    }

    static PlayerSelf& Self() { return *PlayerSelf::Get(); }
    static ITEM_INFO_64 Thing(uint64_t guid, int amount = 1, u16 id = 1)
    {
        ITEM_INFO_64 thing;
        thing.guid = guid;
        thing.id = id;
        thing.role = TestTown::kSelf;
        thing.site = u16(guid - 100000 + kBagSlots.first);
        thing.amount = u16(amount);
        return thing;
    }
    void Pass(int passes = 4)
    {
        for (int i = 0; i < passes; ++i) {
            GameItemData::Instance().UpdataItemToUI();
            TimerManager::Instance().g_curTime += 40;
            m_windows.UpDatedataM();
            m_windows.RenderM();
        }
    }
    RDWndBase& Open()
    {
        TestTown::Tell(CBGOpenStatusAck{3, {}});
        TestTown::Tell(CBGQueryConfigAck{R"({"CbgErrCode":0})"});
        Pass();
        sent.Take();
        return *GUIFormManager::Instance().GetClass<CBGDealerWnd>();
    }
    std::string TextOf(const char* path) { return Window()->GetChildM(path)->GetTextM(); }
    RDWndBase* Window() { return GUIFormManager::Instance().GetClass<CBGDealerWnd>(); }
    void Press(const char* path)
    {
        OpenBox::Close();
        const auto player = m_windows.HearPlayer();
        for (const int event : {mouse_lbUp, mouse_lbClick})
            Window()->GetChildM(path)->RaiseEventM(event);
        Pass();
    }
    void PutIn(uint64_t guid)
    {
        ItemGUIDataCL slot;
        slot.ItemGUID = guid;
        slot.ItemID = 1;
        slot.ImageID = 1000;
        slot.ItemCount = guid == kSword ? 3 : 1;
        dynamic_cast<RDWndItemCtrl&>(*Window()->GetChildM("BottomMineWnd\\BM_Item")).SetItemInfoData(slot);
        Pass();
    }

    const WindowLooks m_looks{kLook, kMarketLooks};
    const TestTown m_town;
    TestWindows m_windows;
    SentMessages sent;
    sample::WebServer m_web;
    std::string m_signing;
};

TEST_F(TreasureHouseTest, OpensWhenTheMarketDoes)
{
    const auto config = [&](const char* text) {
        TestTown::Tell(CBGQueryConfigAck{text});
        return OpenBox::Read();
    };
    TestTown::Tell(CBGOpenStatusAck{0, {}});
    EXPECT_EQ(OpenBox::Read(), "宝库未开启");
    EXPECT_THAT(sent.Take(), IsEmpty());
    TestTown::Tell(CBGOpenStatusAck{1, {}});
    EXPECT_THAT(sent.Take(), ElementsAre(HasSubstr("CBGQueryConfigReq")));
    EXPECT_EQ(config(R"({"TestEndTime":"99999999999"})"), "正式开区后才可使用宝库功能");
    EXPECT_EQ(config(R"({"TestEndTime":"0","CbgErrCode":-1,"CbgErrMsg":"维护中"})"), "维护中");
    EXPECT_EQ(config("{}"), "维护中") << "as it was";
    EXPECT_FALSE(Window());
    EXPECT_EQ(config(R"({"CbgErrCode":0})"), "");
    ASSERT_TRUE(Window());
    EXPECT_TRUE(Window()->FindChildM("SellBtn")->GetVisibleM());
    EXPECT_FALSE(Window()->FindChildM("SellRoleBtn")->GetVisibleM()) << "things only";
}

TEST_F(TreasureHouseTest, ListsPageAndFilter)
{
    Open();
    Window()->GetChildM("BottomBuyWnd\\BB_KeyNameEdit")->SetTextM("剑");
    Window()->GetChildM("BottomBuyWnd\\BB_KeyNameEdit2")->SetTextM("abc");
    Press("SellBtn");
    EXPECT_THAT(sent.Take(), ElementsAre(AllOf(HasSubstr("start=0 count=5"), HasSubstr("剑"), HasSubstr("item_id=0"))));
    CangBaoGeSellItemListAck64 ack;
    ack.total = 12;
    for (int i = 0; i < 7; ++i)
        ack.items.push_back({"t", u32(i + 1), "桨声", 12345, 0, Thing(200000u + u64(i), 2, i == 1 ? 99 : 1)});
    TestTown::Tell(ack);
    EXPECT_EQ(TextOf("PageEdit"), "1/3");
    EXPECT_EQ(TextOf("ItemName1") + TextOf("ItemPrice1") + TextOf("SEdit5"), "剑123.45元5");
    EXPECT_EQ(TextOf("ItemName2"), "") << "nobody knows what it is";
    for (int i = 0; i < 4; ++i)
        Press("DownBtn");
    EXPECT_EQ(sent.Take().size(), 2u) << "there are three pages";
    ack.items.resize(2);
    TestTown::Tell(ack);
    EXPECT_FALSE(Window()->FindChildM("ItemName3")->GetVisibleM());
    Press("RecordBtn");
    EXPECT_THAT(sent.Take(), ElementsAre(AllOf(HasSubstr("CangBaogeSoldListReq2"), HasSubstr("start=1 "))));
    TestTown::Tell(ack);
    EXPECT_FALSE(Window()->FindChildM("ItemName1")->GetVisibleM()) << "that page isn't looked at";
}

TEST_F(TreasureHouseTest, ASecondTapDoesNotTakeTheNextThingDown)
{
    constexpr int kHalfASecond = 13;
    Open();
    Press("MyTradeBtn");
    const auto list = [](const std::vector<std::string>& orders) {
        CangBaoGeMineAck64 ack;
        ack.total = u32(orders.size());
        for (const std::string& order : orders)
            ack.trade.push_back({order, 1, "桨声", 12345, 0, Thing(200000)});
        TestTown::Tell(ack);
    };
    list({"first", "second"});
    Pass(kHalfASecond);
    sent.Take();
    Press("OperateBtn1");
    EXPECT_THAT(sent.Take(), ElementsAre(HasSubstr("first")));
    Pass(4 * kHalfASecond); // a slow line
    list({"second"});
    Press("OperateBtn1");
    EXPECT_THAT(sent.Take(), IsEmpty());
    Pass(kHalfASecond);
    Press("OperateBtn1");
    EXPECT_THAT(sent.Take(), ElementsAre(HasSubstr("second")));
    TestTown::Tell(CangBaoGeEventNtf{.type = 1, .result = 0});
    EXPECT_THAT(sent.Take(), ElementsAre(HasSubstr("CangBaoGeMineReq")));
    list({"second"});
    EXPECT_TRUE(Window()->GetChildM("OperateBtn1")->GetEnableM()) << "it wasn't taken down";
    Press("OperateBtn1");
    sent.Take();
    GameItemData::Instance().Forget(); // the line was cut
    Pass();
    EXPECT_THAT(sent.Take(), ElementsAre(HasSubstr("CangBaoGeMineReq")));
    list({"second"});
    EXPECT_TRUE(Window()->GetChildM("OperateBtn1")->GetEnableM()) << "nobody knows of it";
}

TEST_F(TreasureHouseTest, OnlyWhatWasAskedForGoesOnSale)
{
    Open();
    Press("MyTradeBtn");
    sent.Take();
    const auto sell = [&](const char* price) {
        Window()->GetChildM("BottomMineWnd\\BM_PriceEdit")->SetTextM(price);
        TimerManager::Instance().g_curTime += 5000;
        Press("BottomMineWnd\\BM_SellBtn");
        return sent.Take();
    };
    EXPECT_THAT(sell("10"), IsEmpty()) << "nothing lies there";
    PutIn(kSword);
    EXPECT_EQ(TextOf("BottomMineWnd\\BM_ItemCountEdit"), "3");
    EXPECT_THAT(sell(""), IsEmpty());
    EXPECT_EQ(OpenBox::Text(), "请输入上架价格");
    EXPECT_THAT(sell("10.5"),
                ElementsAre(AllOf(HasSubstr("item_guid=100001 item_price=1050 item_count=3"), HasSubstr("tips_url"))));
    EXPECT_EQ(TextOf("BottomMineWnd\\BM_CanGetPrice"), "预计手续费:1.05元  预计收益:9.45元");
    Press("BottomMineWnd\\BM_SellBtn");
    EXPECT_THAT(sent.Take(), IsEmpty()) << "too soon";
    OpenBox::Close();
    Window()->GetChildM("BottomMineWnd\\BM_PriceEdit")->SetTextM("3万");
    EXPECT_EQ(OpenBox::Read(), "价格请用数字写全，单位是元");
    for (const auto& [typed, read] : {std::pair("30,000", "30000"),
                                      {"10.505", "10.50"},
                                      {"60000", "50000"},
                                      {"99999999999", "50000"},
                                      {"万", ""}}) {
        Window()->GetChildM("BottomMineWnd\\BM_PriceEdit")->SetTextM(typed);
        EXPECT_EQ(TextOf("BottomMineWnd\\BM_PriceEdit"), read) << typed;
    }
    EXPECT_EQ(OpenBox::Text(), "上架价格不可超过50000元");
    Self().m_RoleProperty.Property[role_level] = 9;
    EXPECT_THAT(sell("10"), IsEmpty());
    EXPECT_EQ(OpenBox::Text(), "等级不足10级不可上架");
}

TEST_F(TreasureHouseTest, ARoleIsSoldForTheCheckedPriceByItsOwner)
{
    Open();
    Press("SellRoleBtn");
    sent.Take();
    GetCurrentLoginInfosAck who;
    who.success = 1;
    who.phoneNumber = "138";
    who.idCardNumber = "11010119900307123X";
    TestTown::Tell(who);
    Window()->GetChildM("AroundImage7\\Price")->SetTextM("21474837");
    Press("ConfirmSellRoleBtn");
    EXPECT_EQ(sent.Take().size(), 1u) << "no field holds it";
    Window()->GetChildM("AroundImage7\\Price")->SetTextM("60");
    Press("ConfirmSellRoleBtn");
    GameItemData::Instance().Forget(); // the line was cut: that price is never checked
    Pass();
    sent.Take();
    Window()->GetChildM("AroundImage7\\Price")->SetTextM("50,000");
    Press("ConfirmSellRoleBtn");
    EXPECT_THAT(sent.Take(), testing::Contains(HasSubstr("RoleOnPreCheckReq price=5000000")));
    TestTown::Tell(RoleOnPreCheckAck());
    EXPECT_TRUE(Window()->FindChildM("VerifyWnd")->GetVisibleM());
    const auto submit = [&](const char* number) {
        Window()->GetChildM("VerifyWnd\\VerifyWndBG\\VerifyCode")->SetTextM("246810");
        Window()->GetChildM("VerifyWnd\\VerifyWndBG\\ID_number")->SetTextM(number);
        Press("VerifyWnd\\VerifyWndBG\\SubmitBtn");
        return sent.Take().size();
    };
    EXPECT_EQ(submit("07124X"), 0u);
    EXPECT_EQ(submit("07123x"), 1u);
    CheckVerifyCodeAck good;
    good.success = good.result = 1;
    TestTown::Tell(good);
    Window()->GetChildM("AroundImage7\\Price")->SetTextM("1"); // nobody has checked that
    EXPECT_EQ(OpenBox::Text(), "确认上架当前角色？售价50000元");
    OpenBox::Ok();
    EXPECT_THAT(sent.Take(), ElementsAre(HasSubstr("price=5000000")));
}

TEST_F(TreasureHouseTest, SellersSignFirst)
{
    Open();
    const auto press = [&](const std::string& answer) {
        m_signing = answer;
        Press("ChangeBtn");
        TestTown::Pass(400);
        Pass();
        return OpenBox::Text();
    };
    const auto prompt = [](int type) {
        return fmt::format(R"({{"code":0,"data":{{"isNeedPrompt":true,"promptType":{},"promptText":"签"}}}})", type);
    };
    EXPECT_EQ(press(R"({"code":5,"message":"歇业"})"), "歇业");
    EXPECT_EQ(press("x"), "内部错误，请联系管理员。");
    press(prompt(2));
    OpenBox::Ok();
    EXPECT_THAT(sent.Take(), ElementsAre(HasSubstr("ZFT_WITHDRAWAL_SIGN")));
    press(prompt(1));
    OpenBox::Cancel();
    EXPECT_THAT(sent.Take(), ElementsAre(HasSubstr("ZFT_WITHDRAWAL_SIGN")));
    EXPECT_EQ(LuaState::GetVar<std::string>("shown"), "");
    press(R"({"code":0,"data":{"isNeedPrompt":false}})");
    EXPECT_EQ(LuaState::GetVar<std::string>("shown"), "x");
    Press("ChangeBtn"); // without asking again
    EXPECT_EQ(LuaState::GetVar<std::string>("shown"), "xx");
}

} // namespace
