-- What the player is busy with, and how much of it is done.
local window = LuaGlobal.AttachPartent
Make.Frame(window, "Frame", 1900300030, 0, 0, 360, 84)
local text = GUI:EditCreate(window, "ProgressText", 20, 10, 320, 26)
GUI:WndSetTextColorM(text, Make.Gold)
GUI:ImageCreate(window, "Rail", 1900300020, 90, 50)
GUI:ImageCreate(window, "RateImage", 1900300021, 90, 50)
GUI:EditCreate(window, "Edit", 280, 40, 70, 26)
