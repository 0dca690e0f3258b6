-- A new role: job, gender, name.
local window = LuaGlobal.AttachPartent
local width, height = Make.Backdrop(window)
local x, y = width - 400, height / 2 - 210 -- beside the new role, who stands in the middle
Make.Frame(window, "Frame", 1900300000, x, y, 360, 420)
Make.Caption(window, "Title", "新角色", x + 30, y + 14, 300, Make.Gold)
for job, name in ipairs({ "战士", "法师", "道士", "弓箭手" }) do
    local column, row = (job - 1) % 2, math.floor((job - 1) / 2)
    GUI:WndSetParam(Make.Button(window, "RoleCreate" .. job - 1, name, x + 50 + column * 140, y + 66 + row * 46), job - 1)
end
Make.Button(window, "ButtonMale", "男", x + 50, y + 176)
Make.Button(window, "ButtonFemale", "女", x + 190, y + 176)
Make.Edit(window, "RoleName", x + 70, y + 232, 220, 14)
Make.Button(window, "Randombutton", "换个名字", x + 120, y + 292)
Make.Button(window, "Back", "返回", x + 50, y + 354)
Make.Button(window, "Create", "创建", x + 190, y + 354)
