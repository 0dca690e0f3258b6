-- What the sample windows are made of, so that each says only what is its own. Places count from the window's corner.
Make = Make or {}

Make.Ink = GUI:MakeARGB(255, 222, 226, 240)
Make.Gold = GUI:MakeARGB(255, 255, 238, 190)
Make.Warm = GUI:MakeARGB(255, 255, 244, 214)
Make.Dark = GUI:MakeARGB(255, 62, 28, 8)
Make.Faint = GUI:MakeARGB(255, 170, 174, 196)

-- What a thumb hits and an eye reads, in units of the screen: 10.6 of them are a millimetre on a phone. Rows are `Row`
-- apart at least, so that no two hit areas share a place.
Make.Finger, Make.Around, Make.Row = 48, 8, 56

Make.Centred = 0x400000 -- flag of texts and fields

-- Nine parts of a frame with the ids from `first` on. Presses go through it.
function Make.Frame(parent, id, first, x, y, width, height)
    local frame = GUI:ImageCreate(parent, id, 0, x, y)
    GUI:ImageSetAroundImageEx(frame, first, first + 1, first + 2, first + 3, first + 4, first + 5, first + 6, first + 7,
        first + 8, true)
    GUI:WndSetSizeM(frame, width, height)
    GUI:WndSetCanRevMsg(frame, false)
    return frame
end

function Make.Caption(parent, id, text, x, y, width, color, height)
    local caption = GUI:ButtonCreate(parent, id, 0, x, y)
    GUI:WndSetSizeM(caption, width, height or 30)
    GUI:WndSetTextM(caption, text)
    GUI:WndSetTextColorM(caption, color or Make.Ink)
    GUI:WndSetCanRevMsg(caption, false)
    return caption
end

-- The same from the left.
function Make.Label(parent, id, text, x, y, width, color)
    local label = GUI:EditCreate(parent, id, x, y, width, 30)
    GUI:EditSetCanEdit(label, false)
    GUI:WndSetCanRevMsg(label, false)
    GUI:WndSetTextM(label, text)
    GUI:WndSetTextColorM(label, color or Make.Ink)
    return label
end

-- The same for one line in the middle of a bar or of a cell, however large its letters are.
function Make.Words(parent, id, text, x, y, width, height, size, color)
    local words = Make.Caption(parent, id, text, x, y, width, color, height)
    GUI:WndSetFontSize(words, size)
    GUI:ButtonSetTextCanOverflow(words, true)
    GUI:WndSetTextOffset(words, 0, math.floor((20 - size) / 2 + 0.5))
    return words
end

-- Fills its control, and shows a part of itself as a bar does.
function Make.Stretch(picture, width, height)
    GUI:ImageSetFitSize(picture, true)
    GUI:WndAddProperty(picture, "image_fitsize_draw_scale_and_rect", "1")
    GUI:WndSetSizeM(picture, width, height)
end

-- A finger hits a little beside what it aims at: what takes the press is larger than the picture, by the usual measure
-- unless another is given.
function Make.Touchable(button, width, height)
    GUI:WndGetSizeM(button)
    GUI:ButtonSetSelectRange(button, width or LuaRet[1] + 2 * Make.Around, height or LuaRet[2] + 2 * Make.Around)
    return button
end

-- Words are thirty high. Whatever else stands in their row gets the same y, and lies around its middle.
local function Middle(y)
    return y + (30 - Make.Finger) / 2
end

local function Plaque(parent, id, picture, text, x, y, color, call)
    local button = Make.Touchable(GUI:ButtonCreate(parent, id, picture, x, y))
    GUI:WndSetTextM(button, text)
    GUI:WndSetTextColorM(button, color)
    if call then
        GUI:WndRegistScript(button, 1003, call)
    end
    return button
end

function Make.Button(parent, id, text, x, y, call)
    return Plaque(parent, id, 1900340236, text, x, Middle(y), Make.Warm, call)
end

function Make.SmallButton(parent, id, text, x, y)
    return Plaque(parent, id, 1931800016, text, x, Middle(y), Make.Warm)
end

-- Buttons side by side along a window's lower edge: id, text and perhaps what it calls.
function Make.Foot(window, buttons)
    GUI:WndGetSizeM(window)
    local width, height = LuaRet[1], LuaRet[2]
    local step = math.min(148, (width - 24) / #buttons)
    local left = (width - step * #buttons) / 2 + (step - 120) / 2
    for i, button in ipairs(buttons) do
        Make.Button(window, button[1], button[2], left + (i - 1) * step, height - 57, button[3])
    end
end

-- The one button to go on: x and y are its middle.
function Make.Go(parent, id, text, x, y)
    local button = Make.Touchable(GUI:ButtonCreate(parent, id, 1969000010, x - 150, y - 42), 300, 84)
    GUI:WndSetFontSize(button, 28)
    GUI:ButtonSetTextCanOverflow(button, true)
    GUI:WndSetTextOffset(button, 0, -4)
    GUI:WndSetTextOutlineSize(button, 0)
    GUI:WndSetTextM(button, text)
    GUI:WndSetTextColorM(button, Make.Dark)
    return button
end

-- What stands back behind it.
function Make.Quiet(parent, id, text, x, y, call)
    local button = Plaque(parent, id, 1969000020, text, x, y, Make.Ink, call)
    GUI:WndSetFontSize(button, 18)
    return button
end

-- One of several pictures with a word beside it.
function Make.Card(parent, id, picture, text, x, y)
    local card = GUI:ButtonCreate(parent, id, picture, x, y)
    GUI:WndSetTextM(card, text)
    GUI:WndSetTextOffset(card, 32, 0)
    GUI:WndSetTextColorM(card, Make.Warm)
    return card
end

-- One of several, of which one is chosen.
function Make.Option(parent, id, text, x, y)
    local option = Make.Button(parent, id, text, x, y)
    GUI:WndSetImageID(option, 1900340232)
    return option
end
function Make.Choose(parent, options, chosen)
    for _, id in ipairs(options) do
        GUI:ButtonSetIsActivePageBtn(GUI:WndFindChildM(parent, id), id == chosen)
    end
end

local function Framed(parent, id, x, y, width, longest, margin)
    Make.Frame(parent, id .. "Frame", 1900300030, x - margin, Middle(y), width + 2 * margin, Make.Finger)
    local edit = GUI:EditCreate(parent, id, x, Middle(y), width, Make.Finger)
    GUI:WndSetTextColorM(edit, Make.Ink)
    GUI:EditSetMaxCharNum(edit, longest)
    GUI:WndRegistScript(edit, 1500, "Make.Confirm")
    return edit
end

-- Enter in one of the window's fields presses this button.
function Make.OnEnter(window, button)
    GUI:WndAddProperty(window, "enter", button)
end
function Make.Confirm(field)
    local window = GUI:WndGetParentM(field)
    local button = GUI:WndFindChildM(window, GUI:WndGetProperty(window, "enter"))
    if button ~= 0 and GUI:WndGetVisible(button) then
        GUI:WndClick(button)
    end
end

-- A field to type into, with its frame.
function Make.Edit(parent, id, x, y, width, longest, isPassword)
    local edit = Framed(parent, id, x, y, width, longest, 12)
    GUI:EditSetIsPassWord(edit, isPassword or false)
    return edit
end

-- A short one with its frame close around it.
function Make.Field(parent, id, x, y, width, longest)
    return Framed(parent, id, x, y, width, longest or 12, 8)
end

-- Text with colours and lines of its own.
function Make.Text(parent, id, x, y, width, height)
    local text = GUI:RichEditCreate(parent, id, x, y, width, height)
    GUI:RichEditSetEditEnable(text, false)
    return text
end

-- The night over the river, whatever shape the screen has.
function Make.Backdrop(parent)
    UI:Lua_GetScreenSize()
    local width, height = LuaRet[1], LuaRet[2]
    GUI:WndSetSizeM(parent, width, height)
    return width, height
end

-- A window of its own over all of the screen.
function Make.Cover(id)
    local window = GUI:WndCreateWnd(0, id, 0, 0, 0)
    return window, Make.Backdrop(window)
end

-- A framed window with a title in the middle of the screen.
function Make.Panel(window, title, width, height)
    UI:Lua_GetScreenSize()
    GUI:WndSetPosM(window, (LuaRet[1] - width) / 2, (LuaRet[2] - height) / 2)
    GUI:WndSetSizeM(window, width, height)
    Make.Frame(window, "Frame", 1900300000, 0, 0, width, height)
    Make.Title(window, title, width)
end

-- On a plaque over the window's upper edge.
function Make.Title(window, title, width)
    GUI:WndSetCanRevMsg(GUI:ImageCreate(window, "Plaque", 1900300010, (width - 300) / 2, -32), false)
    Make.Words(window, "Title", title, (width - 300) / 2, -19, 300, 30, 22, Make.Gold)
end

function Make.Check(parent, id, text, x, y)
    local check = GUI:CheckBoxCreate(parent, id, 1900112023, text, x, Middle(y))
    GUI:CheckBoxSetCenterTextVertically(check, true)
    GUI:WndSetTextColorM(check, Make.Ink)
    return check
end

-- A list whose rows a finger hits, and pushes up and down.
function Make.List(parent, id, x, y, width, height)
    local list = GUI:ListBoxCreate(parent, id, x, y, width, height)
    GUI:ListBoxSetDefaultColor(list, 2, Make.Ink)
    GUI:ListBoxSetOffsetY(list, Make.Finger - 24) -- beside a line of text
    GUI:ListBoxSetSlideUpDown(list, true)
    return list
end

-- Where its columns begin.
function Make.Columns(list, places)
    GUI:ListBoxSetColumnNum(list, #places)
    for column, x in ipairs(places) do
        GUI:ListBoxSetColumnPos(list, column - 1, x)
    end
end

-- What an empty list says in its middle: why there is nothing, or what to do. Lists are filled by what the server answers,
-- so it waits for that first.
function Make.Empty(list, text)
    GUI:WndGetSizeM(list)
    local width, height = LuaRet[1], LuaRet[2]
    local words = Make.Text(list, "Empty", 20, math.floor(height / 3), width - 40, 80)
    GUI:WndAddFlags(words, Make.Centred)
    GUI:WndSetCanRevMsg(words, false)
    GUI:RichEditSetDefaultTextColor(words, Make.Faint)
    GUI:RichEditAppendString(words, text)
    GUI:WndSetVisible(words, false)
    GUI:WndAddTimer(list, 7, 500, "Make.ShowEmpty")
    return list
end
function Make.ShowEmpty(list)
    GUI:WndSetVisible(GUI:WndFindChildM(list, "Empty"), GUI:ListBoxGetLineCount(list) == 0)
end

-- A single cell is closed, with a lock on it, until it is opened; its window gives it a thing to hold first.
function Make.OpenCell(cell)
    GUI:WndAddTimer(cell, 7, 1, "Make.CellOpens")
end
function Make.CellOpens(cell)
    GUI:WndDelTimer(cell, 7)
    LuaArg = true
    GUI:ItemCtrlSetGUIDataPropByType(cell, 6)
end

-- One of several lines; the list opens below it.
function Make.Choice(parent, id, x, y, width)
    Make.Frame(parent, id .. "Frame", 1900300030, x - 8, Middle(y), width + 42, Make.Finger)
    local choice = GUI:ComboBoxCreate(parent, id, 1900100108, x, Middle(y), width + 26, Make.Finger, 5 * Make.Finger)
    GUI:ListBoxSetOffsetY(GUI:ComboBoxGetListHandle(choice), Make.Finger - 24)
    return choice
end

-- Cells for things, "Item0" and so on, eight in a row. Two such windows fit side by side.
Make.CellStep = 68
function Make.Cells(parent, count, x, y)
    for i = 0, count - 1 do
        local column, row = i % 8, math.floor(i / 8)
        local cell = GUI:ItemCtrlCreate(parent, "Item" .. i, 1904600000, x + column * Make.CellStep,
            y + row * Make.CellStep, 64, 64)
        GUI:WndAddProperty(cell, "db_click_use_item", "1")
    end
end

-- The same with names of their own, numbered from `first` on.
function Make.Grid(parent, name, first, count, columns, x, y)
    for i = 0, count - 1 do
        GUI:ItemCtrlCreate(parent, name .. first + i, 1904600000, x + i % columns * Make.CellStep,
            y + math.floor(i / columns) * Make.CellStep, 64, 64)
    end
end

-- A window of cells on one half of the screen: 0 is the left one.
function Make.Store(window, title, side, height)
    local width = 8 * Make.CellStep + 44
    Make.Panel(window, title, width, height)
    UI:Lua_GetScreenSize()
    local middle = LuaRet[1] / 2
    GUI:WndSetPosM(window, side == 0 and middle - width - 6 or middle + 6, math.max((LuaRet[2] - height) / 2 - 30, 24))
    GUI:WndSetIsESCClose(window, true)
    local close = Make.Close(window, "Close", width - 42)
    GUI:WndRegistScriptEx(close, 1003, "Make.CloseParent", "")
    return width
end

-- What closes a window: x and y are those of a picture of 28.
function Make.Close(window, id, x, y)
    return Make.Touchable(GUI:ButtonCreate(window, id, 1906300005, x - 8, (y or 14) - 8), 64, 64)
end

function Make.CloseParent(button)
    GUI:WndClose(GUI:WndGetParentM(button))
end

-- The tag of a page above the cells.
function Make.Tab(window, id, text, x, y, call, value)
    local tab = Make.Touchable(GUI:ButtonCreate(window, id, 1904600010, x, y + 30 - Make.Finger), 98, 64)
    GUI:WndSetTextM(tab, text)
    GUI:WndSetTextColorM(tab, Make.Warm)
    if call then
        GUI:WndRegistScriptEx(tab, 1003, call, tostring(value))
    end
    return tab
end

-- A picture with a number behind it: money and such.
function Make.Amount(window, id, picture, x, y, width)
    Make.Frame(window, id .. "Frame", 1900300030, x, y, width, 32)
    local coin = GUI:ImageCreate(window, id .. "Coin", picture, x + 2, y + 2)
    GUI:ImageSetFitSize(coin, true)
    GUI:WndSetSizeM(coin, 28, 28)
    GUI:WndSetCanRevMsg(coin, false)
    local amount = Make.Label(window, id, "0", x + 32, y + 1, width - 40, Make.Gold)
    GUI:WndAddFlags(amount, Make.Centred)
    return amount
end

-- The panel of a form, with a title: whatever belongs to it is placed in it. Answers the panel.
function Make.Form(window, id, title, width, height)
    GUI:WndSetSizeM(window, width, height)
    local panel = GUI:WndCreateWnd(window, id, 0, 0, 0)
    GUI:WndSetSizeM(panel, width, height)
    Make.Frame(panel, "Dusk", 1900300060, -2000, -2000, 5000, 5000) -- whatever lies behind it steps back
    Make.Frame(panel, "Frame", 1900300050, 0, 0, width, height)
    Make.Title(panel, title, width)
    return panel
end

-- A line of a form: its name, a field and the hint that stands in it while it is empty.
function Make.Entry(panel, id, name, hint, y, width, longest, isPassword)
    Make.Label(panel, id .. "Name", name, 28, y, 90)
    local edit = Make.Edit(panel, id, 140, y, width or 240, longest or 32, isPassword)
    Make.Label(panel, id .. "Hint", hint, 140, y, width or 240, Make.Faint)
    GUI:WndRegistScript(edit, 1501, "Make.ShowHint")
    return edit
end
function Make.ShowHint(edit)
    GUI:WndSetVisible(GUI:WndFindChildM(GUI:WndGetParentM(edit), GUI:WndGetIDM(edit) .. "Hint"),
        GUI:EditGetTextM(edit) == "")
end

-- A button that sends a code, and then counts down until it can send another one: at once when none went out.
function Make.CodeButton(panel, x, y)
    local button = Make.Button(panel, "SendCode", "获取验证码", x, y)
    GUI:WndRegistScript(button, 1002, "Make.CountDown")
    return button
end

function Make.CountDown(button)
    if GUI:WndGetProperty(button, "code") ~= "1" then
        return
    end
    GUI:WndSetEnableM(button, false)
    local left = 60
    Make.counting = Make.counting or {}
    Make.counting[button] = left
    GUI:WndAddTimer(button, 7, 1000, "Make.Second")
end

function Make.Second(button)
    local left = GUI:WndGetProperty(button, "code") == "1" and (Make.counting[button] or 0) - 1 or 0
    Make.counting[button] = left
    if left > 0 then
        GUI:WndSetTextM(button, left .. " 秒")
        return
    end
    Make.counting[button] = nil
    GUI:WndDelTimer(button, 7)
    GUI:WndAddProperty(button, "code", "0")
    GUI:WndSetEnableM(button, true)
    GUI:WndSetTextM(button, "获取验证码")
end

function Make.Key(parent, id, x, y, width, picture)
    Make.Frame(parent, id .. "Frame", picture or 1900300030, x, y, width, Make.Finger)
    local key = GUI:ButtonCreate(parent, id, 0, x, y)
    GUI:WndSetSizeM(key, width, Make.Finger)
    GUI:WndSetTextColorM(key, Make.Ink)
    return key
end

-- A stick: a base, a ring that points where the finger is, a knob, and how fast the player goes.
function Make.Stick(window, x)
    for place, picture in pairs({ [2] = 1861000001, [3] = 1861000002, [4] = 1861000003, [5] = 1861000004 }) do
        GUI:WndSetUserData(window, picture, place)
    end
    GUI:WndSetUserData(window, x, 0)
    GUI:WndSetUserData(window, 160, 1)
    GUI:WndSetUserData(window, 1, 6)
    GUI:ImageCreate(window, "ControlBg", 1861000001, 0, 0)
    GUI:ImageCreate(window, "ControlRing", 1861000006, 0, 0)
    GUI:ImageCreate(window, "TextImage", 1861000003, 0, 0)
    GUI:ImageCreate(window, "Control", 1861000005, 0, 0)
end
