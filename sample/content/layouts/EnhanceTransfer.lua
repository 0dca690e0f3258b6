-- From one piece of equipment to another of its kind.
local window = LuaGlobal.AttachPartent
Forge.Panel(window, "转移精炼", 420, 290)
for i, name in ipairs({ "从这件", "转移石", "到这件" }) do
    Forge.Cell(window, i - 1, name, 60 + (i - 1) * 116, 60)
end
Forge.Row(window, "Money", "要多少铜钱", 172)
Make.Button(window, "Transfer", "转移", 150, 226)
