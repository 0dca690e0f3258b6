-- The top lists: which one, on the left.
local window = LuaGlobal.AttachPartent
Make.Panel(window, "排行榜", 820, 560)
Make.Close(window, "BTN_CLOSE", 778)
for _, group in ipairs({ { "BTN_LEVEL", "等级" }, { "BTN_BEAUTY", "魅力" } }) do
    Make.Button(window, group[1], group[2], 0, 0)
end
for _, list in ipairs({ { "BTN_LEVEL_TOTAL", "全部" }, { "BTN_LEVEL_WAR", "战士" }, { "BTN_LEVEL_MAG", "法师" },
    { "BTN_LEVEL_TAO", "道士" }, { "BTN_BEAUTY_TOTAL", "全部" }, { "BTN_BEAUTY_MALE", "男" }, { "BTN_BEAUTY_FEMALE", "女" } }) do
    Make.SmallButton(window, list[1], list[2], 0, 0)
end
Make.Frame(window, "Inset", 1900300030, 176, 46, 622, 446)
for i, title in ipairs({ "名次", "姓名", "等级", "职业", "性别", "行会" }) do
    Make.Caption(window, "Title" .. i, title, ({ 186, 246, 376, 446, 526, 606 })[i], 54, 70, Make.Gold)
end
local list = GUI:ListBoxCreate(window, "RANK_LIST", 190, 90, 596, 392)
GUI:ListBoxSetColumnNum(list, 7)
for column, x in ipairs({ 10, 60, 200, 262, 344, 420, 580 }) do
    GUI:ListBoxSetColumnPos(list, column - 1, x)
end
Make.Caption(window, "EDIT_MYRANK", "", 300, 504, 360, Make.Gold)
