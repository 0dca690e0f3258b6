-- What the player chose last time holds: whether the sticks stay, and whether there are two.
LuaGlobal.ShowRockerFixed = true
LuaGlobal.ShowTwoRocker = Hud.IsChosen(22)
Make.Stick(LuaGlobal.AttachPartent, 150)
