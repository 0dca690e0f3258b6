-- What tips say about things, and how they are laid out. The game asks tipLayoutFunctionProp; TipParam says of what.
local json = require("json")
Tips = { Width = 360, Row = 22 }

-- The numbers of what one thing has of its own; those of its kind are ITEM_PROP_….
local Refined, Identified = 175, 173
local Attributes = { [3] = "生命", [5] = "法力", [6] = "物理防御", [10] = "物理攻击", [12] = "法术攻击", [14] = "道术攻击", [16] = "准确", [17] = "闪避" }
local Owner, Site, Durability, MaxDurability, IsBound = 151, 152, 154, 155, 157

local Actions = { "Use", "Drop", "UnEquip", "WarehouseBack", "AdvWarehouseBack", "Link" }
local Qualities = { white = "WHITE", green = "GREENG", blue = "BLUE", purple = "PURPLE", orange = "ORANGE" }
local Kinds = { "装备", "药品", "消耗品", "材料", "杂物", "背包", "库房", "钱袋", "匣子", "秘籍" }
local Places = { "兵器", "头盔", "护腕", "衣甲", "符咒", "鞋靴", "护肩", "项链", "戒指", "勋章", "宝石", "翅膀", "护符", "坐骑" }

local function Template(id, column)
    return CL:GetItemTemplatePropByID(id, column) and LuaRet or 0
end

local function Record(guid, column)
    return CL:GetItemEntityPropByGUID(guid, column) and LuaRet or nil
end

-- Where the thing lies decides what can be done with it; nothing can with somebody else's.
function Tips.ActionsFor(about)
    if GUI:WndFindWindow(0, "ItemExchange") ~= 0 then
        return {} -- a tap alone puts it in
    end
    local site = about.GUID and Record(about.GUID, Site) or 0
    local isWornByOther = site < 22 and GUI:WndFindWindow(0, "OtherRoleEquiment") ~= 0
    if isWornByOther or (site >= 22 and site < 222 and not CL:PackageFindItemPosByGUID(about.GUID)) then
        return {}
    elseif site >= 22 and site < 222 then
        local kind = Kinds[Template(tonumber(about.ITEMID), ITEM_PROP_TYPE)]
        local isOwn = CL:PackageGetGUIDByPos(site - 22) == about.GUID -- or the hero's
        local actions = {}
        if isOwn and Things.HasTaker() then
            actions[1] = { "Use", "放入" }
        elseif kind ~= "材料" and kind ~= "杂物" then
            actions[1] = { "Use", kind == "装备" and "穿上" or "使用" }
        end
        if Template(tonumber(about.ITEMID), ITEM_PROP_DROPABLE) == 1 then
            actions[#actions + 1] = { "Drop", "丢下" }
        end
        actions[#actions + 1] = { "Link", "给人看", "Tips.Link" }
        return actions
    elseif site >= 222 and Record(about.GUID, Owner) ~= CL:GetPlayerSelfGUID() then
        return {} -- in somebody else's store
    elseif site >= 222 and site < 262 then
        return { { "WarehouseBack", "取回" } }
    elseif site >= 262 and site < 406 then
        return { { "AdvWarehouseBack", "取回" } }
    elseif site > 0 and (CL:GetPlayerSelfEquipGUID(site) == about.GUID or GUI:WndFindWindow(0, "HeroGUI") ~= 0) then
        return { { "UnEquip", "脱下" } }
    end
    return {}
end

-- A link to the thing in the line that is typed.
function Tips.Link(button, _, _, _, guid)
    GUI:WndClose(GUI:WndGetParentM(GUI:WndGetParentM(button)))
    ShowChat(true)
    CL:AddItemLinkToChatWindow(guid)
end

function Tips.Close(panel)
    GUI:WndClose(panel)
end

-- Frame, text and buttons around a text of that height. What doesn't fit on the screen can be pushed up and down.
function Tips.Fit(tip, width, height)
    UI:Lua_GetScreenSize()
    local clip, back = GUI:WndFindChildM(tip, "ClipWnd"), GUI:WndFindChildM(tip, "BackImage")
    local buttons = {}
    for _, action in ipairs(Actions) do
        local button = GUI:WndFindChildM(tip, action)
        if button ~= 0 and GUI:WndGetVisible(button) then
            buttons[#buttons + 1] = button
        end
    end
    local below = #buttons > 0 and 56 or 0
    local seen = math.min(height, LuaRet[2] - 80 - below)
    GUI:WndSetSizeM(clip, width, seen)
    GUI:WndSetSizeM(back, width + 24, seen + below + 24)
    GUI:WndSetSizeM(tip, width + 24, seen + below + 24)
    local step = (width + 24) / math.max(#buttons, 2)
    for i, button in ipairs(buttons) do
        GUI:WndGetSizeM(button)
        GUI:WndSetPosM(button, (i - 0.5) * step - LuaRet[1] / 2, seen + 18)
    end
end

-- Of those that tell of things; 0 without any. They leave room for a line below them.
function Tips.LowerEdge()
    UI:Lua_GetScreenSize()
    local edge, most, panel = 0, LuaRet[2] - 120, GUI:WndFindWindow(0, "GUITipPanel")
    for i = 0, 2 do
        local tip = panel ~= 0 and GUI:WndIsLive(panel) and GUI:WndFindChildM(panel, "GUITipBase" .. i) or 0
        if tip ~= 0 and GUI:WndIsLive(tip) then
            GUI:WndGetPosM(tip)
            local y = LuaRet[2]
            GUI:WndGetSizeM(tip)
            edge = math.max(edge, y + LuaRet[2])
        end
    end
    return math.min(edge, most)
end

-- Tips of other windows say what they say; only then their size is known.
function Tips.FitLater(tip)
    GUI:WndDelTimer(tip, 1)
    if not TipParam.ITEMID then
        LuaGlobal.CurTipPointer = tip
        local width = UI:Lua_TipGetWidth() and LuaRet or 0
        local height = UI:Lua_TipGetHeight() and LuaRet or 0
        Tips.Fit(tip, width, height)
    end
end

-- Lines of text, each as wide as the tip allows.
local function Cut(text, width)
    local lines = {}
    while text ~= "" and UI:Lua_CutString("system", text, width) and LuaRet[1] ~= "" do
        local line, rest = LuaRet[1], LuaRet[2]
        if rest == "。" then -- it doesn't stand alone
            local last = line:match("[^\128-\191][\128-\191]*$")
            line, rest = line:sub(1, -#last - 1), last .. rest
        end
        lines[#lines + 1], text = line, rest
    end
    return lines
end

-- A few lines, each with its colour.
function Tips.Say(lines, width)
    width = width or 300
    local says, height = { { type = "all", width = width } }, 8
    for _, line in ipairs(lines) do
        for _, part in ipairs(Cut(line[1], width - 20)) do
            says[#says + 1] = { type = "text", info = part .. "\n", color = line[2] or "WHITE" }
            height = height + Tips.Row
        end
    end
    Tips.Fit(LuaGlobal.CurTipPointer, width, height)
    return json.encode(says)
end

local function Range(id, name, least, most)
    least, most = Template(id, least), Template(id, most)
    return most > 0 and string.format("%s  %d - %d", name, least, most) or nil
end

-- What is left of a thing, as people count it: only what is broken has nothing left.
function Tips.Durability(left, most)
    return string.format("%d / %d", math.ceil(left / 1000), most / 1000)
end

-- Everything worth saying, a row each.
local function Rows(id, guid)
    local rows = {}
    local function Add(text, color)
        if text then
            rows[#rows + 1] = { text = text, color = color or "WHITE" }
        end
    end
    local level, durability = Template(id, ITEM_PROP_LEVEL), guid and Record(guid, MaxDurability)
    Add(Range(id, "物理攻击", ITEM_PROP_MINPHYATK, ITEM_PROP_MAXPHYATK))
    Add(Range(id, "法术攻击", ITEM_PROP_MINMAGATK, ITEM_PROP_MAXMAGATK))
    Add(Range(id, "道术攻击", ITEM_PROP_MINTAOATK, ITEM_PROP_MAXTAOATK))
    Add(Range(id, "物理防御", ITEM_PROP_MINPHYDEF, ITEM_PROP_MAXPHYDEF))
    Add(Range(id, "法术防御", ITEM_PROP_MINMAGDEF, ITEM_PROP_MAXMAGDEF))
    if Template(id, ITEM_PROP_TYPE) == 1 then
        for _, gives in ipairs({ { "生命", ITEM_PROP_HP }, { "法力", ITEM_PROP_MP }, { "准确", ITEM_PROP_HIT }, { "闪避", ITEM_PROP_MISS } }) do
            local amount = Template(id, gives[2])
            Add(amount > 0 and gives[1] .. "  +" .. amount or nil)
        end
        for _, column in ipairs(guid and { Refined, Identified } or {}) do
            for _, found in ipairs(Record(guid, column) or {}) do
                if found[2] ~= 0 then
                    Add((Attributes[found[1]] or "属性") .. "  +" .. found[2], "GREENG")
                end
            end
        end
        if durability and durability >= 1000 then -- charms are counted
            Add("耐久  " .. Tips.Durability(Record(guid, Durability), durability))
        end
        if level > 1 then
            Add("需要等级  " .. level, "ORANGE")
        end
    end
    if #rows > 0 then
        rows[#rows + 1] = { line = true }
    end
    for _, line in ipairs(Cut(Template(id, ITEM_PROP_BRIEF), Tips.Width - 40)) do
        Add(line, "DARKGOLD")
    end
    local price = Template(id, ITEM_PROP_SELLPRICE)
    Add(price > 0 and "卖价  " .. price .. " 金币" or "商人不收", "GOLD")
    return rows
end

function tipLayoutFunctionProp()
    local id, guid, tip = tonumber(TipParam.ITEMID), TipParam.GUID, LuaGlobal.CurTipPointer
    local width = Tips.Width - 24
    local kind = Template(id, ITEM_PROP_TYPE) == 1 and Places[Template(id, ITEM_PROP_SUBTYPE)]
        or Kinds[Template(id, ITEM_PROP_TYPE)] or "杂物"
    local site = Record(guid, Site) or 0
    if site > 0 and site < 22 then
        kind = kind .. "，正穿在身上"
    elseif Record(guid, IsBound) then
        kind = kind .. "，已绑定"
    end
    local says = { { type = "all", width = width },
        { type = "img", imgid = Template(id, ITEM_PROP_ICON), width = 56, height = 56 },
        { type = "set", posx = 70, posy = 4 },
        { type = "text", info = Template(id, ITEM_PROP_NAME), color = Qualities[Template(id, ITEM_PROP_COLOR)] or "WHITE" },
        { type = "set", posx = 70, posy = 32 },
        { type = "text", info = kind .. "\n", color = "WHITE" },
        { type = "line" }, { type = "text", info = "\n" } }
    local height = 8 + 58 + 3
    for _, row in ipairs(Rows(id, guid)) do
        if row.line then
            says[#says + 1] = { type = "line" }
            says[#says + 1] = { type = "text", info = "\n" }
            height = height + 3
        else
            says[#says + 1] = { type = "text", info = row.text .. "\n", color = row.color }
            height = height + Tips.Row
        end
    end
    Tips.Fit(tip, width, height + 8)
    PlaceNotice()
    return json.encode(says)
end
