-- The player's things: openers in the upper right corner, and what he wears.
LuaGlobal.PackItemCanDrag = true

CL:SetQualityImageData("green", 1904600001, 0)
CL:SetQualityImageData("blue", 1904600002, 0)
CL:SetQualityImageData("purple", 1904600003, 0)
CL:SetQualityImageData("orange", 1904600004, 0)

Things = {}

local Openers = { { "OpenPackage", "行囊", "包裹" }, { "OpenWorn", "身上", "Worn" }, { "OpenWareHouse", "库房", "仓库" },
    { "OpenShelves", "大库房", "高级仓库" }, { "OpenTalk", "说书人", "" } }

function Things.ShowOpeners()
    UI:Lua_GetScreenSize()
    for i, opener in ipairs(Openers) do
        local button = Make.Button(0, opener[1], opener[2], 320 + (i - 1) * 126, 6)
        GUI:WndRegistScriptEx(button, 1003, "Things.Open", opener[3])
    end
end
Listen(LUA_EVENT_ONLOGIN, Things.ShowOpeners)

function Things.Open(_, _, _, _, name)
    if name == "" then
        Talk.Storyteller()
    elseif name ~= "Worn" then
        UI:Lua_OpenGameFormDlg(name, -1, -1)
    elseif GUI:WndFindWindow(0, "Worn") == 0 then
        UI:Lua_GenForm("Worn")
    end
end

-- The places of what is worn, by their numbers on the server.
Things.Worn = { { 1, "兵器" }, { 2, "头盔" }, { 5, "衣甲" }, { 7, "鞋靴" }, { 3, "左腕" }, { 4, "右腕" }, { 10, "左指" },
    { 11, "右指" }, { 9, "项链" }, { 16, "坐骑" } }

function Things.ShowWorn()
    local window = GUI:WndFindWindow(0, "Worn")
    if window == 0 then
        return
    end
    for _, place in ipairs(Things.Worn) do
        GUI:ItemCtrlSetGUIData(GUI:WndFindChildM(window, "Worn" .. place[1]), CL:GetEquimentItemDataPart(place[1]))
    end
end
Listen(LUA_EVENT_ONEQUIPMENT, Things.ShowWorn)
Listen(LUA_EVENT_OFFEQUIPMENT, Things.ShowWorn)

-- What is tapped in the bag goes to such a window while one is open.
local Takers = { "WareHouse", "AdvWareHouse", "FixSellItemGUI", "GameStall", "ItemExchange", "DelegateSell",
    "EquimentEnhance", "EquimentEnhance2", "EnhanceChange", "EnhanceTransfer", "EquimentIdentify", "HorseIdentify",
    "HorseRestore", "CBGDealerWnd" }
function Things.HasTaker()
    for _, name in ipairs(Takers) do
        if GUI:WndFindWindow(0, name) ~= 0 then
            return true
        end
    end
    return false
end
