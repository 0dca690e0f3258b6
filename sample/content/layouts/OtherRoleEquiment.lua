-- What another player wears, and what one may ask of him.
local window = LuaGlobal.AttachPartent
Make.Store(window, "看看别人", 0, 560)
Worn.Page(window, 588, 46)
Make.Foot(window, { { "PrivateTalk", "私聊" }, { "Friend", "加好友" }, { "Trade", "交易" } })
