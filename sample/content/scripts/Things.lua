-- The player's things.
LuaGlobal.PackItemCanDrag = true

CL:SetQualityImageData("green", 1904600001, 0)
CL:SetQualityImageData("blue", 1904600002, 0)
CL:SetQualityImageData("purple", 1904600003, 0)
CL:SetQualityImageData("orange", 1904600004, 0)

Things = Things or {}

function Things.Open(_, _, _, _, name)
    UI:Lua_OpenGameFormDlg(name, -1, -1)
end

-- Beside whatever takes things from it.
function Things.OpenBag()
    Things.Open(0, 0, 0, 0, "包裹")
end

-- What is tapped in the bag goes to such a window while one is open.
local Takers = { "WareHouse", "AdvWareHouse", "FixSellItemGUI", "GameStall", "ItemExchange", "DelegateSell",
    "EquimentEnhance", "EquimentEnhance2", "EnhanceChange", "EnhanceTransfer", "EquimentIdentify", "HorseIdentify",
    "HorseRestore", "CBGDealerWnd", "HeroPackage" }
function Things.HasTaker()
    for _, name in ipairs(Takers) do
        if GUI:WndFindWindow(0, name) ~= 0 then
            return true
        end
    end
    return false
end

-- One picture of each sheet that windows are drawn from. Nobody sees them, but the sheets are there before a window is.
local Sheets = { 1861000001, 1900100100, 1900300000, 1901300008, 1903700015, 1904600000, 1931800008, 1931950000, 1942000008 }
for thing = 1856000000, 1856000210, 10 do
    table.insert(Sheets, thing)
end
Listen(LUA_EVENT_INITMAININTERFACE, function()
    local main = GUI:WndFindWindow(0, "GameMainInterface")
    for i, picture in ipairs(Sheets) do
        GUI:WndSetVisible(GUI:ImageCreate(main, "Sheet" .. i, picture, 0, 0), false)
    end
end)
