-- What the pictures cost. Each switch holds at once.
local window = LuaGlobal.AttachPartent
local switches = { { 0, "太慢时自动降低画质" }, { 4, "高帧率" }, { 12, "垂直同步" }, { 9, "精细贴图" }, { 5, "抗锯齿" }, { 6, "泛光" },
    { 7, "锐化" }, { 1, "柔和阴影" }, { 2, "玩家阴影" }, { 3, "怪物阴影" }, { 8, "人物阴影" }, { 10, "雾" }, { 11, "震屏" } }
for i, switch in ipairs(switches) do
    local check = Make.Check(window, "Quality" .. switch[1], switch[2], 200 + (i - 1) % 2 * 340,
        70 + math.floor((i - 1) / 2) * Make.Row)
    CL:GetGraphicsQualitySetting(switch[1])
    GUI:CheckBoxSetCheck(check, LuaRet)
    GUI:WndRegistScriptEx(check, 1200, "TurnQuality", tostring(switch[1]))
end

function TurnQuality(check, _, _, _, index)
    CL:SetGraphicsQualitySetting(tonumber(index), GUI:CheckBoxGetCheck(check))
end
