-- Lines that are said again and again, and an answer for those who write meanwhile.
local window = LuaGlobal.AttachPartent
Make.Check(window, "CheckAutoChat", "自动发言", 200, 70)
Make.Label(window, "StaticChatWait", "发言间隔（秒）", 420, 70, 150)
Make.Field(window, "EditChatWait", 584, 70, 80, 5)
for i = 1, 3 do
    Make.Check(window, "CheckChatWord" .. i, "", 200, 72 + i * Make.Row)
    Make.Field(window, "EditChatWord" .. i, 256, 72 + i * Make.Row, 600, 200)
end
Make.Check(window, "CheckReply", "自动回复", 200, 310)
Make.Field(window, "EditReplyWord", 256, 366, 600, 200)
Make.Check(window, "CheckNoStrangerChat", "不听陌生人私聊", 200, 430)
Make.Check(window, "CheckPlaySnd", "私聊时响一声", 520, 430)
