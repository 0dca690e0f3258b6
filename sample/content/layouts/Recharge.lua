-- Lanterns' oil for money: an order goes out for the amount that is pressed.
local window = GUI:WndCreateWnd(0, "Recharge", 0, 0, 0)
Make.Panel(window, "灯油", 460, 240)
GUI:WndSetIsESCClose(window, true)
Make.Caption(window, "Hint", "选一个数目，付款由手机完成。", 20, 40, 420)
for i, money in ipairs({ 30, 300, 9000 }) do
    local button = Make.Button(window, "Money" .. money, money .. " 元", 26 + (i - 1) * 144, 100)
    GUI:WndRegistScriptEx(button, 1003, "BuyOil", tostring(money))
end
Make.Foot(window, { { "Leave", "算了", "LeaveRecharge" } })

function BuyOil(_, _, _, _, money)
    CL:Pay(2, tonumber(money), 1, "oil", "灯油", "点灯用的油", "")
end

function LeaveRecharge()
    GUI:WndClose(GUI:WndFindWindow(0, "Recharge"))
end
