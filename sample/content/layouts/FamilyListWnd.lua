-- The families that one can join. Or one founds another.
local window = LuaGlobal.AttachPartent
local list = Family.Rows(window, "FamilyLB", 500, { { "ApplyBtn", "申请", 126 } })
GUI:WndSetSizeM(list, 338, 500) -- up to the buttons
Make.Empty(list, "还没有家族。\n点“立家族”，做第一位族长。")
GUI:WndSetTextM(GUI:WndFindChildM(window, "Title"), "家族名册")
for column, name in ipairs({ "家族", "族长" }) do
    local x = column * 166 - 138
    GUI:ImageCreate(window, "LBSplit" .. column - 1, 0, x, 50)
    Make.Caption(window, "Head" .. column, name, x, 16, 166, Make.Gold)
end
Make.Label(window, "NumberTitle", "共", 372, 16, 24)
Make.Label(window, "NumEdit", "", 398, 16, 50, Make.Gold)
GUI:WndRegistScriptEx(Make.Button(window, "Found", "立家族", 356, 582), 1003, "Family.Ask", "found")
