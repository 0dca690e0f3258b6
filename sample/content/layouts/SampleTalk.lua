-- An evening's talk at the river: what was said, a line to say something, and a letter with all that one can fill in.
local Width, Height = 720, 500

SampleTalk = SampleTalk or {}
local Talk = SampleTalk
Talk.speakers = { "阿澈", "小棠", "老白", "闻溪", "桨声" }
Talk.lines = {
    "今晚的灯漂得真远。#FACE<ID:1857010001>#",
    "谁有#ITEMLINK<STR:竹节剑,ID:101>#？我拿两个#ITEMLINK<STR:铜灯佩,ID:115>#换。",
    "#COLORCOLOR_ORANGE#沉钟渡#COLOREND#那边有扑灯蛾，一个人去可不成。",
    "石灯门见，#UILINK<STR:看告示,WND:告示>##IMAGE1856000005#",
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
    local close = Make.Close(window, "Close", Width - 42)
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
    Make.Caption(window, "MoneyName", "附上金币", x - 12, 130, 80)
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

-- What the servers' dialogs look like: a form in a text, with scripts of its own.
local Notice = [[<form>
  <script_entry>return SampleTalk.window ~= nil</script_entry>
  <script>
    function NoticeOpen(window, param)
        GUI:WndSetTextM(GUI:WndFindChildM(window, "Name"), "桨声")
    end
    function NoticeSign()
        local notice = GUI:WndFindWindow(0, "SampleNotice")
        local name = GUI:EditGetTextM(GUI:WndFindChildM(notice, "Name"))
        SampleTalk.Hear(name, "我明晚也去石灯门。")
        GUI:WndClose(notice)
    end
  </script>
  <dialog id="SampleNotice" w="420" h="260" center="true" close="true" title="石灯门告示" magic="1" OnInit="NoticeOpen"
      image="1900300000,1900300001,1900300002,1900300003,1900300004,1900300005,1900300006,1900300007,1900300008">
    <static id="Words" x="36" y="56" w="348" h="78"
        text="明晚#COLORCOLOR_ORANGE#戌时#COLOREND#在石灯门放灯，#IMAGE1857010001# 愿意同去的请在下面留名。"/>
    <image id="Field" x="36" y="140" w="348" h="46"
        image="1900300030,1900300031,1900300032,1900300033,1900300034,1900300035,1900300036,1900300037,1900300038"/>
    <edit id="Name" x="50" y="148" w="320" h="30" canedit="true" revmsg="true" limit="14" text_color="#dee2f0"/>
    <button id="Sign" x="150" y="204" image="1900340224" text="留名" text_color="#fff4d6" OnLButtonClick="NoticeSign"/>
  </dialog>
</form>]]

function Talk.Press(words)
    local text = GUI:RichEditGetSelectClickString(words)
    if text == "看告示" then
        UI:Lua_GenFormByString(Notice)
    elseif text ~= "" then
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
