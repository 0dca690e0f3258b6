-- The quests that are followed, at the left edge.
local window = LuaGlobal.AttachPartent
GUI:WndSetPosM(window, 8, 190)
GUI:WndSetSizeM(window, 260, 320)
local clip = GUI:WndCreateWnd(window, "ClipWnd", 0, 0, 0)
GUI:WndSetSizeM(clip, 260, 320)
for i = 1, 3 do
    local slot = GUI:WndCreateWnd(clip, "singleTaskClipWnd" .. i, 0, 0, (i - 1) * 104)
    GUI:WndSetSizeM(slot, 250, 98)
    GUI:ImageSetAlpha(Make.Frame(slot, "Back", 1900300030, 0, 0, 250, 98), 140)
    local button = GUI:ButtonCreate(slot, "singleBtn" .. i, 0, 0, 0)
    GUI:WndSetSizeM(button, 250, 98)
    GUI:WndSetCanRevMsg(Make.Text(slot, "singleEdit" .. i, 10, 8, 232, 86), false)
end
