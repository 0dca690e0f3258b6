-- A mirror of polished bronze: whoever looks sees a guest of the town, dressed for the ferry, and may turn him.
Mirror = Mirror or {}

local kClothes, kWeapon = 0, 1

function Mirror.Open()
    if GUI:WndFindWindow(0, "BronzeMirror") ~= 0 then
        return GUI:WndClose(GUI:WndFindWindow(0, "BronzeMirror"))
    end
    local window = GUI:WndCreateWnd(0, "BronzeMirror", 0, 0, 0)
    GUI:WndSetIsESCClose(window, true)
    Make.Panel(window, "铜镜", 360, 360)
    GUI:AvatarAddLight(0, 0, 1.2, 255, 240, 220, 40, -30, 0)
    GUI:AvatarAddLight(0, 1, 0.6, 150, 170, 240, 20, 140, 0)
    local figure = GUI:AvatarCreate(window, "Figure", 180, 160)
    GUI:AvatarSetInfo(figure, 1, 1)
    GUI:AvatarSetData(figure, kClothes, 111)
    GUI:AvatarSetData(figure, kWeapon, 101)
    GUI:AvatarSetHair(figure, 7001)
    Make.Button(window, "Dress", "换衣", 50, 308, "Mirror.Dress")
    Make.Button(window, "Close", "放下", 194, 308, "Mirror.Open")
end

-- Another of the house's clothes.
function Mirror.Dress()
    Mirror.clothes = Mirror.clothes == 112 and 111 or 112
    local window = GUI:WndFindWindow(0, "BronzeMirror")
    GUI:AvatarSetData(GUI:WndFindWindow(window, "Figure"), kClothes, Mirror.clothes)
end
