-- The mall: eight goods to a page, what sells best beside them.
local window = LuaGlobal.AttachPartent
Make.Panel(window, "商城", 1060, 600)
Make.Close(window, "Close", 1018)
for i, name in ipairs({ "好物", "绑元", "积分" }) do
    Make.Tab(window, "Tab" .. i - 1, name, 24 + (i - 1) * 100, 40)
end

local function Good(prefix, i, x, y, width)
    local back = GUI:ImageCreate(window, prefix .. "Image" .. i, 1931800020, x, y)
    GUI:ImageSetFitSize(back, true)
    GUI:WndSetSizeM(back, width, 88)
    GUI:ItemCtrlCreate(window, prefix .. "Item" .. i, 1904600000, x + 10, y + 12, 64, 64)
    Make.Caption(window, prefix .. "Name" .. i, "", x + 84, y + 4, width - 94)
    Make.Text(window, prefix .. "Price" .. i, x + 84, y + 34, width - 94, 24)
    Make.Text(window, prefix .. "NowPrice" .. i, x + 84, y + 58, width - 94, 24)
end
for i = 0, 7 do
    Good("", i, 24 + i % 2 * 300, 76 + math.floor(i / 2) * 96, 290)
end
Make.Caption(window, "ChartTitle", "卖得最好", 650, 40, 300, Make.Gold)
for i = 0, 4 do
    Good("Sort", i, 650, 76 + i * 96, 386)
end
Make.Text(window, "DetailText", 30, 466, 590, 60)
Make.Button(window, "Left", "上一页", 120, 542)
Make.Caption(window, "PageEdit", "", 246, 542, 80)
Make.Button(window, "Right", "下一页", 332, 542)
Make.Button(window, "Buy", "买下", 480, 542)
for i, purse in ipairs({ { "YuanBao", "元宝" }, { "BindYuanBao", "绑元" }, { "JiFen", "积分" } }) do
    Make.Caption(window, purse[1] .. "Title", purse[2], 650 + (i - 1) * 130, 546, 50)
    Make.Caption(window, purse[1], "", 700 + (i - 1) * 130, 546, 70, Make.Gold)
end
