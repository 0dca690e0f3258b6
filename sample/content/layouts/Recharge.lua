-- Lanterns' oil for money: an order goes out for the amount that is pressed.
local window = GUI:WndCreateWnd(0, "Recharge", 0, 0, 0)
Make.Panel(window, "灯油", 420, 230)
GUI:WndSetIsESCClose(window, true)
Make.Caption(window, "Hint", "选一个数目，付款由手机完成。", 20, 40, 380)
for i, money in ipairs({ 30, 300, 9000 }) do
    local button = Make.Button(window, "Money" .. money, money .. " 元", 24 + (i - 1) * 128, 96)
    GUI:WndRegistScriptEx(button, 1003, "BuyOil", tostring(money))
end
Make.Button(window, "Leave", "算了", 150, 160, "LeaveRecharge")

function BuyOil(_, _, _, _, money)
    CL:Pay(2, tonumber(money), 1, "oil", "灯油", "点灯用的油", "")
end

function LeaveRecharge()
    GUI:WndClose(GUI:WndFindWindow(0, "Recharge"))
end
