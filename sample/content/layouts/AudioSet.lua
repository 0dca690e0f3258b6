-- Loudness: heard while it is chosen, kept with OK.
local window = LuaGlobal.AttachPartent
GUI:WndSetPosM(window, 276, 0)
GUI:WndSetSizeM(window, 440, 360)
Make.Frame(window, "Frame", 1900300000, 0, 0, 440, 360)
for i, box in ipairs({ { "Check_AllMute", "全部静音" }, { "Check_BGMMute", "放音乐" }, { "Check_SEMute", "放音效" },
    { "Check_MiniMute", "后台时静音" } }) do
    Make.Check(window, box[1], box[2], 32, 32 + (i - 1) * Make.Row)
end
for i, bar in ipairs({ { "RangeBGMVol", "音乐" }, { "RangeSEVol", "音效" } }) do
    Make.Caption(window, "Title" .. i, bar[2], 166 + i * 72, 24, 60)
    Make.Frame(window, "Rail" .. i, 1900300030, 186 + i * 72, 60, 20, 212)
    GUI:ScrollBarVCreate(window, bar[1], 1900100134, 1900100138, 1900100130, 1900100142, 172 + i * 72, 60, 212)
end
Make.Label(window, "Low", "轻", 376, 58, 30, Make.Faint) -- the bars grow downwards
Make.Label(window, "Loud", "响", 376, 244, 30, Make.Faint)
Make.Foot(window, { { "OK", "确定" }, { "Reset", "默认" }, { "Cancle", "取消" } })
Make.Close(window, "Close", 398)
