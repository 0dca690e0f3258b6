-- The attack button in the corner, and around it the wheel, which turns about the corner itself. Its skills 5 to 8 lie a
-- quarter turn further than the first four.
local window = LuaGlobal.AttachPartent
UI:Lua_GetScreenSize()
local width, height = LuaRet[1], LuaRet[2] + 90 -- the game moves the bar up by as much
GUI:WndSetUserData(window, 6, 0) -- the page that an empty cell opens: there skills are put onto the bar

local function Round(id, image, x, y)
    local picture = GUI:ImageCreate(window, id, image, x, y)
    GUI:WndSetCanRevMsg(picture, false)
end
Round("bg0", 1861100031, width - 172, height - 180)
Round("SkillDefaultImg", 1861100032, width - 150, height - 158)
local attack = GUI:ItemCtrlCreate(window, "Skill0", 0, width - 172, height - 180, 136, 136)
GUI:ItemCtrlSetHighlightImageID(attack, 0)

local Radius, Size = 272, 78
local wheel = GUI:WndCreateWnd(window, "SkillBarWnd", 0, width, height)
GUI:WndSetCanRevMsg(wheel, true)
GUI:WndSetUserData(wheel, 316, 0)
GUI:WndSetUserData(wheel, 9000, 1)
GUI:WndSetUserData(wheel, 1861100310, 2) -- around a skill that waits for its place
GUI:WndSetUserData(wheel, 11000, 7)
GUI:WndSetUserData(wheel, 10000, 8)
GUI:WndSetUserData(wheel, 11200, 9)
for slot = 1, 8 do
    local turn = math.rad(100 + (slot - 1) % 4 * 23.4 + (slot > 4 and 90 or 0))
    local x, y = Radius * math.cos(turn), -Radius * math.sin(turn)
    local cell = GUI:ItemCtrlCreate(wheel, "Skill" .. slot, 1861100030, x - Size / 2, y - Size / 2, Size, Size)
    GUI:ItemCtrlSetHighlightImageID(cell, 0)
    Make.Caption(cell, "SwitchTip", "", 0, 24, Size, Make.Gold) -- says when the skill is off
end

-- Beyond the wheel, where the thumb reaches before it fights.
local function Toggle(id, image, degrees, active)
    local turn = math.rad(degrees)
    local picture = GUI:ImageCreate(window, id, image, width + 354 * math.cos(turn) - 34, height - 354 * math.sin(turn) - 34)
    GUI:WndSetUserData(picture, active or image, 0)
    GUI:WndSetUserData(picture, image, 1)
end
Toggle("AutoFightImage", 1861100200, 135, 1861100300)
Toggle("PickUpItem", 1861100210, 111.5)
Make.Caption(window, "PrepareSkillHint", "", width - 640, height - 330, 360, Make.Gold)

SkillBar = { Tips = { "附近没有玩家。", "附近没有怪物。" } }
function SkillBar.TipNoPlayerOrMonster(kind)
    UI:Lua_ChatMsg(SkillBar.Tips[kind])
end
