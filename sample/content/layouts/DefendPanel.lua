local window = LuaGlobal.AttachPartent
Make.Panel(window, "安全锁", 360, 300)
for i, name in ipairs({ "BtnSet", "BtnUnlock", "BtnRemove" }) do
    Make.Button(window, name, "", 116, 10 + i * 58)
end
Make.Close(window, "Close", 318)
