-- The menu behind the Esc key.
local window = LuaGlobal.AttachPartent
Make.Panel(window, "菜单", 260, 450)
for i, entry in ipairs({ { "BackGame", "回到游戏" }, { "GameSet", "设置" }, { "GraphicSet", "屏幕" }, { "SoundSet", "声音" },
    { "HotKeySet", "按键" }, { "Recharge", "充值" }, { "QiuteGame", "离开" } }) do
    Make.Button(window, entry[1], entry[2], 70, i * Make.Row - 8)
end
GUI:WndRegistScript(GUI:WndFindChildM(window, "Recharge"), 1003, "OpenRecharge")

function OpenRecharge()
    GUI:WndClose(GUI:WndFindWindow(0, "SystemSet"))
    UI:Lua_GenForm("Recharge")
end
