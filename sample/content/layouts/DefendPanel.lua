local window = LuaGlobal.AttachPartent
Make.Panel(window, "安全锁", 360, 260)
for i, name in ipairs({ "BtnSet", "BtnUnlock", "BtnRemove" }) do -- the game writes on them in copper
    GUI:WndSetFontSize(Make.Quiet(window, name, "", 120, i * 62 - 2), 20)
end
Make.Close(window, "Close", 318)
