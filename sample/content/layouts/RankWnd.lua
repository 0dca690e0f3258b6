-- The top lists: which one, on the left.
local window = LuaGlobal.AttachPartent
Make.Panel(window, "排行榜", 860, 640)
Make.Close(window, "BTN_CLOSE", 818)
-- Where the first group and its first list stand, the others follow.
for _, group in ipairs({ { "BTN_LEVEL", "等级" }, { "BTN_BEAUTY", "魅力" } }) do
    Make.Button(window, group[1], group[2], 28, 62)
end
for _, list in ipairs({ { "BTN_LEVEL_TOTAL", "全部" }, { "BTN_LEVEL_WAR", "战士" }, { "BTN_LEVEL_MAG", "法师" },
    { "BTN_LEVEL_TAO", "道士" }, { "BTN_LEVEL_ARCHER", "弓箭手" }, { "BTN_BEAUTY_TOTAL", "全部" }, { "BTN_BEAUTY_MALE", "男" },
    { "BTN_BEAUTY_FEMALE", "女" } }) do
    Make.SmallButton(window, list[1], list[2], 46, 116)
end
Make.Frame(window, "Inset", 1900300030, 176, 46, 662, 526)
local columns = { 10, 66, 216, 286, 368, 444, 640 }
for i, title in ipairs({ "名次", "姓名", "等级", "职业", "性别", "家族" }) do
    Make.Label(window, "Title" .. i, title, 188 + columns[i], 54, 70, Make.Gold)
end
local list = Make.List(window, "RANK_LIST", 188, 88, 640, 480)
Make.Columns(list, columns)
Make.Empty(list, "还没有人上榜。")
Make.Caption(window, "EDIT_MYRANK", "", 300, 590, 400, Make.Gold)
