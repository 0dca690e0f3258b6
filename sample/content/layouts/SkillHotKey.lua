-- Which key uses a skill: the upper row alone, the lower one with Ctrl.
local window = LuaGlobal.AttachPartent
Make.Panel(window, "快捷键", 560, 280)
GUI:WndSetSizeM(GUI:ImageCreate(window, "SkillImage", 0, 28, 40), 48, 48)
Make.Caption(window, "SkillHotKeyTipRE", "", 90, 48, 420)
for key = 0, 15 do
    local button = GUI:ButtonCreate(window, "Key" .. key, 1861100033, 40 + key % 8 * 60, 100 + math.floor(key / 8) * 62)
    GUI:WndSetTextM(button, (key > 7 and "C" or "F") .. key % 8 + 1)
end
Make.Button(window, "Key16", "清除", 221, 228)
Make.Close(window, "Close", 518)
