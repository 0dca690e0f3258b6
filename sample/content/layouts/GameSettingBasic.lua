-- What is seen, and how loud it is.
local window = LuaGlobal.AttachPartent
local switches = { { 0, "玩家名字" }, { 19, "怪物名字" }, { 10, "家族名字" }, { 11, "师徒夫妻称号" }, { 32, "职业和等级" },
    { 3, "伤害数字" }, { 8, "受伤时的血条" }, { 23, "血量数字" }, { 6, "装备磨损提醒" }, { 7, "地上物品闪光" },
    { 9, "装备对比" }, { 14, "物品自动叠放" }, { 4, "免按 Shift" }, { 16, "隔位刺杀" }, { 20, "固定摇杆" }, { 22, "双摇杆" },
    { 21, "隐藏帽子" }, { 40, "隐藏盾牌" }, { 18, "隐藏他人翅膀" }, { 28, "隐藏他人称号" }, { 101, "隐藏自己的翅膀" } }
for i, switch in ipairs(switches) do
    Make.Check(window, "Check" .. switch[1], switch[2], 200 + (i - 1) % 3 * 220, 76 + math.floor((i - 1) / 3) * 38)
end
Make.Check(window, "CheckHideBuffMagic", "隐藏状态特效", 200, 76 + 7 * 38)

for i, volume in ipairs({ "音乐", "音效" }) do
    local y = 410 + i * 46
    Make.Caption(window, "Volume" .. i, volume, 190, y, 80)
    local slider = GUI:SlideCreate(window, "SlideScale" .. i + 1, 1900300020, 1900300021, 1900300022, 290, y + 10, 180, 12)
    GUI:SetSlideThumbOffset(slider, 0, 0, false)
    Make.Field(window, "EditScale" .. i + 1, 510, y, 60, 4)
end
local sound = Make.Check(window, "Sound", "声音", 630, 458)
GUI:WndRegistScript(sound, 1200, "TurnSound")
function TurnSound()
    CL:OnSoundMute(0)
end
