-- The forge: what can be made of what, and what it costs. The smith asks the same prices.
Forge = Forge or {}

EnhanceTypeStr = { { "攻击", 10 }, { "防御", 6 }, { "魔法", 12 }, { "道术", 14 }, { "生命", 3 } }
function GetEnhanceTypeStrByType(kind)
    for _, one in ipairs(EnhanceTypeStr) do
        if one[2] == kind then
            return one[1]
        end
    end
    return "无"
end

-- By the place where it is worn: weapons, helmets, clothes, shoes.
local All = { "攻击", "防御", "魔法", "道术", "生命" }
ItemCanEnhanceTypes = { { 1, All }, { 2, All }, { 4, All }, { 6, All } }

EquipmentEnhanceParam, EquipmentEnhanceParam2 = {}, {}
for level = 0, 11 do
    local chance = level < 5 and 100 or 90 - 8 * (level - 5)
    local cost = { stones = 1 + math.floor(level / 2), gold = 20 * (level + 1), chance = chance * 100 }
    EquipmentEnhanceParam[level + 1], EquipmentEnhanceParam2[level + 1] = cost, cost
end
local function Cost(level, part)
    return (EquipmentEnhanceParam[level + 1] or EquipmentEnhanceParam[#EquipmentEnhanceParam])[part]
end
function GetEquipmentEnhanceStoneByLevel(level) return Cost(level, "stones") end
function GetEquipmentEnhanceGoldByLevel(level) return Cost(level, "gold") end
GetEquipmentEnhance2StoneByLevel, GetEquipmentEnhance2GoldByLevel =
    GetEquipmentEnhanceStoneByLevel, GetEquipmentEnhanceGoldByLevel
function GetEquipmentEnhance2SuccessPctByLevel(level) return Cost(level, "chance") end
function GetXinyunPctAddByItemID(item) return item == 306 and 1000 or 0 end
function GetEquipmentEnhanceDesc() return "前五级一定成，再往上不成就退一级。放一颗幸运石，多一成把握。" end

function GetEnhanceChangeGold() return 50 end
function GetEnhanceTransferGold() return 100 end
function GetEquipmentIdentifyGold() return 30 end
function GetHorseIdentifyGold() return 80 end
function GetHorseRestoreGold() return 40 end

-- ---- Its windows: on the left half of the screen, beside the bag.

function Forge.Panel(window, title, width, height)
    Make.Panel(window, title, width, height)
    UI:Lua_GetScreenSize()
    GUI:WndSetPosM(window, LuaRet[1] / 2 - width - 6, (LuaRet[2] - height) / 2 - 20)
    Make.Close(window, "Close", width - 42)
end

-- A cell with its name below.
function Forge.Cell(window, i, name, x, y)
    GUI:ItemCtrlCreate(window, "Item" .. i, 1904600000, x, y, 64, 64)
    return Make.Caption(window, "StcItem" .. i, name, x - 28, y + 64, 120)
end

function Forge.Row(window, id, name, y)
    Make.Label(window, id .. "Name", name, 34, y, 120)
    local value = Make.Label(window, id, "", 168, y, 120, Make.Gold)
    GUI:WndAddFlags(value, Make.Centred) -- as the game has the others
    return value
end

function Forge.Kinds(window, id, y)
    Make.Label(window, id .. "Name", "类型", 34, y, 120)
    local choice = Make.Choice(window, id, 168, y, 120)
    for i, kind in ipairs(EnhanceTypeStr) do
        GUI:ComboBoxAddString(choice, kind[1], i, Make.Ink)
    end
    local Mage, Warlock, job = 2, 3, CL:GetPlayerSelfPropBase(3) and LuaRet
    GUI:ComboBoxSetCurSelect(choice, job == Mage and 2 or job == Warlock and 3 or 0) -- what he strikes with
end

function Forge.Goal(window, y)
    Make.Label(window, "GoalName", "炼到几级", 34, y, 120)
    local choice = Make.Choice(window, "AutoEnhanceLevelEdit", 168, y, 120)
    for level = 1, #EquipmentEnhanceParam do
        GUI:ComboBoxAddString(choice, tostring(level), level, Make.Ink)
    end
    GUI:ComboBoxSetCurSelect(choice, 4)
end

-- What has come of the work, above the cell of the thing.
function Forge.Result(window, id, picture, x, y)
    GUI:ImageCreate(window, id, picture, x - 48, y - 48)
end
function Forge.Results(window, x, y)
    Forge.Result(window, "EnhanceOK", 1899000000, x, y)
    Forge.Result(window, "EnhanceFail", 1899000100, x, y)
end

-- What the smith says when he doesn't do it.
local Forms = { ["精炼表单"] = true, ["精炼表单2"] = true, ["鉴定表单"] = true, ["精炼转移表单"] = true,
    ["归元表单"] = true }
Listen(LUA_EVENT_SUBMITFORMACK, function(form, result)
    if Forms[form] and result ~= "" then
        win_msg_up(result)
    end
end)

-- ---- Points

LuaGlobal.QuickAddPointCount = 10
function Forge.TogglePoints()
    CL:OnEhanceRolePreperyWindow()
end
