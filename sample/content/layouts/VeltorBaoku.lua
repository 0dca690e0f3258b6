-- The treasure house: what is for sale, what was sold, and the player's own things and role. The game fills the rows.
local window = LuaGlobal.AttachPartent
Make.Panel(window, "宝库", 1100, 640)
Make.Close(window, "CloseBtn", 1058)

local Pages = { { "SellBtn", "宝贝", "BottomBuyWnd" }, { "RoleSellBtn", "角色", "BottomBuyWnd" },
    { "MyTradeBtn", "我的宝贝", "BottomMineWnd" }, { "RecordBtn", "卖出的", "BottomRecordWnd" },
    { "SellRoleBtn", "卖角色", "AroundImage7" } }
for i, page in ipairs(Pages) do
    Make.Tab(window, page[1], page[2], 24 + (i - 1) * 100, 40)
    GUI:WndRegistScriptEx(GUI:WndFindChildM(window, page[1]), 1003, "House.Show", page[3])
end
Make.Tab(window, "ChangeBtn", "我要卖", 540, 40)
GUI:WndRegistScriptEx(GUI:WndFindChildM(window, "ChangeBtn"), 1002, "House.Sell", "")
Make.Caption(window, "showinfo", "卖家付一成手续费", 780, 40, 230)

Make.Frame(window, "Body", 1900300030, 20, 70, 690, 430)
for i, title in ipairs({ "", "名字", "售价", "卖家", "编号" }) do
    Make.Caption(window, "ColTitle" .. i, title, ({ 40, 110, 290, 400, 520 })[i], 76, 100, Make.Gold)
end
for i, notice in pairs({ [6] = "这里还没有东西。", [10] = "你还没有上架的东西。", [11] = "还没有卖出过东西。" }) do
    GUI:WndSetVisible(Make.Caption(window, "ColTitle" .. i, notice, 40, 260, 640), false)
end
for row = 1, 5 do
    local y = 38 + row * 74
    local back = GUI:ImageCreate(window, "ItemBkImg" .. row, 1931800020, 30, y)
    GUI:ImageSetFitSize(back, true)
    GUI:WndSetSizeM(back, 670, 70)
    GUI:ItemCtrlCreate(window, "Item" .. row, 1904600000, 36, y + 3, 64, 64)
    for i, name in ipairs({ "ItemName", "ItemPrice", "PlayerName", "SEdit" }) do
        Make.Caption(window, name .. row, "", ({ 110, 290, 400, 520 })[i], y + 20, ({ 170, 100, 110, 60 })[i],
            i == 2 and Make.Gold or Make.Ink)
    end
    Make.Caption(window, "Buy_PlayerName" .. row, "", 400, y + 20, 110) -- then nobody sells it any more
    Make.Button(window, "OperateBtn" .. row, "", 578, y + 20)
end
Make.Button(window, "UpBtn", "上一页", 200, 506)
Make.Caption(window, "PageEdit", "", 330, 506, 70)
Make.Button(window, "DownBtn", "下一页", 406, 506)

-- Whoever is tapped can be bought, or looked at more closely.
local menu = GUI:WndCreateWnd(window, "menu", 0, 420, 240)
GUI:WndSetSizeM(menu, 160, 136)
Make.Frame(menu, "Frame", 1900300000, 0, 0, 160, 136)
Make.Button(menu, "BuyBtn", "购买", 20, 25)
Make.Button(menu, "DetailBtn", "看看", 20, 25 + Make.Row)
GUI:WndSetVisible(menu, false)

local function Panel(name, x, y, width, height)
    local panel = GUI:WndCreateWnd(window, name, 0, x, y)
    GUI:WndSetSizeM(panel, width, height)
    return panel
end
for _, name in ipairs({ "BottomBuyWnd", "BottomRecordWnd" }) do
    local panel = Panel(name, 20, 562, 690, 60)
    Make.Caption(panel, "NameTitle", "名字", 10, 14, 50)
    Make.Field(panel, "BB_KeyNameEdit", 70, 14, 140)
    Make.Caption(panel, "NumberTitle", "编号", 226, 14, 50)
    Make.Field(panel, "BB_KeyNameEdit2", 286, 14, 90, 9)
    Make.Button(panel, "BB_SearchBtn", "找", 400, 14)
    Make.OnEnter(panel, "BB_SearchBtn")
    Make.Button(panel, "BackBtn", "全部种类", 536, 14)
end

-- One of the player's things, with its price and its picture.
local mine = Panel("BottomMineWnd", 720, 70, 360, 260)
Make.Frame(mine, "Frame", 1900300030, 0, 0, 360, 260)
Make.OpenCell(GUI:ItemCtrlCreate(mine, "BM_Item", 1904600000, 20, 20, 64, 64))
Make.Caption(mine, "CountTitle", "数量", 96, 26, 60)
local count = Make.Field(mine, "BM_ItemCountEdit", 170, 26, 60)
Make.Caption(mine, "PriceTitle", "售价", 96, 82, 60)
Make.Field(mine, "BM_PriceEdit", 170, 82, 120, 8)
Make.Caption(mine, "BM_CanGetPrice", "", 6, 134, 348)
GUI:WndSetFontSize(GUI:WndFindChildM(mine, "BM_CanGetPrice"), 18)
Make.Button(mine, "Bag", "背包", 48, 196, "House.OpenBag")
Make.Button(mine, "BM_SellBtn", "上架", 192, 196)

local tip = Panel("ShowCapTipWnd", 260, 74, 420, 470)
Make.Frame(tip, "Frame", 1900300000, 0, 0, 420, 470)
Make.Caption(tip, "Title", "买家会看到这张图", 10, 10, 400, Make.Gold)
local scroll = GUI:WndCreateScrollWnd(tip, "ShowCapTipScrollWnd", 14, 46, 392, 360)
GUI:ImageCreate(scroll, "ShowCapTipImg", 0, 0, 0)
Make.Button(tip, "RefreshBtn", "重拍", 74, 418)
Make.Button(tip, "OkBtn", "就这样", 226, 418)

-- The role: its price first, then who the player is.
local role = Panel("AroundImage7", 720, 70, 360, 66)
Make.Frame(role, "Frame", 1900300030, 0, 0, 360, 66)
Make.Caption(role, "PriceTitle", "角色售价", 20, 18, 90)
Make.Field(role, "Price", 130, 18, 110, 9)
Make.Caption(role, "Unit", "元", 256, 18, 40)
Make.Button(window, "ConfirmSellRoleBtn", "确定售价", 820, 146)

local verify = Panel("VerifyWnd", 720, 200, 360, 300)
local inner = GUI:WndCreateWnd(verify, "VerifyWndBG", 0, 0, 0)
GUI:WndSetSizeM(inner, 360, 300)
Make.Frame(inner, "Frame", 1900300030, 0, 0, 360, 300)
Make.Caption(inner, "PhoneTitle", "手机", 10, 20, 50)
Make.Caption(inner, "PhoneNumber", "", 60, 20, 130)
local send = Make.Key(inner, "SendCode", 200, 11, 104)
GUI:WndSetTextM(send, "发验证码")
Make.Caption(inner, "CodeTitle", "验证码", 10, 80, 80)
Make.Field(inner, "VerifyCode", 110, 80, 120, 6)
Make.Caption(inner, "title2", "", 6, 130, 348)
GUI:WndSetFontSize(GUI:WndFindChildM(inner, "title2"), 18)
Make.Field(inner, "ID_number", 110, 180, 120, 8)
Make.Button(inner, "SubmitBtn", "提交", 100, 240)

-- What players ask.
local explain = Panel("CBGDealerExplain", 720, 70, 360, 470)
Make.Frame(explain, "Frame", 1900300030, 0, 0, 360, 470)
local pane = GUI:WndCreateScrollWnd(explain, "ScrollWnd", 10, 10, 340, 450)
Make.Text(pane, "RichEdit", 0, 0, 318, 2400)

House.window = window
House.Begin()
