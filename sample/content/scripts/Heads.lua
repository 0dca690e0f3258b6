-- Over heads: names stand above them, and the labels of damage are this world's own pictures.
LuaGlobal.PlayerTextPosType = 1
LuaGlobal.MonsterTextPosType = 1
LuaGlobal.ShowIsPlayerHPHeight = false
LuaGlobal.MissImageID = 1907700000
LuaGlobal.KnockingImageID2 = 1907700001
LuaGlobal.OtherKnockingImageID2 = 1907700001
LuaGlobal.MianYiImageID = 1907700002
LuaGlobal.OtherMianYiImageID = 1907700002
LuaGlobal.AttachHurtImageID = 1907700003
LuaGlobal.ExpImageID = 1907700004
LuaGlobal.RoleMarkImageID = 1907700005
LuaGlobal.NormalStallTitleImageID = "1907710000"
LuaGlobal.HighLightStallTitleImageID = "1907710001"
LuaGlobal.CareStallTitleImageID = "1907710002"

-- Whether the health of creatures is seen in numbers, as the player chose last time.
Listen(LUA_EVENT_INITMAININTERFACE, function()
    CL:ChangeBasicSetting(23, Hud.IsChosen(23))
end)
