-- Titles on the left, and beside them what the chosen one is about.
local window = LuaGlobal.AttachPartent
GUI:WndSetPosM(window, 0, 92)
local list = GUI:WndCreateScrollWnd(window, "titleList", 28, 4, 200, 470)
for i = 1, 8 do
    GUI:WndSetVisible(Make.Option(list, "TitleBtn" .. i, "", 20, 9 + (i - 1) * Make.Row), false)
end
Make.Label(window, "Worn", "现在佩戴", 250, 8, 90)
Make.Label(window, "CurTitleEdit", "", 346, 8, 200, Make.Gold)
Make.Frame(window, "DescFrame", 1900300030, 246, 50, 312, 240)
GUI:RichEditAppendString(Make.Text(window, "CurTitleDescRE", 262, 66, 280, 210), "点左边的一个称号，看看它。")
Make.Button(window, "ShowTitle", "佩戴", 262, 316)
Make.Button(window, "HideTitle", "摘下", 422, 316)
