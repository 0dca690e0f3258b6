-- One effect beside somebody's head: how often, and how long it lasts, in letters as small as its picture.
local window = LuaGlobal.AttachPartent
for id, height in pairs({ BuffCount = 16, BuffTime = 14 }) do
    local text = Make.Caption(window, id, "", 0, 0, 24, Make.Ink, height)
    GUI:WndSetFontSize(text, 14)
    GUI:ButtonSetStateTextColor(text, 3, Make.Ink) -- it takes no taps
end
