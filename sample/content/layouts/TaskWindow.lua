-- The quests that are followed, at the left edge: a name, and what is to be done. A tap leads there.
local window = LuaGlobal.AttachPartent
GUI:WndSetPosM(window, 10, 162)
GUI:WndSetSizeM(window, 270, 300)
local clip = GUI:WndCreateWnd(window, "ClipWnd", 0, 0, 0)
GUI:WndSetSizeM(clip, 270, 300)
for i = 1, 3 do
    local slot = GUI:WndCreateWnd(clip, "singleTaskClipWnd" .. i, 0, 0, (i - 1) * 98)
    GUI:WndSetSizeM(slot, 270, 92)
    Make.Frame(slot, "Back", 1900300060, 0, 0, 270, 92)
    local button = GUI:ButtonCreate(slot, "singleBtn" .. i, 0, 0, 0)
    GUI:WndSetSizeM(button, 270, 92)
    local text = Make.Text(slot, "singleEdit" .. i, 12, 8, 250, 80)
    GUI:WndSetCanRevMsg(text, false)
    GUI:WndRegistScript(text, 2001, "Hud.Soon") -- it says something else
end
