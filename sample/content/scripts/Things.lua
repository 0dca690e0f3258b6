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
