-- What the sample windows are made of, so that each says only what is its own. Places count from the window's corner.
Make = {}

Make.Ink = GUI:MakeARGB(255, 222, 226, 240)
Make.Gold = GUI:MakeARGB(255, 255, 238, 190)
Make.Warm = GUI:MakeARGB(255, 255, 244, 214)
Make.Dark = GUI:MakeARGB(255, 62, 28, 8)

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

-- A finger hits a little beside what it aims at: pictures may be smaller than what takes the press.
function Make.Touchable(button, width, height)
    GUI:ButtonSetSelectRange(button, width, height)
    return button
end

-- Places of buttons and tags count as if they were thirty high, so that rows of them stay rows.
function Make.Button(parent, id, text, x, y, call)
    local button = Make.Touchable(GUI:ButtonCreate(parent, id, 1900340224, x, y - 7), 128, 60)
    GUI:WndSetTextM(button, text)
    GUI:WndSetTextColorM(button, Make.Warm)
    if call then
        GUI:WndRegistScript(button, 1003, call)
    end
    return button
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
    local button = Make.Touchable(GUI:ButtonCreate(parent, id, 1969000020, x, y), 136, 60)
    GUI:WndSetFontSize(button, 18)
    GUI:WndSetTextM(button, text)
    GUI:WndSetTextColorM(button, Make.Ink)
    if call then
        GUI:WndRegistScript(button, 1003, call)
    end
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

function Make.SmallButton(parent, id, text, x, y)
    local button = Make.Touchable(GUI:ButtonCreate(parent, id, 1931800008, x, y - 4), 92, 56)
    GUI:WndSetTextM(button, text)
    GUI:WndSetTextColorM(button, Make.Warm)
    return button
end

-- A field to type into, with its frame.
function Make.Edit(parent, id, x, y, width, longest, isPassword)
    Make.Frame(parent, id .. "Frame", 1900300030, x - 12, y - 8, width + 24, 46)
    if not GUI.EditCreate then -- nobody can type yet
        return Make.Caption(parent, id, "guest", x, y, width)
    end
    local edit = GUI:EditCreate(parent, id, x, y, width, 30)
    GUI:WndSetTextColorM(edit, Make.Ink)
    GUI:EditSetMaxCharNum(edit, longest)
    GUI:EditSetIsPassWord(edit, isPassword or false)
    return edit
end

-- Text with colours and lines of its own.
function Make.Text(parent, id, x, y, width, height)
    if not GUI.RichEditCreate then
        return Make.Caption(parent, id, "", x, y, width, Make.Ink, height)
    end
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

-- A framed window with a title in the middle of the screen.
function Make.Panel(window, title, width, height)
    UI:Lua_GetScreenSize()
    GUI:WndSetPosM(window, (LuaRet[1] - width) / 2, (LuaRet[2] - height) / 2)
    GUI:WndSetSizeM(window, width, height)
    Make.Frame(window, "Frame", 1900300000, 0, 0, width, height)
    GUI:WndSetCanRevMsg(GUI:ImageCreate(window, "Plaque", 1900300010, (width - 300) / 2, -32), false)
    Make.Words(window, "Title", title, (width - 300) / 2, -19, 300, 30, 22, Make.Gold)
end

function Make.Check(parent, id, text, x, y)
    local check = GUI:CheckBoxCreate(parent, id, 1900112013, text, x, y)
    GUI:WndSetTextColorM(check, Make.Ink)
    return check
end

-- One of several lines; the list opens below it.
function Make.Choice(parent, id, x, y, width)
    Make.Frame(parent, id .. "Frame", 1900300030, x - 8, y - 6, width + 38, 38)
    return GUI:ComboBoxCreate(parent, id, 1900100108, x, y, width, 26, 130)
end

-- A short field with its frame close around it.
function Make.Field(parent, id, x, y, width, longest)
    Make.Frame(parent, id .. "Frame", 1900300030, x - 8, y - 6, width + 16, 38)
    local edit = GUI:EditCreate(parent, id, x, y, width, 26)
    GUI:WndSetTextColorM(edit, Make.Ink)
    GUI:EditSetMaxCharNum(edit, longest or 12)
    return edit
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
    local tab = Make.Touchable(GUI:ButtonCreate(window, id, 1904600010, x, y - 14), 98, 58)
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
    return Make.Caption(window, id, "0", x + 32, y + 1, width - 40, Make.Gold)
end

-- The panel of a form, with a title: whatever belongs to it is placed in it. Answers the panel.
function Make.Form(window, id, title, width, height)
    GUI:WndSetSizeM(window, width, height)
    local panel = GUI:WndCreateWnd(window, id, 0, 0, 0)
    GUI:WndSetSizeM(panel, width, height)
    Make.Frame(panel, "Dusk", 1900300060, -2000, -2000, 5000, 5000) -- whatever lies behind it steps back
    Make.Frame(panel, "Frame", 1900300000, 0, 0, width, height)
    GUI:WndSetCanRevMsg(GUI:ImageCreate(panel, "Plaque", 1900300010, (width - 300) / 2, -32), false)
    Make.Words(panel, "Title", title, (width - 300) / 2, -19, 300, 30, 22, Make.Gold)
    return panel
end

-- A row of a form: its name, a field and the hint that stands in it while it is empty.
function Make.Row(panel, id, name, hint, y, width, longest, isPassword)
    Make.Caption(panel, id .. "Name", name, 24, y, 90)
    local edit = Make.Edit(panel, id, 140, y, width or 240, longest or 32, isPassword)
    Make.Caption(panel, id .. "Hint", hint, 140, y, width or 240, GUI:MakeARGB(255, 128, 134, 160))
    return edit
end

-- A button that sends a code, and then counts down until it can send another one.
function Make.CodeButton(panel, x, y)
    local button = Make.Button(panel, "SendCode", "获取验证码", x, y)
    GUI:WndRegistScript(button, 1002, "Make.CountDown")
    return button
end

function Make.CountDown(button)
    if GUI:WndGetProperty(button, "code") ~= "1" then
        return
    end
    GUI:WndAddProperty(button, "code", "0")
    GUI:WndSetEnableM(button, false)
    local left = 60
    Make.counting = Make.counting or {}
    Make.counting[button] = left
    GUI:WndAddTimer(button, 7, 1000, "Make.Second")
end

function Make.Second(button)
    local left = (Make.counting[button] or 0) - 1
    Make.counting[button] = left
    if left > 0 then
        GUI:WndSetTextM(button, left .. " 秒")
        return
    end
    Make.counting[button] = nil
    GUI:WndDelTimer(button, 7)
    GUI:WndSetEnableM(button, true)
    GUI:WndSetTextM(button, "获取验证码")
end

function Make.Key(parent, id, x, y, width)
    Make.Frame(parent, id .. "Frame", 1900300030, x, y, width, 40)
    local key = GUI:ButtonCreate(parent, id, 0, x, y)
    GUI:WndSetSizeM(key, width, 40)
    GUI:WndSetTextColorM(key, Make.Ink)
    return key
end
