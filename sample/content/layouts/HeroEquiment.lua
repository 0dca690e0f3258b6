-- What the hero wears, on the left side of his window.
Worn.Page(LuaGlobal.AttachPartent, 290, 20)
