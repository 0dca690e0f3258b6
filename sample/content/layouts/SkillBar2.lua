-- Things at hand: potions, scrolls, and whatever skills find no place on the wheel. The open bag leaves them free, so
-- that things can be dragged here.
local window = LuaGlobal.AttachPartent
-- Above the chat, beside its list of channels.
function PlaceThingsAtHand(higher)
    UI:Lua_GetScreenSize()
    GUI:WndSetPosM(window, LuaRet[1] / 2 - 276, LuaRet[2] - 268 - higher)
end
PlaceThingsAtHand(LuaGlobal.ChatHasBubbles and 180 or 0)
GUI:WndSetCanDragItem(window, true)
for i = 0, 3 do
    local cell = GUI:ItemCtrlCreate(window, "Skill" .. 20 + i, 1861100033, i * 58, 0, 56, 56)
    GUI:ImageSetFitSize(cell, true)
    GUI:ItemCtrlSetCanDrag(cell, true)
end
