-- The mall: eight goods to a page, what sells best beside them.
local window = LuaGlobal.AttachPartent
Make.Panel(window, "商城", 1060, 640)
Make.Close(window, "Close", 1018)
for i, name in ipairs({ "好物", "绑元", "积分" }) do
    Make.Tab(window, "Tab" .. i - 1, name, i * 104 - 80, 38)
end

local function Good(prefix, i, x, y, width)
    local back = GUI:ImageCreate(window, prefix .. "Image" .. i, 1931800020, x, y)
    GUI:ImageSetFitSize(back, true)
    GUI:WndSetSizeM(back, width, 92)
    GUI:ItemCtrlCreate(window, prefix .. "Item" .. i, 1904600000, x + 10, y + 14, 64, 64)
    Make.Label(window, prefix .. "Name" .. i, "", x + 86, y + 4, width - 94)
    Make.Text(window, prefix .. "Price" .. i, x + 86, y + 34, width - 94, 26)
    Make.Text(window, prefix .. "NowPrice" .. i, x + 86, y + 60, width - 94, 26)
end
for i = 0, 7 do
    Good("", i, 24 + i % 2 * 304, 76 + math.floor(i / 2) * 98, 296)
end
Make.Label(window, "ChartTitle", "卖得最好", 650, 38, 300, Make.Gold)
for i = 0, 4 do
    Good("Sort", i, 650, 76 + i * 98, 386)
end
Make.Text(window, "DetailText", 30, 474, 590, 84)
Make.Button(window, "Left", "上一页", 24, 584)
Make.Caption(window, "PageEdit", "", 148, 584, 80)
Make.Button(window, "Right", "下一页", 232, 584)
Make.Button(window, "Buy", "买下", 496, 584)
for i, purse in ipairs({ { "YuanBao", "元宝" }, { "BindYuanBao", "绑元" }, { "JiFen", "积分" } }) do
    Make.Label(window, purse[1] .. "Title", purse[2], 654 + (i - 1) * 130, 584, 44)
    Make.Label(window, purse[1], "", 700 + (i - 1) * 130, 584, 80, Make.Gold)
end
