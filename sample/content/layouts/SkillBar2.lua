-- Things at hand, beside the skills: potions, scrolls, and whatever skills find no place on the wheel. Empty cells aren't
-- seen (see Hud.lua), but while something could be put there.
local window = LuaGlobal.AttachPartent
UI:Lua_GetScreenSize()
GUI:WndSetPosM(window, LuaRet[1] - 452, LuaRet[2] - 152)
GUI:WndSetCanDragItem(window, true)
for i = 0, 3 do
    local cell = GUI:ItemCtrlCreate(window, "Skill" .. 20 + i, 0, (1 - i % 2) * 70, (1 - math.floor(i / 2)) * 70, 66, 66)
    GUI:ImageSetFitSize(cell, true)
    GUI:ItemCtrlSetCanDrag(cell, true)
    GUI:ItemCtrlSetBackImageIsAdapt(cell, true)
    GUI:ItemCtrlSetHighlightImageID(cell, 0)
end
