-- The player's things: openers in the upper right corner.
LuaGlobal.PackItemCanDrag = true

CL:SetQualityImageData("green", 1904600001, 0)
CL:SetQualityImageData("blue", 1904600002, 0)
CL:SetQualityImageData("purple", 1904600003, 0)
CL:SetQualityImageData("orange", 1904600004, 0)

Things = {}

local Openers = { { "OpenPackage", "行囊", "包裹" }, { "OpenWorn", "身上", "人物面板" }, { "OpenWareHouse", "库房", "仓库" },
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
    else
        UI:Lua_OpenGameFormDlg(name, -1, -1)
    end
end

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
