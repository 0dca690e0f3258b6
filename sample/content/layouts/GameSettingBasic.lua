-- What is seen, and how loud it is.
local window = LuaGlobal.AttachPartent
local switches = { { 0, "玩家名字" }, { 19, "怪物名字" }, { 10, "家族名字" }, { 11, "师徒夫妻称号" }, { 32, "职业和等级" },
    { 3, "伤害数字" }, { 8, "受伤时的血条" }, { 23, "血量数字" }, { 6, "装备磨损提醒" }, { 7, "地上物品闪光" },
    { 9, "装备对比" }, { 14, "物品自动叠放" }, { 4, "免按 Shift" }, { 20, "固定摇杆" }, { 22, "双摇杆" },
    { 21, "隐藏帽子" }, { 40, "隐藏盾牌" }, { 18, "隐藏他人翅膀" }, { 28, "隐藏他人称号" }, { 101, "隐藏自己的翅膀" },
    { 16, "隔位刺杀" } } -- the last one only for some jobs
for i = 0, #switches do
    local switch = switches[i + 1]
    Make.Check(window, switch and "Check" .. switch[1] or "CheckHideBuffMagic", switch and switch[2] or "隐藏状态特效",
        196 + i % 3 * 232, 64 + math.floor(i / 3) * Make.Finger)
end

for i, volume in ipairs({ "音乐", "音效" }) do
    local x = 200 + (i - 1) * 350
    Make.Label(window, "Volume" .. i, volume, x, 462, 50)
    local slider = GUI:SlideCreate(window, "SlideScale" .. i + 1, 1900300023, 1900300024, 1900300025, x + 52, 453, 180, 48)
    GUI:SetSlideThumbOffset(slider, 0, 0, false)
    Make.Field(window, "EditScale" .. i + 1, x + 254, 462, 60, 4)
end
local sound = Make.Check(window, "Sound", "声音", 196, 518)
GUI:WndRegistScript(sound, 1200, "TurnSound")
function TurnSound()
    CL:OnSoundMute(0)
end

-- Whoever logs in through the messenger can tell who he is.
Make.Label(window, "PlatFormDesc", "", 330, 518, 100)
Make.Label(window, "PlatFormID", "", 432, 518, 300, Make.Gold)
Make.Button(window, "CopyInfoButton", "复制", 754, 518)
