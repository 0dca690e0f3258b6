-- What another player wears, and what one may ask of him.
local window = LuaGlobal.AttachPartent
Make.Store(window, "看看别人", 0, 560)
Worn.Page(window, 588, 50)
for i, button in ipairs({ { "PrivateTalk", "私聊" }, { "Friend", "加好友" }, { "Trade", "交易" } }) do
    Make.Button(window, button[1], button[2], 96 + (i - 1) * 136, 506)
end
