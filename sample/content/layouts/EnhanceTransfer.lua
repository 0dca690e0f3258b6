-- From one piece of equipment to another of its kind.
local window = LuaGlobal.AttachPartent
Forge.Panel(window, "转移精炼", 420, 290)
for i, name in ipairs({ "从这件", "转移石", "到这件" }) do
    Forge.Cell(window, i - 1, name, 60 + (i - 1) * 116, 52)
end
Forge.Row(window, "Money", "要多少金币", 170)
Make.Foot(window, { { "Transfer", "转移" } })
