-- Deleted roles that can come back.
local window = LuaGlobal.AttachPartent
Make.Panel(window, "恢复角色", 380, 430)
Make.Caption(window, "NoticeEdit", "删除后 7 天内可以恢复", 30, 34, 320, Make.Gold)
local list = GUI:WndCreateScrollWnd(window, "RoleList", 40, 76, 310, 268)
for row = 0, 9 do
    local name = GUI:ButtonCreate(list, "Name" .. row, 0, 0, row * 54)
    GUI:WndSetSizeM(name, 280, Make.Finger)
    GUI:WndSetVisible(name, false)
end
Make.Foot(window, { { "Cancel", "关闭" }, { "Recover", "恢复" } })

-- The server has answered by then.
GUI:WndAddTimer(list, 7, 500, "RecoverRoleList_TellNone")
function RecoverRoleList_TellNone(list)
    GUI:WndDelTimer(list, 7)
    if not GUI:WndGetVisible(GUI:WndFindChildM(list, "Name0")) then
        GUI:WndSetTextM(GUI:WndFindChildM(GUI:WndGetParentM(list), "NoticeEdit"), "没有删除过的角色")
    end
end
