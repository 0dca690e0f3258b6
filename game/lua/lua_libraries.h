// What scripts can `require` or find as a global beside Lua's own: json, lpeg, socket.core, mime.core, struct, pb.
#pragma once

#include <cstdio>
#include <exception>

struct lua_State;

// Lua's own libraries included. What can't be opened is logged.
void OpenLuaLibraries(lua_State* L);
// socket.core and mime.core; part of it unless LuaConst says otherwise.
void OpenLuaSocket(lua_State* L);

// struct.pack(format, ...), struct.unpack(format, bytes[, position]), struct.size(format).
int OpenStruct(lua_State* L);
// pb.load(descriptors), pb.encode(type, table), pb.decode(type, bytes), pb.enum(type, name or number), pb.clear().
int OpenPb(lua_State* L);

namespace lua {

// Ends the running C function with an error that names the script's line. Nothing may wait for its destructor there.
int Fail(lua_State* L, const char* message);

// A C function of Lua from one that throws.
template <int (*Serve)(lua_State*)>
int Served(lua_State* L)
{
    char message[500];
    try {
        return Serve(L);
    } catch (const std::exception& error) {
        std::snprintf(message, sizeof message, "%s", error.what());
    }
    return Fail(L, message);
}

} // namespace lua
