-- The screen: a size, and whether it fills the display.
local window = LuaGlobal.AttachPartent
GUI:WndSetPosM(window, 276, 0)
Make.Frame(window, "Frame", 1900300000, 0, 0, 420, 300)
Make.Caption(window, "Edit1", "屏幕分辨率", 30, 40, 130)
Make.Choice(window, "ScreenSize", 180, 42, 170)
Make.Check(window, "WindowStyle", "全屏", 180, 96)
Make.Check(window, "SkinFrame", "窗口边框", 180, 136)
Make.Button(window, "GraphicsQualitySet", "画面质量", 180, 180)
Make.Button(window, "OK", "确定", 22, 240)
Make.Button(window, "Reset", "默认", 150, 240)
Make.Button(window, "Cancle", "取消", 278, 240)
Make.Close(window, "Close", 378)
