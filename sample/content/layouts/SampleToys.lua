-- A bench where lanterns are made. Scripts build and drive one of each control here, and a form text the same ones.
local Width, Height = 900, 560
local FirstThing = 1856000000
local Papers = { { "素纸", 0xffffffff }, { "橙纸", 0xffff9a3c }, { "青纸", 0xff5ad0c8 }, { "粉纸", 0xfff090c0 } }

SampleToys = { made = 0 }
local Toys = SampleToys

local function Child(name)
    return GUI:WndFindChildM(Toys.window, name)
end

function Toys.Build(parent)
    local window = GUI:WndCreateWnd(parent, "SampleToys", 0, 0, 0)
    Toys.window = window
    Make.Panel(window, "灯匠的工台", Width, Height)
    GUI:WndSetIsESCClose(window, true)
    GUI:WndSetMoveWithLBM(window)
    local close = Make.Close(window, "Close", Width - 42)
    GUI:WndRegistScript(close, 1003, "SampleToys.Close")

    -- What the lantern is like: a name, its paper, how large it is, and whether it burns.
    Make.Caption(window, "NameLabel", "灯名", 24, 60, 60)
    GUI:EditSetTextM(Make.Field(window, "Name", 92, 62, 150, 12), "小夜灯")
    Make.Caption(window, "PaperLabel", "灯纸", 24, 108, 60)
    local paper = Make.Choice(window, "Paper", 92, 110, 120)
    for i, one in ipairs(Papers) do
        GUI:ComboBoxAddString(paper, one[1], i, Make.Ink)
    end
    GUI:ComboBoxSetCurSelect(paper, 0)
    GUI:WndRegistScript(paper, 1300, "SampleToys.Show")
    Make.Caption(window, "SizeLabel", "大小", 24, 154, 60)
    GUI:SlideSetPercent(GUI:SlideCreate(window, "Size", 1900300020, 1900300021, 1900300022, 76, 164, 150, 12), 50)
    GUI:WndRegistScript(Child("Size"), 100001, "SampleToys.Show")
    GUI:CheckBoxSetCheck(Make.Check(window, "Lit", "点亮", 92, 196), true)
    GUI:WndRegistScript(Child("Lit"), 1200, "SampleToys.Show")

    -- The lantern itself, seen through a round hole.
    Make.Frame(window, "LampFrame", 1900300030, 24, 236, 226, 170)
    local hole = GUI:ClippingCreate(window, "Hole", 1906300005, 110, 290)
    GUI:ImageCreate(hole, "Spark", FirstThing + 6, -8, -8)
    GUI:ImageCreate(window, "Lamp", FirstThing + 3, 160, 290)
    Make.Button(window, "Make", "放到河里", 80, 420, "SampleToys.Add")
    Make.Button(window, "More", "更多", 80, 470, "SampleToys.OpenMenu")

    -- What was made: a list with its bar, a tree, and things in cells that turn like pages.
    Make.Frame(window, "ListFrame", 1900300030, 270, 56, 290, 170)
    local list = GUI:ListBoxCreate(window, "List", 282, 66, 266, 150)
    GUI:ListBoxSetColumnNum(list, 2)
    GUI:ListBoxSetColumnPos(list, 1, 150)
    GUI:ListBoxSetSlideUpDown(list, true)
    GUI:WndRegistScript(list, 1700, "SampleToys.Choose")
    Make.Frame(window, "TreeFrame", 1900300030, 270, 236, 290, 170)
    local tree = GUI:TreeCreate(window, "Tree", 282, 246, 250, 150)
    GUI:TreeSetRootIsVisible(tree, false)
    GUI:TreeReadFromString(tree, [[<t><item id="r" title="灯河"/><item id="r1" parent="r" title="上游" data="水急"/>
        <item id="r2" parent="r" title="下游" data="水缓"/><item id="g" title="石灯门"/></t>]])
    GUI:WndRegistScript(tree, 2200, "SampleToys.Place")
    GUI:ScrollBarVCreate(window, "Bar", 1900100104, 1900100108, 1900100100, 0, 534, 246, 150)
    GUI:WndRegistScript(Child("Bar"), 2100, "SampleToys.Scroll")
    local shelf = GUI:WndCreateScrollWnd(window, "Shelf", 282, 420, 266, 100)
    for i = 0, 11 do
        local cell = GUI:ItemCtrlCreate(shelf, "Cell" .. i, 1904600000, i % 3 * 76, math.floor(i / 3) * 66, 64, 64)
        for field, value in pairs({ [1] = FirstThing + i * 7, [5] = 1, [6] = true }) do -- its picture; one; open
            LuaArg = value
            GUI:ItemCtrlSetGUIDataPropByType(cell, field)
        end
    end

    -- Texts with every kind of link, and what came of the last press.
    Make.Frame(window, "TextFrame", 1900300030, 580, 56, 296, 350)
    local text = Make.Text(window, "Text", 594, 68, 268, 326)
    GUI:RichEditSetTotalLine(text, 40)
    GUI:RichEditAppendString(text, "#COLORCOLOR_GOLD2#去处#COLOREND#\n"
        .. "找#NPCLINK<STR:药师芷姑,NPCKEYNAME:药师芷姑,QUESTID:0>#买灯油，\n"
        .. "到#LINK<STR:石灯门,MAP:reed_town,POSX:20,POSY:20>#放灯，\n"
        .. "带上#ITEMLINK<STR:铜灯佩,ID:115>#，\n"
        .. "看看#UILINK<STR:灯谱,WND:灯谱,PARAM:3>#，\n"
        .. "或者#CLOSE<STR:收摊>#。\n")
    GUI:WndRegistScript(text, 1002, "SampleToys.Press")
    Make.Caption(window, "Said", "选好灯纸，放一盏灯", 580, 420, 296, Make.Gold)
    Make.Button(window, "Form", "照方子做", 650, 470, "SampleToys.OpenForm")
    Toys.Show()
end

function Toys.Say(text)
    GUI:WndSetTextM(Child("Said"), text)
end

function Toys.Show()
    local lamp, size = Child("Lamp"), 5000 + GUI:SlideGetPercent(Child("Size")) * 100
    local paper = Papers[GUI:ComboBoxGetCurSelect(Child("Paper")) + 1] or Papers[1]
    GUI:ImageSetColor(lamp, paper[2])
    GUI:ImageSetGray(lamp, not GUI:CheckBoxGetCheck(Child("Lit")))
    GUI:ImageSetTransfrom(lamp, size, size, 0)
end

function Toys.Add()
    local name = GUI:EditGetTextM(Child("Name"))
    if name == "" then
        return Toys.Say("给灯起个名字吧")
    end
    Toys.made = Toys.made + 1
    GUI:ListBoxAddString(Child("List"), name, Make.Ink)
    GUI:ListBoxAddString(Child("List"), GUI:WndGetText(Child("Paper")), Make.Gold)
    Toys.Say("第 " .. Toys.made .. " 盏灯漂远了")
end

function Toys.Choose()
    local list = Child("List")
    Toys.Say("你记得" .. GUI:ListBoxGetString(list, GUI:ListBoxGetCurSelLine(list), 0))
end

function Toys.Place()
    local tree = Child("Tree")
    Toys.Say(GUI:TreeGetTitleByID(tree, GUI:TreeGetCurSelectItemID(tree)) .. GUI:TreeGetCurSelectUserData(tree))
end

function Toys.Scroll()
    GUI:TreeSetScrollPos(Child("Tree"), GUI:ScrollBarGetPos(Child("Bar")))
end

-- The game follows the link; what it opens or starts is told by the event.
function Toys.Press(text)
    Temporary = text
    local pressed = GUI:RichEditGetSelectClickString(text)
    if pressed ~= "" then
        Toys.Say("你点了 " .. pressed)
    end
    UI:Lua_RichEditLinkControl()
end
Listen(LUA_EVENT_UILINK, function(word)
    if word == "灯谱" and Toys.window then
        Toys.Say("灯谱上写着：纸要薄，油要满")
    end
end)

function Toys.OpenMenu()
    Temporary = Toys.window
    if not UI:Lua_MenuGetMenu() then
        UI:Lua_MenuCreate("SampleToysMenu")
        UI:Lua_MenuAddItem(1, "清空名册", 0, -1, 0)
        UI:Lua_MenuAddItem(2, "灯纸", 0, -1, 0)
        for i, one in ipairs(Papers) do
            UI:Lua_MenuAddItem(10 + i, one[1], 0, 2, 0)
        end
        GUI:WndRegistScript(Temporary, 1800, "SampleToys.Menu")
    end
    UI:Lua_MenuShowPopupMenu(true)
end

function Toys.Menu(_, item)
    item = tonumber(item)
    if item == 1 then
        GUI:ListBoxClear(Child("List"))
    elseif item > 10 then
        GUI:ComboBoxSetCurSelect(Child("Paper"), item - 11)
        Toys.Show()
    end
end

-- The same kinds of controls out of one text.
local Frame = "1900300000,1900300001,1900300002,1900300003,1900300004,1900300005,1900300006,1900300007,1900300008"
local Form = [[<form><wnd id="SampleToysForm" x="430" y="180" w="420" h="330" esc_close="true" drag="true" OnInit="FormOpen">
    <image id="Frame" w="420" h="330" revmsg="false" image="]] .. Frame .. [["/>
    <static id="Words" x="30" y="26" w="360" h="60" text="灯方子：#COLORCOLOR_ORANGE#竹篾三根#COLOREND#，薄纸一张。"/>
    <edit id="Note" x="30" y="92" w="200" h="30" limit="12" text_color="#dee2f0"/>
    <check id="Oil" x="250" y="92" image="1900112013" text="加满灯油" text_color="#dee2f0" auto_change="true"/>
    <combobox id="Paper" x="30" y="138" w="160" h="26" length="100" image="1900100108" content="素纸,1;橙纸,2;青纸,3" text="素纸"/>
    <itemctrl id="Sample" x="326" y="122" w="64" h="64" init_item="115"/>
    <richedit id="Steps" x="30" y="180" w="290" h="84" canedit="false"/>
    <button id="Done" x="150" y="276" image="1900340224" text="照做" text_color="#fff4d6" OnLButtonClick="FormDone"/>
  </wnd></form>]]

function FormOpen(window)
    GUI:EditSetTextM(GUI:WndFindChildM(window, "Note"), "细竹篾")
    local steps = GUI:WndFindChildM(window, "Steps")
    GUI:RichEditSetDefaultTextColor(steps, Make.Ink)
    GUI:RichEditAppendString(steps, "一、弯竹成圈\n二、糊上薄纸\n三、放一盏灯油")
end

function FormDone(button)
    local window = GUI:WndGetParentM(button)
    local isFull = GUI:CheckBoxGetCheck(GUI:WndFindChildM(window, "Oil"))
    Toys.Say(isFull and "这盏灯能亮到天明" or "灯油少了些")
    GUI:WndClose(window)
end

function Toys.OpenForm()
    UI:Lua_GenFormByString(Form)
end

function Toys.Close()
    GUI:WndClose(Toys.window)
end

Toys.Build(LuaGlobal.AttachPartent)
