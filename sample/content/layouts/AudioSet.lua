-- Loudness: heard while it is chosen, kept with OK.
local window = LuaGlobal.AttachPartent
GUI:WndSetPosM(window, 276, 0)
Make.Frame(window, "Frame", 1900300000, 0, 0, 420, 320)
for i, box in ipairs({ { "Check_AllMute", "全部静音" }, { "Check_BGMMute", "音乐" }, { "Check_SEMute", "音效" },
    { "Check_MiniMute", "后台时静音" } }) do
    Make.Check(window, box[1], box[2], 40, 10 + i * 44)
end
for i, bar in ipairs({ { "RangeBGMVol", "音乐" }, { "RangeSEVol", "音效" } }) do
    Make.Caption(window, "Title" .. i, bar[2], 170 + i * 70, 30, 60)
    GUI:ScrollBarVCreate(window, bar[1], 1900100104, 1900100108, 1900100100, 1900100120, 191 + i * 70, 66, 160)
end
Make.Button(window, "OK", "确定", 22, 258)
Make.Button(window, "Reset", "默认", 150, 258)
Make.Button(window, "Cancle", "取消", 278, 258)
Make.Close(window, "Close", 378)
