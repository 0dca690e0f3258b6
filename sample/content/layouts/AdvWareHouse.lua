-- The large warehouse: pages of cells, of which the window's parameter says which one is seen.
local window = LuaGlobal.AttachPartent
local width = Make.Store(window, "大库房", 0, 512)
for page = 0, 3 do
    Make.Tab(window, "Shelf" .. page, ({ "一层", "二层", "三层", "四层" })[page + 1], 24 + page * 100, 46, "OpenShelf", page)
end
Make.Cells(window, 40, 24, 78)
Make.Button(window, "SortOut", "整理", width - 144, 78 + 5 * Make.CellStep + 12)

function OpenShelf(tab, _, _, _, page)
    local house = GUI:WndGetParentM(tab)
    for i = 0, 3 do
        GUI:ButtonSetIsActivePageBtn(GUI:WndFindChildM(house, "Shelf" .. i), i == tonumber(page))
    end
    GUI:WndSetParam(house, tonumber(page))
end
OpenShelf(GUI:WndFindChildM(window, "Shelf0"), 0, 0, 0, "0")
