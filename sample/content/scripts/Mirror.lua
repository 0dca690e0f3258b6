-- A mirror of polished bronze: whoever looks sees himself as he is dressed, and may try on what the house has.
Mirror = Mirror or {}

local kClothes, kWeapon = 0, 1

function Mirror.Open()
    local open = GUI:WndFindWindow(0, "BronzeMirror")
    if open ~= 0 and Hud.TopWindow() ~= "BronzeMirror" then
        return GUI:WndBringTopM(open)
    elseif open ~= 0 then
        return GUI:WndClose(open)
    end
    local window = GUI:WndCreateWnd(0, "BronzeMirror", 0, 0, 0)
    GUI:WndSetIsESCClose(window, true)
    Make.Panel(window, "铜镜", 360, 360)
    GUI:AvatarAddLight(0, 0, 1.2, 255, 240, 220, 40, -30, 0)
    GUI:AvatarAddLight(0, 1, 0.6, 150, 170, 240, 20, 140, 0)
    local figure = GUI:AvatarCreate(window, "Figure", 180, 160)
    local gender = CL:GetPlayerSelfPropBase(2) and LuaRet or 1
    GUI:AvatarSetInfo(figure, gender, CL:GetPlayerSelfPropBase(3) and LuaRet or 1)
    GUI:AvatarSetHair(figure, gender == 2 and 7301 or 7001)
    Mirror.clothes = Mirror.Worn(5)
    GUI:AvatarSetData(figure, kClothes, Mirror.clothes)
    GUI:AvatarSetData(figure, kWeapon, Mirror.Worn(1))
    Make.Button(window, "Dress", "换衣", 50, 308, "Mirror.Dress")
    Make.Button(window, "Close", "放下", 194, 308, "Mirror.Open")
end

-- What the role wears at that place; 0 for nothing.
function Mirror.Worn(site)
    local thing = CL:GetPlayerSelfEquipGUID(site)
    return thing ~= "" and CL:GetItemEntityPropByGUID(thing, ITEM_PROP_ID) and LuaRet or 0
end

-- Another of the house's clothes.
function Mirror.Dress()
    Mirror.clothes = Mirror.clothes == 112 and 111 or 112
    local window = GUI:WndFindWindow(0, "BronzeMirror")
    GUI:AvatarSetData(GUI:WndFindWindow(window, "Figure"), kClothes, Mirror.clothes)
end
