-- The menu behind the Esc key.
local window = LuaGlobal.AttachPartent
Make.Panel(window, "菜单", 260, 370)
for i, entry in ipairs({ { "BackGame", "回到游戏" }, { "GameSet", "设置" }, { "GraphicSet", "屏幕" }, { "SoundSet", "声音" },
    { "HotKeySet", "按键" }, { "QiuteGame", "离开" } }) do
    Make.Button(window, entry[1], entry[2], 70, 10 + i * 50)
end
