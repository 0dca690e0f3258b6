-- The settings: tabs at the left, the chosen page beside them.
local window = LuaGlobal.AttachPartent
Make.Panel(window, "设置", 920, 640)
GUI:WndSetIsESCClose(window, true)
GUI:WndSetMoveWithLBM(window)
Make.Frame(window, "Inset", 1900300030, 176, 46, 720, 576)
local tabs = { { 0, "基本" }, { 1, "药品" }, { 2, "战斗" }, { 3, "拾取" }, { 6, "聊天" }, { 8, "画面" }, { 5, "按键" } }
for place, tab in ipairs(tabs) do
    local option = Make.Option(window, "Page" .. tab[1], tab[2], 34, place * 66 - 6)
    GUI:WndRegistScript(option, 1003, "LeaveGuide")
end
GUI:WndRegistScript(Make.Option(window, "Guide", "玩法", 34, 8 * 66 - 6), 1003, "ShowGuide")
Make.Close(window, "Close", 878, 0)

-- The guide lies over the pages until a tab is pressed.
function ShowGuide(button)
    local dialog = GUI:WndGetParentM(button)
    for _, page in ipairs({ "GameSettingBasic", "GameProtectSetting", "GameBattleSetting", "GameItemSetting",
        "GameItemSetting2", "GameChatSetting", "GameGraphicsQualitySetting", "HotKeySet" }) do
        local shown = GUI:WndFindChildM(dialog, page)
        if shown ~= 0 then
            GUI:WndSetVisible(shown, false)
        end
    end
    GUI:WndSetVisible(GUI:WndFindChildM(dialog, "GameUserGuide"), true)
    Make.Choose(dialog, { "Page0", "Page1", "Page2", "Page3", "Page6", "Page8", "Page5", "Guide" }, "Guide")
end
function LeaveGuide(button)
    GUI:ButtonSetIsActivePageBtn(GUI:WndFindChildM(GUI:WndGetParentM(button), "Guide"), false)
end
