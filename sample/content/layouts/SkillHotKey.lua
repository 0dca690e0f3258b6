-- Which key uses a skill: the upper row alone, the lower one with Ctrl.
local window = LuaGlobal.AttachPartent
Make.Panel(window, "快捷键", 580, 310)
GUI:WndSetSizeM(GUI:ImageCreate(window, "SkillImage", 0, 34, 36), 48, 48)
Make.Label(window, "SkillHotKeyTipRE", "", 100, 44, 400)
for key = 0, 15 do
    local button = GUI:ButtonCreate(window, "Key" .. key, 1861100033, 34 + key % 8 * 65, 98 + math.floor(key / 8) * 66)
    GUI:WndSetTextM(button, (key > 7 and "C" or "F") .. key % 8 + 1)
end
Make.Foot(window, { { "Key16", "清除" } })
Make.Close(window, "Close", 538)
