-- Lines that are said again and again, and an answer for those who write meanwhile.
local window = LuaGlobal.AttachPartent
Make.Check(window, "CheckAutoChat", "自动发言", 200, 80)
Make.Caption(window, "StaticChatWait", "发言间隔(秒):", 380, 76, 160)
Make.Field(window, "EditChatWait", 560, 80, 70, 5)
for i = 1, 3 do
    Make.Check(window, "CheckChatWord" .. i, "", 200, 90 + i * 48)
    Make.Field(window, "EditChatWord" .. i, 250, 90 + i * 48, 560, 200)
end
Make.Check(window, "CheckReply", "自动回复", 200, 300)
Make.Field(window, "EditReplyWord", 250, 344, 560, 200)
Make.Check(window, "CheckNoStrangerChat", "不听陌生人私聊", 200, 400)
Make.Check(window, "CheckPlaySnd", "私聊时响一声", 500, 400)
