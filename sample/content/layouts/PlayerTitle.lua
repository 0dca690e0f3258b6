-- Titles on the left, and beside them what the chosen one is about.
local window = LuaGlobal.AttachPartent
GUI:WndSetPosM(window, 0, 96)
local list = GUI:WndCreateWnd(window, "titleList", 0, 28, 8)
GUI:WndSetSizeM(list, 200, 400)
for i = 1, 8 do
    local button = Make.Button(list, "TitleBtn" .. i, "", 0, (i - 1) * 48)
    GUI:WndSetVisible(button, false)
end
Make.Caption(window, "Worn", "现在佩戴", 250, 8, 110)
Make.Caption(window, "CurTitleEdit", "", 360, 8, 190, Make.Gold)
Make.Frame(window, "DescFrame", 1900300030, 246, 50, 312, 220)
Make.Text(window, "CurTitleDescRE", 262, 66, 280, 190)
Make.Button(window, "ShowTitle", "佩戴", 262, 290)
Make.Button(window, "HideTitle", "摘下", 412, 290)
