-- What the pages about roles are made of: things around a figure, numbers with their names, rows of skills.
Worn = Worn or {}
LuaGlobal.ShowBrokenEquipTip = true
LuaGlobal.RoleSkillItemCount = 5
LuaGlobal.SkillLevel = 0

-- One picture for no key, then F1 to F8, and the same with Ctrl.
local keys = {}
for i = 0, 16 do
    keys[i + 1] = 1931950000 + i * 4
end
LuaGlobal.RoleSkillKeyImageStr = table.concat(keys, ",")

-- Cells by their numbers, as the game counts them: down the left side, then down the right one.
local Places = { { 13, "兵器" }, { 18, "帽" }, { 14, "衣甲" }, { 11, "鞋靴" }, { 10, "符咒" }, { 12, "坐骑" }, { 1, "项链" },
    { 16, "盾" }, { 6, "左腕" }, { 7, "右腕" }, { 8, "左指" }, { 9, "右指" } }

-- A figure with six things on each side. Narrow pages have smaller cells.
function Worn.Page(window, width, top)
    local isNarrow = width < 400
    local size, step = isNarrow and 52 or 58, isNarrow and 66 or 68
    local edge = isNarrow and 22 or 40
    GUI:AvatarAddLight(0, 0, 1.2, 255, 240, 220, 40, -30, 0)
    GUI:AvatarAddLight(0, 1, 0.6, 150, 170, 240, 20, 140, 0)
    local figure = GUI:AvatarCreate(window, "AvatarShow", width / 2, top + 250)
    GUI:AvatarSetSelectSize(figure, width - 2 * (size + edge), 320)
    for i, place in ipairs(Places) do
        local x = i <= 6 and edge or width - edge - size
        local y = top + 30 + (i - 1) % 6 * step
        local cell = GUI:ItemCtrlCreate(window, "Equiment" .. place[1], 1904600000, x, y, size, size)
        GUI:WndAddProperty(cell, "db_click_use_item", "1")
    end
    local function Words(id, x, y, wide, color)
        return Make.Caption(window, id, "", x, y, wide, color, 24)
    end
    local middle = width / 2
    Words("RoleName", middle - 100, top, 150, Make.Gold)
    Words("RoleLevel", middle + 50, top, 50, Make.Gold)
    local family = Make.Text(window, "FamilyNameEdit", middle - 100, top + 26, 200, 26)
    GUI:WndSetFontSize(family, 18)
    GUI:WndSetCanRevMsg(family, false) -- it lies over the uppermost cells
    GUI:WndSetCanRevMsg(GUI:ImageCreate(window, "EnhanceMagic", 1931960000, middle + 62, top + 56), false)
    GUI:ImageCreate(window, "EnhanceLv", 0, middle + 62, top + 56)
end

function Worn.Bar(window, id, x, y, width)
    for _, part in ipairs({ { id .. "Rail", 1900300020 }, { id, 1900300021 } }) do
        local picture = GUI:ImageCreate(window, part[1], part[2], x, y)
        Make.Stretch(picture, width, 12)
        GUI:WndSetCanRevMsg(picture, part[1] == id)
    end
end

function Worn.Experience(window, x, y, width)
    Worn.Bar(window, "ExpImg", x, y + 26, width)
    GUI:WndSetFontSize(Make.Caption(window, "ExpEdit", "", x, y, width, Make.Ink, 24), 18)
end

-- Names on the left of their numbers, in two columns.
function Worn.Values(window, values)
    local rows = math.ceil(#values / 2)
    for i, value in ipairs(values) do
        local x, y = 28 + (i > rows and 272 or 0), 4 + (i - 1) % rows * 48
        Make.Label(window, "Name" .. i, value[2], x, y + 3, 90)
        Make.Frame(window, "Back" .. i, 1900300030, x + 96, y, 160, 36)
        Make.Caption(window, value[1], "", x + 98, y + 3, 156, Make.Gold)
    end
end

-- Five rows; `more` adds what else is in each, at its right end.
Worn.SkillStep = 84
function Worn.Skills(window, x, width, more)
    local isWide = width > 400
    for row = 0, 4 do
        local y = 4 + row * Worn.SkillStep
        local back = GUI:ImageCreate(window, "Back" .. row, 1906200019, x, y)
        Make.Stretch(back, width, Worn.SkillStep - 6)
        GUI:WndSetCanRevMsg(back, false)
        GUI:ItemCtrlCreate(window, "Skill" .. row, 0, x + 7, y + 7, 64, 64)
        Make.Label(window, "Name" .. row, "", x + 82, y + 8, 100, Make.Gold)
        Make.Label(window, "Level" .. row, "", x + 186, y + 8, 30)
        Make.Stretch(GUI:ImageCreate(window, "Image" .. row, 1906200042, x + 82, y + 36), isWide and 370 or 130, 7)
        Make.Label(window, "Edit" .. row, "", x + (isWide and 300 or 82), y + (isWide and 8 or 44), 150)
        more(row, x + width - 64, y + 15)
    end
    local below = 22 + 5 * Worn.SkillStep
    Make.SmallButton(window, "LeftBtn", "上页", x + width / 2 - 134, below)
    Make.Caption(window, "PageEdit", "", x + width / 2 - 45, below, 90)
    Make.SmallButton(window, "RightBtn", "下页", x + width / 2 + 50, below)
end

-- What each of them does, as the table has it.
function Worn.Describe(window)
    for row = 0, 4 do
        local cell, about = GUI:WndFindChildM(window, "Skill" .. row), ""
        if GUI:ItemCtrlGetGUIDataPropByType(cell, 3) and LuaRet ~= 0
            and CL:GetSkillTemplatePropByID(LuaRet, SKILL_PROP_TIPS) then
            about = LuaRet
        end
        GUI:WndSetTextM(GUI:WndFindChildM(window, "About" .. row), about)
    end
end

function Worn.OwnSkills()
    local skills = {}
    if CL:GetPlayerSelfSkillList() then
        for id in pairs(LuaRet) do
            skills[#skills + 1] = id
        end
        table.sort(skills)
    end
    return skills
end

-- Of what a palette offers.
function Worn.IconOf(offer)
    if offer > 2000000 then
        return CL:GetSkillTemplatePropByID(offer - 2000000, SKILL_PROP_ICON) and LuaRet or 0
    end
    return CL:GetItemTemplatePropByID(offer - 1000000, ITEM_PROP_ICON) and LuaRet or 0
end

-- ---- Tips

function tipLayoutFunctionBrokenEquip()
    local lines, i = {}, 1
    while TipParam[tostring(i)] do
        local grade = TipParam[tostring(i)]
        lines[i] = { TipParam[i .. "NAME"] .. "  " .. Tips.Durability(TipParam[i .. "CURDRAB"], TipParam[i .. "MAXDRAB"]),
            grade == "RED" and "RED" or "YELLOW" }
        i = i + 1
    end
    return Tips.Say(lines)
end

-- What all that is worn gives at the level that it is refined to.
function tipLayoutFunctionMedal()
    local lines = { { "整套精炼  " .. TipParam.LEVEL, "GOLD" } }
    for i = 1, 10 do
        local attribute = tonumber(TipParam["ATT" .. i] or 0)
        if attribute > 0 and CL:GetAttrProp(attribute, ATTR_PROP_CHINANAME or 2) then
            lines[#lines + 1] = { LuaRet .. "  +" .. TipParam["ATTVALUE" .. i] }
        end
    end
    return Tips.Say(lines)
end
function GetEquipedBaseRefineLevel(isOwn)
    return 0
end
