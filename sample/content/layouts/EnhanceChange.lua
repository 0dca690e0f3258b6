-- Another kind of refining for an essence.
local window = LuaGlobal.AttachPartent
Forge.Panel(window, "改换类型", 360, 340)
for i, name in ipairs({ "PutEquipST", "PutMatST" }) do
    GUI:ItemCtrlCreate(window, "Item" .. i - 1, 1904600000, 80 + (i - 1) * 136, 60, 64, 64)
    Make.Caption(window, name, "", 52 + (i - 1) * 136, 126, 120)
end
Make.Caption(window, "NeedMoneyST", "", 30, 170, 120)
Make.Caption(window, "Money", "", 160, 170, 180, Make.Gold)
Forge.Kinds(window, "EnhanceType", 214)
Make.Button(window, "ChangeBtn", "改换", 120, 276)
Forge.Results(window, 80, 60)
