-- Another kind of refining for an essence.
local window = LuaGlobal.AttachPartent
Forge.Panel(window, "改换类型", 360, 350)
for i, name in ipairs({ "PutEquipST", "PutMatST" }) do
    GUI:ItemCtrlCreate(window, "Item" .. i - 1, 1904600000, 80 + (i - 1) * 136, 48, 64, 64)
    Make.Caption(window, name, "", 52 + (i - 1) * 136, 112, 120)
end
Make.Label(window, "NeedMoneyST", "", 34, 156, 130)
Make.Label(window, "Money", "", 168, 156, 180, Make.Gold)
Forge.Kinds(window, "EnhanceType", 212)
Make.Foot(window, { { "ChangeBtn", "改换" } })
Forge.Results(window, 80, 48)
