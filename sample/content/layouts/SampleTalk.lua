-- An evening's talk at the river: what was said, a line to say something, and a letter with all that one can fill in.
local Width, Height = 720, 500

SampleTalk = SampleTalk or {}
local Talk = SampleTalk
Talk.speakers = { "阿澈", "小棠", "老白", "闻溪", "桨声" }
Talk.lines = {
    "今晚的灯漂得真远。#FACE<ID:1857010001>#",
    "谁有#ITEMLINK<STR:竹节剑,ID:101>#？我拿两个#ITEMLINK<STR:铜灯佩,ID:115>#换。",
    "#COLORCOLOR_ORANGE#沉钟渡#COLOREND#那边有扑灯蛾，一个人去可不成。",
    "石灯门见，#UILINK<STR:看地图,WND:BIGMAP>##IMAGE1856000005#",
    "归灯符涨价了#FACE<ID:1857010002>#，原来#DELLINE<STR:二十文>#，现在三十文。",
}

local function Child(name)
    return GUI:WndFindChildM(Talk.window, name)
end

function Talk.Build(parent)
    local window = GUI:WndCreateWnd(parent, "SampleTalk", 0, 0, 0)
    Talk.window = window
    Make.Panel(window, "河边夜话", Width, Height)
    GUI:WndSetIsESCClose(window, true)
    GUI:WndSetMoveWithLBM(window)
    GUI:WndSetMagicUI(window, 1)
    local close = GUI:ButtonCreate(window, "Close", 1906300005, Width - 42, 14)
    GUI:WndRegistScript(close, 1003, "SampleTalk.Close")

    Make.Frame(window, "WordsFrame", 1900300030, 30, 56, 420, 338)
    local words = Make.Text(window, "Words", 44, 69, 392, 312)
    GUI:WndSetFlagsM(words, 64) -- nothing is seen beyond it
    GUI:RichEditSetTotalLine(words, 60)
    GUI:RichEditRegisterFace(words)
    GUI:WndRegistScript(words, 1002, "SampleTalk.Press")
    for i = 1, 12 do
        Talk.Hear(Talk.speakers[i % #Talk.speakers + 1], Talk.lines[i % #Talk.lines + 1])
    end
    Make.Caption(window, "Pressed", "", 30, 402, 420, Make.Gold)

    local line = Make.Edit(window, "Line", 46, 448, 256, 60)
    GUI:EditSetRememberStrNum(line, 10)
    GUI:WndRegistScript(line, 1500, "SampleTalk.Say")
    Make.Button(window, "Say", "说", 330, 448, "SampleTalk.Say")

    -- The letter.
    local x = 492
    Make.Caption(window, "LetterName", "收信人", x - 12, 50, 60)
    Make.Edit(window, "To", x, 88, 180, 14)
    Make.Caption(window, "MoneyName", "附上铜钱", x - 12, 130, 80)
    GUI:EditSetMaxNumber(Make.Edit(window, "Money", x, 168, 180, 20), 2, "1000000")
    Make.Caption(window, "KeyName", "暗语", x - 12, 210, 40)
    Make.Edit(window, "Secret", x, 248, 180, 12, true)
    Make.Caption(window, "TextName", "正文", x - 12, 290, 40)
    Make.Frame(window, "LetterFrame", 1900300030, x - 12, 322, 204, 122)
    local letter = GUI:EditCreate(window, "Letter", x, 332, 180, 104)
    GUI:WndSetTextColorM(letter, Make.Ink)
    GUI:EditSetMultiLineEdit(letter, true)
    GUI:EditSetTotalLine(letter, 3)
    Make.Button(window, "Send", "寄出", x + 60, 452, "SampleTalk.Send")
end

function Talk.Hear(speaker, text)
    local words = Child("Words")
    GUI:RichEditAppendString(words, "#COLORCOLOR_GOLD2#" .. speaker .. "：#COLOREND#" .. text .. "\n")
    GUI:RichEditSetTopPos(words, GUI:RichEditGetCurPosY(words))
end

function Talk.Say()
    local text = GUI:EditGetTextM(Child("Line"))
    if text ~= "" then
        Talk.Hear("我", text)
        GUI:EditSetTextM(Child("Line"), "")
    end
end

function Talk.Press(words)
    local text = GUI:RichEditGetSelectClickString(words)
    if text ~= "" then
        GUI:WndSetTextM(Child("Pressed"), "你点了 " .. text)
    end
end

function Talk.Send()
    local to = GUI:EditGetTextM(Child("To"))
    GUI:WndSetTextM(Child("Pressed"), to == "" and "信要寄给谁？" or "给" .. to .. "的信上路了")
end

function Talk.Close()
    GUI:WndClose(Talk.window)
end

Talk.Build(LuaGlobal.AttachPartent)
