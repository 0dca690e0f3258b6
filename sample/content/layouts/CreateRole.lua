-- A new role: job, gender, name.
local window = LuaGlobal.AttachPartent
local width, height = Make.Backdrop(window)
local x, y = width - 560, height / 2 - 180 -- the stage is free for the figure
Make.Frame(window, "Frame", 1900300000, x, y, 520, 340)
Make.Caption(window, "Title", "新角色", x + 110, y + 14, 300, Make.Gold)
for job, name in ipairs({ "战士", "法师", "道士", "弓箭手" }) do
    GUI:WndSetParam(Make.Button(window, "RoleCreate" .. job - 1, name, x - 102 + job * 122, y + 70), job - 1)
end
Make.Button(window, "ButtonMale", "男", x + 130, y + 130)
Make.Button(window, "ButtonFemale", "女", x + 270, y + 130)
Make.Edit(window, "RoleName", x + 110, y + 200, 200, 14)
Make.Button(window, "Randombutton", "换个名字", x + 360, y + 200)
Make.Button(window, "Back", "返回", x + 90, y + 276)
Make.Button(window, "Create", "创建", x + 310, y + 276)
