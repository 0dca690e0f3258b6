-- The screen: a size, and whether it fills the display.
local window = LuaGlobal.AttachPartent
GUI:WndSetPosM(window, 276, 0)
GUI:WndSetSizeM(window, 440, 360)
Make.Frame(window, "Frame", 1900300000, 0, 0, 440, 360)
Make.Label(window, "Edit1", "屏幕分辨率", 34, 40, 120)
Make.Choice(window, "ScreenSize", 176, 40, 170)
Make.Check(window, "WindowStyle", "全屏", 168, 104)
Make.Check(window, "SkinFrame", "窗口边框", 168, 160)
Make.Button(window, "GraphicsQualitySet", "画面质量", 168, 220)
Make.Foot(window, { { "OK", "确定" }, { "Reset", "默认" }, { "Cancle", "取消" } })
Make.Close(window, "Close", 398)
