-- A new role: job, gender, name.
local window = LuaGlobal.AttachPartent
local width, height = Make.Backdrop(window)
local x, y = width - 388, math.max(height / 2 - 300, 10) -- beside the new role, who stands in the middle
Make.Frame(window, "Frame", 1900300050, x, y, 360, 470)
Make.Words(window, "Title", "新角色", x + 30, y + 16, 300, 30, 24, Make.Gold)
for job, name in ipairs({ "战士", "法师", "道士", "弓箭手" }) do
    local column, row = (job - 1) % 2, math.floor((job - 1) / 2)
    local card = Make.Card(window, "RoleCreate" .. job - 1, 1969000030 + 4 * job, name, x + 20 + column * 164,
        y + 60 + row * 84)
    GUI:WndSetParam(card, job - 1)
end
for place, gender in ipairs({ { "ButtonMale", "男", 1989900000 }, { "ButtonFemale", "女", 1989905000 } }) do
    local left = x + 20 + (place - 1) * 164
    Make.Card(window, gender[1], 1969000030, gender[2], left, y + 244)
    local head = GUI:ImageCreate(window, gender[1] .. "Head", gender[3], left + 9, y + 253)
    Make.Stretch(head, 58, 58)
    GUI:WndSetCanRevMsg(head, false)
end
Make.Edit(window, "RoleName", x + 36, y + 348, 288, 14)
Make.Quiet(window, "Randombutton", "换个名字", x + 116, y + 402)
Make.Quiet(window, "Back", "返回", 36, height - 64)
Make.Go(window, "Create", "创建", x + 180, math.min(y + 530, height - 50))
Make.OnEnter(window, "Create")

-- Which job and which gender are chosen.
local jobs, genders = { "RoleCreate0", "RoleCreate1", "RoleCreate2", "RoleCreate3" }, { "ButtonMale", "ButtonFemale" }
function CreateRole_Mark(button)
    local id = GUI:WndGetIDM(button)
    Make.Choose(GUI:WndGetParentM(button), id:find("Role") and jobs or genders, id)
end
for _, options in ipairs({ jobs, genders }) do
    Make.Choose(window, options, options[1])
    for _, id in ipairs(options) do
        GUI:WndRegistScript(GUI:WndFindChildM(window, id), 1002, "CreateRole_Mark")
    end
end
