-- One map whole, and beside it the list of where one can go.
local window = LuaGlobal.AttachPartent
local width, height = 1010, 640
Make.Panel(window, "", width, height)
Make.Words(window, "MapNameEdit", "", (width - 300) / 2, -19, 300, 30, 22, Make.Gold)
GUI:WndSetIsESCClose(window, true)
local map = GUI:ImageCreate(window, "BigMapCtrl", 0, 26, 40)
GUI:WndSetSizeM(map, 690, 520)

local column = 736
Make.Tab(window, "NPCFilterBtn", "去处", column, 58)
Make.Tab(window, "NearbyPlayerFilterBtn", "附近", column + 104, 58)
Make.Frame(window, "ListFrame", 1900300030, column, 88, 250, 472)
Make.List(window, "MonsNPCNearbyPlayerLB", column + 12, 96, 226, 456)

for i, switch in ipairs({ { "SafeCB", "安全区" }, { "StallCB", "摆摊区" }, { "ReliveCB", "复活区" } }) do
    Make.Check(window, switch[1], switch[2], 30 + (i - 1) * 130, 582)
end
Make.Caption(window, "MousePosEdit", "", 430, 582, 120)
Make.Caption(window, "RolePosEdit", "", 560, 582, 150, Make.Gold)
Make.Button(window, "WorldMapBtn", "世界地图", column + 65, 582)
Make.Close(window, "CloseBtn", width - 42)
