-- Slots of the bars above, and below what can be dragged onto them: the player's skills and some potions.
local window = LuaGlobal.AttachPartent
GUI:WndSetPosM(window, 0, 96)
for slot = 0, 29 do
    local x, y = 22 + slot % 8 * 68, 4 + math.floor(slot / 8) * 68
    local target = GUI:ImageCreate(window, "SkillDestBtn" .. slot, 1861100033, x, y)
    GUI:ImageSetFitSize(target, true)
    GUI:WndSetSizeM(target, 64, 64)
    GUI:WndSetIDParam(target, slot)
    local icon = GUI:ImageCreate(window, "SkillImg" .. slot, 0, x + 5, y + 5)
    GUI:ImageSetFitSize(icon, true)
    GUI:WndSetSizeM(icon, 54, 54)
    GUI:WndSetIDParam(icon, slot)
    GUI:WndSetParam(icon, 999)
    GUI:WndSetParam(target, 999)
end
Make.Caption(window, "Help", "拖到格子里；拖到远处就拿掉。", 24, 280, 540, Make.Faint)
local palette = GUI:WndCreateWnd(window, "RoleSkillSetClipWnd", 0, 22, 320)
GUI:WndSetSizeM(palette, 544, 180)
local offers = {}
for _, skill in ipairs(Worn.OwnSkills()) do
    offers[#offers + 1] = 2000000 + skill
end
for _, item in ipairs({ 201, 202, 203 }) do
    offers[#offers + 1] = 1000000 + item
end
for i, offer in ipairs(offers) do
    local picture = GUI:ImageCreate(palette, "SkillItemImg" .. i, Worn.IconOf(offer), (i - 1) % 8 * 68,
        math.floor((i - 1) / 8) * 68)
    GUI:ImageSetFitSize(picture, true)
    GUI:WndSetSizeM(picture, 62, 62)
    GUI:WndSetParam(picture, offer)
end
