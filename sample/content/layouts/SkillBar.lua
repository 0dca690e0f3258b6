-- The attack button, and around it the wheel. The wheel's middle lies in the corner; its skills 5 to 8 lie a quarter turn
-- further than the first four.
local window = LuaGlobal.AttachPartent
UI:Lua_GetScreenSize()
local width, height = LuaRet[1], LuaRet[2]

local function Round(id, image, x, y)
    local picture = GUI:ImageCreate(window, id, image, x, y)
    GUI:WndSetCanRevMsg(picture, false)
end
Round("bg0", 1861100031, width - 152, height - 144)
Round("SkillDefaultImg", 1861100032, width - 130, height - 122)
GUI:ItemCtrlCreate(window, "Skill0", 0, width - 146, height - 138, 124, 124)

local wheel = GUI:WndCreateWnd(window, "SkillBarWnd", 0, width, height)
GUI:WndSetCanRevMsg(wheel, true)
GUI:WndSetUserData(wheel, 300, 0)
GUI:WndSetUserData(wheel, 9000, 1)
GUI:WndSetUserData(wheel, 11000, 7)
GUI:WndSetUserData(wheel, 10000, 8)
GUI:WndSetUserData(wheel, 11200, 9)
for slot = 1, 8 do
    local turn = math.rad(107 + (slot - 1) % 4 * 23 + (slot > 4 and 90 or 0))
    local x, y = 212 * math.cos(turn), -212 * math.sin(turn)
    GUI:ItemCtrlCreate(wheel, "Skill" .. slot, 1861100030, x - 36, y - 36, 72, 72)
end

local function Toggle(id, image, x, active)
    local picture = GUI:ImageCreate(window, id, image, x, height - 312)
    GUI:WndSetUserData(picture, active or image, 0)
    GUI:WndSetUserData(picture, image, 1)
end
Toggle("AutoFightImage", 1861100200, width - 66, 1861100300)
Toggle("PickUpItem", 1861100210, width - 130)
Make.Caption(window, "PrepareSkillHint", "", width - 420, height - 250, 200, Make.Gold)

SkillBar = { Tips = { "附近没有玩家。", "附近没有怪物。" } }
function SkillBar.TipNoPlayerOrMonster(kind)
    CL:AddTempSystemInfo(SkillBar.Tips[kind])
end
