-- What there is to achieve, and what it brings.
local window = GUI:WndCreateWnd(LuaGlobal.AttachPartent, "Glories", 0, 0, 0)
Make.Panel(window, "成就", 640, 460)
GUI:WndSetIsESCClose(window, true)
GUI:WndRegistScriptEx(Make.Close(window, "Close", 598), 1003, "Make.CloseParent", "")
for row = 1, 6 do
    local y = 44 + (row - 1) * 66
    Make.Frame(window, "Row" .. row, 1900300030, 24, y, 592, 58)
    Make.Caption(window, "Name" .. row, "", 36, y + 4, 420, Make.Gold, 24)
    Make.Caption(window, "Desc" .. row, "", 36, y + 28, 420, Make.Ink, 24)
    Make.Button(window, "Claim" .. row, "领取", 476, y + 8)
end
Glories.Show()
