-- The viewer of resources: a list of all that there is, and what the chosen one looks like.
local window = LuaGlobal.AttachPartent
local width, height = Make.Backdrop(window)
Make.Caption(window, "Title", "资源查看", width / 2 - 150, 16, 300, Make.Gold)
Make.Frame(window, "ListFrame", 1900300000, 24, 60, 420, height - 90)
local list = GUI:ListBoxCreate(window, "Names", 44, 84, 380, height - 140)
Make.Frame(window, "Stage", 1900300000, 470, 60, width - 494, height - 90)
local picture = GUI:ImageCreate(window, "Picture", 0, 520, 120)

Make.Caption(window, "Chosen", "", 500, height - 80, width - 560, Make.Ink)

ResViewData = {}
CL:GetResData()
for i, name in ipairs(LuaRet) do
    ResViewData[i] = name
    GUI:ListBoxAddString(list, tostring(name), Make.Ink)
end

-- Pictures are shown at once; of everything else its name is told.
function ResViewShow(list)
    local name = ResViewData[GUI:ListBoxGetCurSelLine(list) + 1]
    local window = GUI:WndGetParentM(list)
    GUI:WndSetTextM(GUI:WndFindChildM(window, "Chosen"), tostring(name))
    GUI:WndSetImageID(GUI:WndFindChildM(window, "Picture"), tonumber(name) or 0)
end
GUI:WndRegistScript(list, 1700, "ResViewShow")
