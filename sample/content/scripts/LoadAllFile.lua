-- The first script. It loads those that the others need.
UI:Lua_LoadLuaFile("Events")
UI:Lua_LoadLuaFile("Make")
UI:Lua_LoadLuaFile("Tips")
UI:Lua_LoadLuaFile("Things")
UI:Lua_LoadLuaFile("Talk")
UI:Lua_LoadLuaFile("Mirror")
UI:Lua_LoadLuaFile("Door")
UI:Lua_LoadLuaFile("Trade")
