-- A tip: paper behind its text, and below what can be done with the thing. Tips.Fit gives everything its place.
local tip = LuaGlobal.AttachPartent
Make.Frame(tip, "BackImage", 1900300000, 0, 0, Tips.Width, 200)
GUI:WndCreateWnd(tip, "ClipWnd", 0, 12, 12)
local actions = Tips.ActionsFor(TipParam)
for _, action in ipairs(actions) do
    local button = (#actions > 2 and Make.SmallButton or Make.Button)(tip, action[1], action[2], 0, 0)
    if action[3] then
        GUI:WndRegistScriptEx(button, 1003, action[3], TipParam.GUID)
    end
end
GUI:WndAddTimer(tip, 1, 1, "Tips.FitLater")
GUI:WndRegistScript(tip, 1022, "PlaceNotice") -- it closes
