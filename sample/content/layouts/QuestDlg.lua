-- The player's quests, and beside them all about the chosen one.
local window = LuaGlobal.AttachPartent
Make.Panel(window, "任务", 1010, 560)
GUI:WndSetIsESCClose(window, true)
Make.Close(window, "Close", 968)
local list = GUI:WndCreateWnd(window, "QuestList", 0, 22, 56)
GUI:WndSetSizeM(list, 310, 430)
GUI:WndSetUserData(window, 4, 0)
Make.Text(list, "None", 20, 16, 270, 60)
GUI:RichEditAppendString(GUI:WndFindChildM(list, "None"), "还没有任务。和镇上的人说说话，他们有事要人帮忙。")
for i = 0, 3 do
    local button = GUI:ButtonCreate(list, "QuestBtn" .. i, 0, 0, i * 106)
    GUI:WndSetSizeM(button, 306, 100)
    Make.Frame(button, "Back", 1900300030, 0, 0, 306, 100)
    local light = GUI:ImageCreate(button, "HightLight", 1900010073, 4, 4)
    GUI:ImageSetFitSize(light, true)
    GUI:WndSetSizeM(light, 298, 92)
    GUI:ImageSetAlpha(light, 210)
    GUI:WndSetCanRevMsg(light, false)
    GUI:WndSetCanRevMsg(Make.Text(button, "Name", 14, 12, 280, 26), false)
    GUI:WndSetCanRevMsg(Make.Text(button, "Goal", 14, 42, 280, 50), false)
end
Make.Button(window, "DropQuest", "放弃", 40, 506)
Make.Button(window, "TraceQuest", "", 190, 506)
