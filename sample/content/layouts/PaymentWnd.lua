-- Money becomes ingots: fixed amounts, one of the player's choice, and how it is paid.
local window = LuaGlobal.AttachPartent
Make.Panel(window, "充值", 700, 350)
Make.Close(window, "Close", 658)
local base = GUI:WndCreateWnd(window, "PaymentWnd", 0, 0, 0)
GUI:WndSetSizeM(base, 640, 350)
local function Panel(parent, name, x, y, width, height)
    local panel = GUI:WndCreateWnd(parent, name, 0, x, y)
    GUI:WndSetSizeM(panel, width, height)
    return panel
end

local Amounts = { 6, 30, 68, 198, 328, 648 }
GUI:WndSetUserData(window, #Amounts, 0)
local charge = Panel(base, "ChargeWnd", 30, 50, 400, 190)
for i, money in ipairs(Amounts) do
    local x, y = (i - 1) % 3 * 130, math.floor((i - 1) / 3) * 96
    local back = GUI:ImageCreate(charge, "BtnBg" .. i, 1931800020, x, y)
    GUI:ImageSetFitSize(back, true)
    GUI:WndSetSizeM(back, 120, 76)
    GUI:WndSetParam(back, money)
    Make.Caption(back, "BtnCharge", "¥" .. money, 0, 8, 120, Make.Gold)
    GUI:WndSetCanRevMsg(GUI:WndFindChildM(back, "BtnCharge"), true)
    GUI:WndRegistScriptEx(back, 1002, "Payment.Choose", tostring(money))
    GUI:WndRegistScriptEx(GUI:WndFindChildM(back, "BtnCharge"), 1002, "Payment.Choose", tostring(money))
    Make.Caption(back, "bonus", "+", 0, 32, 14)
    Make.Caption(back, "percent", "% 元宝", 30, 32, 70)
end

local main = GUI:WndCreateWnd(base, "BackWnd", 0, 0, 0) -- without a size it covers nothing
local order = Panel(main, "OrderWnd", 440, 50, 240, 270)
Make.Frame(order, "Frame", 1900300030, 0, 0, 240, 270)
Make.Caption(order, "Title", "付多少（元）", 20, 10, 200, Make.Gold)
Make.Caption(order, "RMB", "0", 20, 44, 200)
Make.Caption(order, "Text7", "多送", 40, 80, 70)
Make.Caption(order, "BonusPercent", "0%", 110, 80, 70, Make.Gold)
Make.Button(order, "AliPayBG", "支付宝", 60, 124)
Make.Button(order, "WechatBG", "微信", 60, 180)
Make.Caption(order, "CompanyName", "", 4, 232, 232)
GUI:WndSetFontSize(GUI:WndFindChildM(order, "CompanyName"), 18)

local other = Panel(main, "OtherWnd", 30, 262, 400, 60)
Make.Caption(other, "Title", "别的数目", 0, 10, 90)
Make.Field(other, "Cash", 110, 10, 120, 9)
Make.Button(other, "Btn_Confirm", "就它", 260, 10)
GUI:WndRegistScriptEx(GUI:WndFindChildM(other, "Btn_Confirm"), 1002, "Payment.ChooseOther", "")

local code = Panel(main, "ConfirmWnd", 440, 50, 240, 270)
Make.Frame(code, "Frame", 1900300000, 0, 0, 240, 270)
GUI:WndSetSizeM(GUI:ImageCreate(code, "QR_Code", 0, 30, 30), 180, 180)
GUI:WndSetVisible(code, false)

Payment = {}
function Payment.Choose(_, _, _, _, money)
    GUI:WndSetTextM(GUI:WndFindWindow(0, "PaymentWnd,PaymentWnd,BackWnd,OrderWnd,RMB"), money)
    local cards = GUI:WndFindWindow(0, "PaymentWnd,PaymentWnd,ChargeWnd")
    for i, amount in ipairs(Amounts) do -- the chosen one is lit
        GUI:WndSetImageID(GUI:WndFindChildM(cards, "BtnBg" .. i), amount == tonumber(money) and 1931800021 or 1931800020)
    end
end
function Payment.ChooseOther()
    Payment.Choose(0, 0, 0, 0, GUI:WndGetText(GUI:WndFindWindow(0, "PaymentWnd,PaymentWnd,BackWnd,OtherWnd,Cash")))
end
