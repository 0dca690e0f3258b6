-- A forge: choose what to melt, light the fire, and take out what has become of it.
local Width, Height = 460, 400
local FirstThing = 1856000000
local Things = { { "金币", "铜锭" }, { "指环", "银锭" }, { "短剑", "精铁" } }

SampleForge = { heat = 0, thing = 1 }
local Forge = SampleForge

local function Caption(parent, id, text, x, y, width, color)
    local caption = GUI:ButtonCreate(parent, id, 0, x, y)
    GUI:WndSetSizeM(caption, width, 30)
    GUI:WndSetTextM(caption, text)
    GUI:WndSetTextColorM(caption, color)
    GUI:WndSetCanRevMsg(caption, false)
    return caption
end

local function Frame(parent, id, first, x, y, width, height)
    local frame = GUI:ImageCreate(parent, id, 0, x, y)
    GUI:ImageSetAroundImageEx(frame, first, first + 1, first + 2, first + 3, first + 4, first + 5, first + 6, first + 7,
        first + 8, true)
    GUI:WndSetSizeM(frame, width, height)
    GUI:WndSetCanRevMsg(frame, false) -- the window is dragged by it
end

local function Button(parent, id, text, x, y, call)
    local button = GUI:ButtonCreate(parent, id, 1900340224, x, y)
    GUI:WndSetTextM(button, text)
    GUI:WndSetTextColorM(button, GUI:MakeARGB(255, 255, 244, 214))
    GUI:WndRegistScript(button, 1003, call)
    return button
end

function Forge.Centre()
    local screen = UI:Lua_GetScreenSize() and LuaRet
    GUI:WndSetPosM(Forge.window, (screen[1] - Width) / 2, (screen[2] - Height) / 2)
end

function Forge.Build(parent)
    local window = GUI:WndCreateWnd(parent, "SampleForge", 0, 0, 0)
    Forge.window = window
    Forge.Centre()
    GUI:WndSetSizeM(window, Width, Height)
    GUI:WndSetIsESCClose(window, true)
    GUI:WndSetMoveWithLBM(window)
    GUI:WndSetMagicUI(window, 1)
    Frame(window, "Frame", 1900300000, 0, 0, Width, Height)
    GUI:WndSetCanRevMsg(GUI:ImageCreate(window, "Plaque", 1900300010, (Width - 300) / 2, -22), false)
    Caption(window, "Title", "老铁锻炉", (Width - 300) / 2, -9, 300, GUI:MakeARGB(255, 255, 238, 190))

    Frame(window, "Inset", 1900300030, 30, 56, Width - 60, 180)
    for i, thing in ipairs(Things) do
        local x = 70 + (i - 1) * 130
        GUI:ImageCreate(window, "Picture" .. i, FirstThing + i * 7, x, 76)
        local check = GUI:CheckBoxCreate(window, "Thing" .. i, 1900112013, thing[1], x - 8, 156)
        GUI:CheckBoxSetAutoChange(check, false)
        GUI:WndRegistScriptEx(check, 1200, "SampleForge.Choose", tostring(i))
    end
    Caption(window, "State", "", 40, 196, Width - 80, GUI:MakeARGB(255, 222, 226, 240))

    GUI:SlideCreate(window, "Heat", 1900300020, 1900300021, 1900300022, (Width - 180) / 2, 270, 180, 12)
    GUI:WndSetCanRevMsg(GUI:WndFindChildM(window, "Heat"), false)
    local recipe = Caption(window, "Recipe", "配方", Width - 120, 262, 80, GUI:MakeARGB(255, 255, 238, 190))
    GUI:WndSetCanRevMsg(recipe, true)
    GUI:WndRegistScript(recipe, 1003, "SampleForge.ShowRecipe")
    Button(window, "Light", "开炉", 70, 326, "SampleForge.Light")
    Button(window, "Take", "取出", Width - 190, 326, "SampleForge.Take")
    local close = Make.Close(window, "Close", Width - 42)
    GUI:WndRegistScript(close, 1003, "SampleForge.Close")

    Forge.heat = 0
    Forge.Show()
end

local function Child(name)
    return GUI:WndFindChildM(Forge.window, name)
end

function Forge.Show()
    for i = 1, #Things do
        GUI:CheckBoxSetCheck(Child("Thing" .. i), i == Forge.thing)
    end
    GUI:SlideSetPercent(Child("Heat"), Forge.heat)
    GUI:WndSetEnableM(Child("Take"), Forge.heat == 100)
    local state = "炉火未燃"
    if Forge.heat == 100 then
        state = Things[Forge.thing][1] .. "已熔化，可以取出"
    elseif Forge.heat > 0 then
        state = "正在熔炼" .. Things[Forge.thing][1] .. "，火候 " .. Forge.heat
    end
    GUI:WndSetTextM(Child("State"), state)
end

function Forge.Choose(_, _, _, _, thing)
    if Forge.heat == 0 then
        Forge.thing = tonumber(thing)
    end
    Forge.Show()
end

function Forge.Light()
    if Forge.heat == 0 then
        GUI:WndAddTimer(Forge.window, 1, 100, "SampleForge.Heat")
    end
end

function Forge.Heat()
    Forge.heat = math.min(Forge.heat + 5, 100)
    if Forge.heat == 100 then
        GUI:WndDelTimer(Forge.window, 1)
    end
    Forge.Show()
end

function Forge.Take()
    Forge.heat = 0
    Forge.Show()
    GUI:WndSetTextM(Child("State"), "得到一块" .. Things[Forge.thing][2])
end

function Forge.Recipe(thing)
    return Things[thing][1] .. "可熔为" .. Things[thing][2]
end

-- The form beside the forge has a file of its own.
function Forge.ShowRecipe()
    UI:Lua_GenForm("SampleRecipe#" .. Forge.thing)
end

function Forge.Close()
    GUI:WndClose(Forge.window)
end

Forge.Build(LuaGlobal.AttachPartent)
