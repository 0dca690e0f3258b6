-- Slots of the bars above, and below what can be dragged onto them: the player's skills and some potions.
local window = LuaGlobal.AttachPartent
GUI:WndSetPosM(window, 0, 96)
for slot = 0, 29 do
    local x, y = 24 + slot % 10 * 54, 8 + math.floor(slot / 10) * 66
    local target = GUI:ImageCreate(window, "SkillDestBtn" .. slot, 1861100033, x, y)
    GUI:ImageSetFitSize(target, true)
    GUI:WndSetSizeM(target, 50, 50)
    GUI:WndSetIDParam(target, slot)
    local icon = GUI:ImageCreate(window, "SkillImg" .. slot, 0, x + 4, y + 4)
    GUI:ImageSetFitSize(icon, true)
    GUI:WndSetSizeM(icon, 42, 42)
    GUI:WndSetIDParam(icon, slot)
    GUI:WndSetParam(icon, 999)
    GUI:WndSetParam(target, 999)
end
Make.Caption(window, "Help", "拖到格子里；拖到远处就拿掉。", 24, 206, 540, GUI:MakeARGB(255, 170, 160, 140))
local palette = GUI:WndCreateWnd(window, "RoleSkillSetClipWnd", 0, 24, 240)
GUI:WndSetSizeM(palette, 540, 180)
local offers = {}
for _, skill in ipairs(Worn.OwnSkills()) do
    offers[#offers + 1] = 2000000 + skill
end
for _, item in ipairs({ 201, 202, 203 }) do
    offers[#offers + 1] = 1000000 + item
end
for i, offer in ipairs(offers) do
    local picture = GUI:ImageCreate(palette, "SkillItemImg" .. i, Worn.IconOf(offer), (i - 1) % 9 * 60,
        math.floor((i - 1) / 9) * 60)
    GUI:ImageSetFitSize(picture, true)
    GUI:WndSetSizeM(picture, 52, 52)
    GUI:WndSetParam(picture, offer)
end
