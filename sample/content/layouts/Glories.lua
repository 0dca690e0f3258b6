-- What there is to achieve, and what it brings.
local window = GUI:WndCreateWnd(LuaGlobal.AttachPartent, "Glories", 0, 0, 0)
Make.Panel(window, "成就", 680, 514)
GUI:WndSetIsESCClose(window, true)
GUI:WndRegistScriptEx(Make.Close(window, "Close", 638), 1003, "Make.CloseParent", "")
for row = 1, 6 do
    local y = 58 + (row - 1) * 72
    Make.Frame(window, "Row" .. row, 1900300030, 24, y, 632, 66)
    Make.Label(window, "Name" .. row, "", 42, y + 3, 440, Make.Gold)
    Make.Label(window, "Desc" .. row, "", 42, y + 32, 440)
    Make.Button(window, "Claim" .. row, "领取", 520, y + 18)
end
Glories.Show()
