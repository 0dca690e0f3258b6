-- One map whole, and beside it the list of where one can go.
local window = LuaGlobal.AttachPartent
local width, height = 1010, 640
Make.Panel(window, "", width, height)
Make.Caption(window, "MapNameEdit", "", (width - 300) / 2, -9, 300, Make.Gold)
GUI:WndSetIsESCClose(window, true)
local map = GUI:ImageCreate(window, "BigMapCtrl", 0, 26, 40)
GUI:WndSetSizeM(map, 690, 520)

local column = 736
local function Tab(id, text, x)
    local tab = GUI:ButtonCreate(window, id, 1904600010, x, 40)
    GUI:WndSetTextM(tab, text)
    GUI:WndSetTextColorM(tab, Make.Warm)
end
Tab("NPCFilterBtn", "去处", column)
Tab("NearbyPlayerFilterBtn", "附近", column + 124)
Make.Frame(window, "ListFrame", 1900300030, column, 86, 250, 474)
local list = GUI:ListBoxCreate(window, "MonsNPCNearbyPlayerLB", column + 12, 96, 226, 454)
GUI:ListBoxSetOffsetY(list, 10)

for i, switch in ipairs({ { "SafeCB", "安全区" }, { "StallCB", "摆摊区" }, { "ReliveCB", "复活区" } }) do
    Make.Check(window, switch[1], switch[2], 30 + (i - 1) * 120, 576)
end
Make.Caption(window, "MousePosEdit", "", 400, 574, 120)
Make.Caption(window, "RolePosEdit", "", 560, 574, 150, Make.Gold)
Make.Button(window, "WorldMapBtn", "世界地图", column, 572)
local close = Make.Close(window, "CloseBtn", width - 42)
