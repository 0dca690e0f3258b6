-- Which level.
local window = LuaGlobal.AttachPartent
Make.Panel(window, "升到哪一级？", 700, 240)
for i = 0, 6 do
    local image = GUI:ImageCreate(window, "ImgLvl" .. i, 1931800012, 24 + i * 94, 70)
    GUI:ImageSetFitSize(image, true)
    GUI:WndSetSizeM(image, 88, 64)
    Make.Caption(window, "Edit" .. i, "", 24 + i * 94, 87, 88)
end
Make.Foot(window, { { "BtnOk", "就这一级" }, { "BtnCancel", "算了" } })
