-- The viewer of resources: a list of all that there is, and what the chosen one looks like.
local window = LuaGlobal.AttachPartent
local width, height = Make.Backdrop(window)
Make.Caption(window, "Title", "资源查看", width / 2 - 150, 16, 300, Make.Gold)
Make.Frame(window, "ListFrame", 1900300000, 24, 60, 420, height - 90)
local list = GUI:ListBoxCreate(window, "Names", 44, 84, 380, height - 140)
Make.Frame(window, "Stage", 1900300000, 470, 60, width - 494, height - 90)
GUI:ImageCreate(window, "Picture", 0, 520, 120)
GUI:AvatarAddLight(0, 0, 1.2, 255, 240, 220, 40, -30, 0)
GUI:AvatarCreate(window, "Figure", 470 + (width - 494) / 2, height / 2 + 60)

Make.Caption(window, "Chosen", "", 500, height - 80, width - 560, Make.Ink)

ResViewData = {}
CL:GetResData()
for i, name in ipairs(LuaRet) do
    ResViewData[i] = name
    GUI:ListBoxAddString(list, tostring(name):gsub("^Sound/.*/", ""), Make.Ink)
end

-- Pictures, people and creatures are shown, sounds are heard. Of everything else its name is told.
function ResViewShow(list)
    local name = tostring(ResViewData[GUI:ListBoxGetCurSelLine(list) + 1])
    local window = GUI:WndGetParentM(list)
    GUI:WndSetTextM(GUI:WndFindChildM(window, "Chosen"), name)
    GUI:WndSetImageID(GUI:WndFindChildM(window, "Picture"), tonumber(name) or 0)

    local model = tonumber(name:match("^0[568]/0(%d%d%d%d)$"))
    local figure = GUI:WndFindChildM(window, "Figure")
    GUI:WndSetVisible(figure, model ~= nil)
    if model then
        GUI:AvatarSetModel(figure, model)
    end
    if name:match("^Sound/") then
        CL:Play2DSound(name, 5)
    end
end
GUI:WndRegistScript(list, 1700, "ResViewShow")
