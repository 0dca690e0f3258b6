-- Which level.
local window = LuaGlobal.AttachPartent
Make.Panel(window, "升到哪一级？", 700, 240)
for i = 0, 6 do
    local image = GUI:ImageCreate(window, "ImgLvl" .. i, 1931800012, 24 + i * 94, 70)
    GUI:ImageSetFitSize(image, true)
    GUI:WndSetSizeM(image, 84, 60)
    Make.Caption(window, "Edit" .. i, "", 24 + i * 94, 84, 84)
end
Make.Button(window, "BtnOk", "就这一级", 220, 180)
Make.Button(window, "BtnCancel", "算了", 360, 180)
