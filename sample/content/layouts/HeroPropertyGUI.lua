-- Names and numbers of the hero, one below the other.
local window = LuaGlobal.AttachPartent
local edits = { "JobEdit", "", "HPEdit", "MPEdit", "PhyAttacEdit", "MagicAttacEdit", "DaoAttacEdit", "PhyDefEdit",
    "MagicDefineEdit", "HitEdit", "MissEdit", "RoleLucky", "ExtremAtcEdit", "HandPowerEdit" }
for i, edit in ipairs(edits) do
    local y = 4 + (i - 1) * 32
    GUI:WndSetFontSize(Make.Caption(window, "Edit" .. i - 1, "", 4, y, 90, Make.Ink, 26), 18)
    if edit == "" then
        Worn.Bar(window, "ExpImage", 100, y + 7, 180)
    else
        GUI:WndSetFontSize(Make.Caption(window, edit, "", 100, y, 180, Make.Gold, 26), 18)
    end
end
