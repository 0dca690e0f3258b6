// The scripts' machine through its doors, without a window.
#include "common/archive.h"
#include "common/file.h"
#include "game/base/debug.h"
#include "game/base/timer_manager.h"
#include "game/lua/game_gui_data_bridge.h"
#include "game/lua/lua_help.h"
#include "game/lua/lua_module.h"
#include "game/lua/lua_task.h"
#include "game/lua/script_api.h"
#include "game/protocol/item_records.h"
#include "game/util/files/path_utility.h"
#include "game/util/files/zrc4.h"

#include <gmock/gmock.h>
#include <lua.hpp>

#include <filesystem>

using testing::HasSubstr;

namespace {

// Members as a room would bring them.
int s_sum = 0;
struct Box {
    int width = 0;
} s_box;
struct BoxOfHandle {
    Box* box;
    bool IsMissing() const { return !box; }
};

} // namespace

template <>
struct ScriptArgument<BoxOfHandle> {
    static BoxOfHandle Read(lua_State* L, int index)
    {
        return {ScriptArgument<int>::Read(L, index) == 1 ? &s_box : nullptr};
    }
};

namespace {

const ClMembers s_members = {
    Member("TestSum", [](int a, int b, int c) { return s_sum = a + b + c; }),
    Member("TestByte", [](uint8_t value) { return int(value); }),
    Member("TestColor", [](uint32_t value) { return value; }),
    Member("TestLong", [](int64_t value) { return value; }),
    Member("TestText", [](std::string_view text) { return int(text.size()); }),
    Member("TestTextOrNil", [](TextOrNil text) { return int(text.size()); }),
    Member("TestBool", [](bool value) { return !value; }),
    Member("TestThrow", [](int value) -> int { throw std::runtime_error("no such item: " + std::to_string(value)); }),
    Member("TestWidth", [](BoxOfHandle box) { return box.box->width; }).Else(-1),
    Member("TestSetWidth", [](BoxOfHandle box, int width) { box.box->width = width; }),
    Member("TestCallBack", [](std::string_view function) { return LuaManager::CallFunction(function); }),
    Member("TestCallValue",
           [](const LuaRef& function, int value) { return LuaManager::CallFunction(function, value); }),
    Member("TestTable", [](const LuaTable& table) { return table.Get<int>("count") + table.Length(); }),
};

class Scripts : public testing::Test {
protected:
    Scripts()
    {
        LuaModule::InitializationScriptEngine();
        LuaManager::Instance().Init();
        Log();
    }
    ~Scripts() override { LuaState::Close(); }

    static std::string Log()
    {
        std::string text;
        CDebug::Save(text);
        return text;
    }
    // Runs it and gives what it returns, as text.
    static std::string Result(const std::string& chunk)
    {
        LuaState::SetVar("result", nullptr);
        LuaManager::Instance().RunLuaString("result = tostring((function() " + chunk + " end)())", "test");
        return LuaState::GetVar<std::string>("result");
    }
    static int Count(const std::string& text, std::string_view part)
    {
        int count = 0;
        for (size_t at = 0; (at = text.find(part, at)) != text.npos; ++at)
            ++count;
        return count;
    }
};

TEST_F(Scripts, LibrariesAreThere)
{
    EXPECT_EQ(Result("return require('json').encode({1, 2, 'x'})"), R"([1,2,"x"])");
    EXPECT_EQ(Result("return lpeg.match(lpeg.R('09')^1 * lpeg.P(-1), '123')"), "4");
    EXPECT_EQ(Result("return type(require('socket.core').tcp)"), "function");
    EXPECT_EQ(Result("return require('mime.core').b64('abc')"), "YWJj");
    EXPECT_EQ(Result("return bit.band(7, 12)"), "4");
    EXPECT_EQ(Result("return load('return 1 + 1')() + loadstring('return ...')(3)"), "5");
    EXPECT_EQ(Result("return load('return x', 'named', 't', {x = 8})()"), "8");
    EXPECT_EQ(Log(), "");
}

// Anybody on the way of the line can send a script.
TEST_F(Scripts, ReachNoFilesProgramsOrMemory)
{
    for (const char* name : {"os.execute",
                             "os.exit",
                             "os.remove",
                             "os.rename",
                             "os.getenv",
                             "os.tmpname",
                             "io",
                             "ffi",
                             "jit",
                             "loadfile",
                             "dofile",
                             "string.dump",
                             "debug.getregistry",
                             "debug.setmetatable",
                             "debug.getupvalue",
                             "package.loadlib",
                             "package.searchpath",
                             "package.loaded.io",
                             "package.loaded.ffi",
                             "package.preload.ffi",
                             "package.loaders[2]",
                             "newproxy",
                             "require('socket.core').tcp().setfd",
                             "require('socket.core').udp().setfd"})
        EXPECT_EQ(Result(std::string("return ") + name), "nil") << name;
    EXPECT_EQ(Result("return load('return 1LL + 1')()"), "2LL"); // the machine knows such numbers by its ffi
    for (const char* library : {"ffi", "io", "jit", "jit.util", "string.buffer", "table.new", "cjson", "ltn12"})
        EXPECT_EQ(Result(fmt::format("package.cpath = '/usr/lib/x86_64-linux-gnu/lua/5.1/?.so' "
                                     "package.path = '/usr/share/lua/5.1/?.lua' return (pcall(require, '{}'))",
                                     library)),
                  "false")
            << library;

    const std::unique_ptr<lua_State, void (*)(lua_State*)> other(luaL_newstate(), lua_close);
    luaL_openlibs(other.get());
    ASSERT_EQ(luaL_dostring(other.get(), "return string.dump(function() ran = 'compiled' end)"), 0);
    size_t size = 0;
    const char* const bytes = lua_tolstring(other.get(), -1, &size);
    const std::string compiled(bytes, size);
    LuaState::SetVar("chunk", compiled);
    for (const char* call :
         {"load(chunk)", "loadstring(chunk)", "load(chunk, 'name', 'b')",
          "load((function() local rest = chunk return function() local part = rest rest = nil return part end end)())"})
        EXPECT_EQ(Result(std::string("return (") + call + ")"), "nil") << call;
    EXPECT_FALSE(LuaState::DoBuff(compiled, "of a pack"));
    EXPECT_FALSE(LuaState::DoString(compiled, "of a server"));
    EXPECT_EQ(Result("return ran"), "nil");
}

// Goes through all that scripts have, and all that their libraries make for them.
TEST_F(Scripts, ReachNoMetatableOfAnObject)
{
    constexpr const char* kWalk = R"lua(
        local seen, objects, open = {}, 0, {}
        local function visit(value, path)
            local kind = type(value)
            if seen[value] or kind ~= "table" and kind ~= "userdata" and kind ~= "function" then return end
            seen[value] = true
            local behind = getmetatable(value)
            if kind == "userdata" then
                objects = objects + 1
                if type(behind) == "table" then open[#open + 1] = path end
            end
            visit(behind, path .. " (metatable)")
            if kind == "function" then visit(getfenv(value), path .. " (environment)") end
            for key, member in next, kind == "table" and value or
    {
    }
    do
                visit(key, path .. " (key)")
                visit(member, path .. "." .. tostring(key))
            end
        end
        for name in pairs(package.preload) do require(name) end
        for name, library in pairs(package.loaded) do
            for key, member in pairs(library ~= _G and type(library) == "table" and library or {}) do
                if type(member) == "function" and key ~= "select" then -- that would wait
                    visit({pcall(member)}, name .. "." .. key .. "()")
                    visit({pcall(member, 0)}, name .. "." .. key .. "(0)")
                end
            end
        end
        visit(_G, "_G")
        return (objects > 10 and "" or "only " .. objects .. " objects") .. table.concat(open, ", "))lua";
    EXPECT_EQ(Result(kWalk), "");
    // Those of objects that only a connection makes stand here too.
    const LuaCall look;
    lua_State* const L = look.State();
    for (lua_pushnil(L); lua_next(L, LUA_REGISTRYINDEX) != 0; lua_pop(L, 1)) {
        if (lua_type(L, -2) != LUA_TSTRING || !lua_istable(L, -1))
            continue;
        lua_getfield(L, -1, "__gc");
        lua_getfield(L, -2, "__metatable");
        EXPECT_TRUE(lua_isnil(L, -2) || lua_isstring(L, -1)) << lua_tostring(L, -4);
        lua_pop(L, 2);
    }
}

TEST_F(Scripts, SocketsAreChosenAmongSockets)
{
    constexpr const char* kPair = "local s = require('socket.core') local server = s.tcp() server:bind('127.0.0.1', 0) "
                                  "server:listen(1) local client = s.tcp() client:connect(server:getsockname()) ";
    EXPECT_EQ(Result(std::string(kPair) + "local ready, _, why = s.select({server, client}, nil, 1) "
                                          "return #ready .. tostring(ready[1] == server) .. tostring(ready[server])"),
              "1true1");
    for (const char* wrong : {"{getfd = function() return 1e300 end, dirty = function() end}", "lpeg.P(1)", "5"})
        EXPECT_EQ(Result(fmt::format("return (pcall(require('socket.core').select, {{{}}}, nil, 0))", wrong)), "false")
            << wrong;
    EXPECT_EQ(Result("return require('socket.core').protect(function(a) return a + 1 end)(4)"), "5");
}

TEST_F(Scripts, StructPacksAndUnpacks)
{
    EXPECT_EQ(
        Result("return (struct.pack('>I2b<i4s', 258, -1, -2, 'ab'):gsub('.', function(c) return c:byte() .. ' ' end))"),
        "1 2 255 254 255 255 255 97 98 0 ");
    EXPECT_EQ(Result("return table.concat({struct.unpack('>I2b<i4sd', struct.pack('>I2b<i4sd', 65535, -5, -70000, 'x', "
                     "0.5))}, ' ')"),
              "65535 -5 -70000 x 0.5 18");
    EXPECT_EQ(Result("return table.concat({struct.unpack('Bc0', '\\3abcd')}, ' ')"), "abc 5");
    EXPECT_EQ(Result("return struct.size('!bi4!2bd')"), "18");
    for (const char* wrong :
         {"struct.unpack('i4', 'abc')", "struct.unpack('s', 'abc')", "struct.pack('i9', 1)", "struct.pack('q', 1)",
          "struct.pack('i4', {})", "struct.unpack('Bc0', '\\200abc')", "struct.unpack('b', 'a', 1e300)",
          "struct.pack('i4', 0/0)", "struct.unpack('c999999999', 'a')"})
        EXPECT_EQ(Result(std::string("return pcall(function() ") + wrong + " end)"), "false") << wrong;
}

TEST_F(Scripts, PbSpeaksDescribedMessages)
{
    // message Part {int32 id; string name}  message All {repeated Part parts; int64 big; Kind kind; map<string, int32>
    // m}
    constexpr const char* kDescriptors =
        "local function field(tag, text) return struct.pack('BBB', tag, #text % 128 + 128, math.floor(#text / 128)) .. "
        "text end "
        "local function member(name, number, label, kind, type) return field(18, field(10, name) .. "
        "struct.pack('BBBBBB', 24, number, 32, label, 40, kind) .. (type and field(50, type) or '')) end "
        "local part = field(34, field(10, 'Part') .. member('id', 1, 1, 5) .. member('name', 2, 1, 9) .. "
        "member('inner', 3, 1, 11, '.t.Part')) "
        "local all = field(34, field(10, 'All') .. member('parts', 1, 3, 11, '.t.Part') .. member('big', 2, 1, 3) .. "
        "member('kind', 3, 1, 14, '.t.Kind')) "
        "local kind = field(42, field(10, 'Kind') .. field(18, field(10, 'NONE') .. '\\16\\0') .. field(18, field(10, "
        "'SWORD') .. '\\16\\7')) "
        "pb.load(field(10, field(10, 't.proto') .. field(18, 't') .. part .. all .. kind .. field(98, 'proto3'))) ";
    EXPECT_EQ(
        Result(std::string(kDescriptors) +
               "local m = pb.decode('t.All', pb.encode('.t.All', {parts = {{id = 5, name = 'a'}, {id = -1}}, big = "
               "'#9007199254740993', kind = 'SWORD'})) "
               "return m.parts[1].id .. m.parts[1].name .. m.parts[2].id .. m.kind .. #m.parts .. pb.enum('t.Kind', "
               "'SWORD') .. "
               "pb.enum('t.Kind', 7)"),
        "5a-1SWORD27SWORD");
    for (const char* wrong :
         {"pb.encode('t.None', {})", "pb.encode('t.Part', {id = 'x'})", "pb.encode('t.Part', {id = 1e20})",
          "pb.decode('t.Part', '\\255\\255')", "pb.load('\\255')", "pb.encode('t.All', {parts = 5})",
          "local t = {} t.inner = t pb.encode('t.Part', t)"})
        EXPECT_EQ(Result(std::string("return pcall(function() ") + wrong + " end)"), "false") << wrong;
}

TEST_F(Scripts, WhatScriptsDoWrongIsAnErrorOfTheirOwn)
{
    constexpr struct {
        const char* name;
        const char* chunk;
        const char* message;
    } kCases[] = {
        {"a plain error", "error('broken')", "broken"},
        {"an error that is no text", "error({})", "a table as error"},
        {"a missing function", "Nowhere()", "attempt to call global 'Nowhere'"},
        {"endless recursion", "local function f() return 1 + f() end f()", "stack overflow"},
        {"recursion through a library", "local function f(s) return (s:gsub('.', f)) end f('x')", "stack overflow"},
        {"recursion through loading",
         "local first local function f() local ran = false "
         "local _, why = load(function() if not ran then ran = true f() end end) first = first or why end "
         "f() error(first:match('stack overflow'))",
         "stack overflow"},
        {"recursion through formatting",
         "local t = setmetatable({}, {__tostring = function(t) local s = ('%s'):format(t) return s end}) tostring(t)",
         "stack overflow"},
        {"recursion through protected calls",
         "local function f() return assert(require('socket.core').protect(f)()) end f()", "stack overflow"},
        {"recursion through modules",
         "local n = 0 local function f() n = n + 1 package.preload['m' .. n] = f return (require('m' .. n)) end f()",
         "stack overflow"},
        {"recursion through patterns", "local p p = lpeg.P(1) / function() return 1, p:match('x') end p:match('x')",
         "stack overflow"},
        {"recursion through coroutines", "local function f() coroutine.wrap(f)() end f()", "stack overflow"},
        {"coroutines that were made before",
         "local all = {} for i = 1, 200000 do all[i] = coroutine.create(function() "
         "assert(coroutine.resume(all[i + 1])) end) end assert(coroutine.resume(all[1]))",
         "stack overflow"},
        {"a deep pattern", "local p = lpeg.P(1) for i = 1, 50000 do p = -p end p:match('x')", "pattern is too large"},
        {"a pattern of an endless number", "lpeg.P(-2^31)", "pattern is too large"},
        {"a pattern so often that its size overflows", "local p = lpeg.P(('x'):rep(4096)) ^ 524288",
         "pattern is too large"},
        {"a text so long that its size overflows", "require('json').encode(('x'):rep(360000000))", "not enough memory"},
        {"values under the script's own", "require('socket.core').skip(-1, 1)", "below zero"},
        {"a deep match", "lpeg.setmaxstack(1e7) lpeg.match({lpeg.Cs('a' * lpeg.V(1)) + 'b'}, ('a'):rep(1e6) .. 'b')",
         "stack overflow"},
        {"recursion through sorting", "local function f() table.sort({2, 1}, f) return true end f()", "stack overflow"},
        {"recursion through the game", "function Again() CL:TestCallBack('Again') end Again()",
         "call each other without end"},
        {"recursion that branches", "function Again() CL:TestCallBack('Again') CL:TestCallBack('Again') end Again()",
         "call each other without end"},
        {"a number too large", "CL:TestSum(1e10, 0, 0)", "out of range"},
        {"a number too small", "CL:TestSum(-2147483649, 0, 0)", "out of range"},
        {"a byte too large", "CL:TestByte(256)", "out of range"},
        {"no number", "CL:TestLong(0/0)", "out of range"},
        {"an endless number", "CL:TestLong(1/0)", "out of range"},
        {"a table for a text", "CL:TestText({})", "must be a string, not table"},
        {"a text for a number", "CL:TestSum(1, 'x', 3)", "must be a number, not string"},
        {"nil for a truth value", "CL:TestBool(nil)", "must be a boolean, not nil"},
        {"too few arguments", "CL:TestSum(1, 2)", "takes 3 arguments, not 2"},
        {"too many arguments", "CL:TestSum(1, 2, 3, 4)", "takes 3 arguments, not 4"},
        {"a dot for the colon", "CL.TestSum(1, 2, 3)", "with a colon"},
        {"another object", "CL.TestSum(GUI, 1, 2, 3)", "with a colon"},
        {"a failure in the game", "CL:TestThrow(7)", "no such item: 7"},
        {"a change of the API", "Veltor3DGame.LuaApi.Instance = 5", "can't be changed"},
        {"New with an argument", "Veltor3DGame.LuaApi.New(1)",
         "invalid arguments to ctor method: Veltor3DGame.LuaApi.New"},
        {"New of the single instance", "Veltor3DFramework.Singleton_Veltor3DGame_LuaApi.New(1)",
         "invalid arguments to ctor method: Veltor3DFramework.Singleton<Veltor3DGame.LuaApi>.New"},
    };
    for (const auto& one : kCases) {
        s_sum = 0;
        LuaManager::Instance().RunLuaString(one.chunk, "test");
        const std::string log = Log();
        EXPECT_THAT(log, HasSubstr(one.message)) << one.name;
        EXPECT_LE(Count(log, "stack traceback"), 1) << one.name;
        EXPECT_EQ(s_sum, 0) << one.name;
        // It goes on as if nothing had been.
        EXPECT_EQ(Result("return CL:TestSum(1, 2, 3)"), "6") << one.name;
    }
    LuaManager::Instance().RunLuaString("local function inner() error('broken') end\ninner()", "test");
    const std::string log = Log();
    EXPECT_EQ(Count(log, "stack traceback"), 1);
    EXPECT_THAT(log, HasSubstr("in function 'inner'"));
}

// Whether there is room left for a traceback depends on the frames.
TEST_F(Scripts, EndlessRecursionSaysWhere)
{
    std::string values = "0";
    for (int count = 1; count < 40; ++count) {
        LuaManager::Instance().RunLuaString("function Deep(...) return 1 + Deep(" + values + ") end", "deep");
        LuaManager::Instance().RunLuaString("Deep()", "test");
        EXPECT_THAT(Log(), testing::AllOf(HasSubstr("stack overflow"), HasSubstr("[string \"test\"]"))) << count;
        values += ", 0";
    }
}

TEST_F(Scripts, ArgumentsBecomeTheirTypes)
{
    constexpr struct {
        const char* call;
        const char* result;
    } kCases[] = {
        {"CL:TestSum(1.9, -1.9, 0)", "0"},     // truncated
        {"CL:TestSum(0xffffffff, 1, 0)", "0"}, // the sign doesn't count
        {"CL:TestColor(0xff102030)", "4279246896"},
        {"CL:TestColor(-1)", "4294967295"},
        {"CL:TestLong(2^53)", "9.007199254741e+15"},
        {"CL:TestText(12)", "2"},
        {"CL:TestText(nil)", "0"},
        {"CL:TestTextOrNil(nil)", "0"},
        {"CL:TestBool(false)", "true"},
        {"CL:TestTable({1, 2, count = 5})", "7"},
        {"CL:TestWidth(2)", "-1"}, // its failure value
        {"select('#', CL:TestSetWidth(2, 5))", "0"},
        {"tostring(GUI) .. tostring(UI)", "Veltor3DGame.GUIScriptAPIVeltor3DGame.LuaApi"},
        {"UI == Veltor3DGame.LuaApi.Instance", "true"},
        {"UI == Veltor3DFramework.Singleton_Veltor3DGame_LuaApi.Instance", "true"},
        {"UI == Veltor3DGame.LuaApi.New()", "false"},
        {"Veltor3DGame.GameLuaAPI.New():TestSum(1, 2, 3)", "6"},
        {"coroutine.wrap(function() F = function() return 1 end return CL:TestCallBack('F') end)()", "true"},
        {"CL:TestCallValue(function(v) seen = v end, 5) and seen", "5"},
    };
    for (const auto& one : kCases)
        EXPECT_EQ(Result(std::string("return ") + one.call), one.result) << one.call;
    EXPECT_EQ(Log(), "");
}

TEST_F(Scripts, FunctionsAreCalledByName)
{
    LuaManager& scripts = LuaManager::Instance();
    scripts.RunLuaString(
        "function Add(a, b) return a + b end "
        "Bag = {size = 7} function Bag.Add(a, b) return a + b + 1 end function Bag:Size() return self.size end "
        "Base = {Deep = function() return 'deep' end} Bag.Inner = setmetatable({}, {__index = Base}) "
        "function Half(x) return x end function Fail() error('oh') end "
        "function Kinds(...) local t = {} for i = 1, select('#', ...) do t[i] = type((select(i, ...))) end return "
        "table.concat(t, ' ') end");
    EXPECT_EQ(scripts.CallFunctionAndReturn<int>("Add", 2, 3), 5);
    EXPECT_EQ(scripts.CallFunctionAndReturn<int>("Bag.Add", 2, 3), 6);
    EXPECT_EQ(scripts.CallFunctionAndReturn<int>("Bag:Size"), 7);
    EXPECT_EQ(scripts.CallFunctionAndReturn<std::string>("Bag.Inner.Deep"), "deep");
    EXPECT_EQ(scripts.CallFunctionAndReturn<int>("Half", 2.5), 2);
    EXPECT_EQ(scripts.CallFunctionAndReturn<int>("Half", 3.5), 4);
    // Each argument in its own place.
    EXPECT_EQ(scripts.CallFunctionAndReturn<std::string>("Kinds", uint8_t(1), nullptr, int16_t(2), "x", true, 5ull),
              "number nil number string boolean number");
    EXPECT_EQ(Log(), "");

    // A wrong or missing result is the empty one; the log tells.
    EXPECT_EQ(scripts.CallFunctionAndReturn<int>("Half", 1e10), 0);
    EXPECT_EQ(scripts.CallFunctionAndReturn<int>("Half", "x"), 0);
    EXPECT_EQ(scripts.CallFunctionAndReturn<uint32_t>("Half", -1), 0u);
    EXPECT_EQ(scripts.CallFunctionAndReturn<int>("Fail"), 0);
    EXPECT_EQ(Count(Log(), "\n"), 4 + 3); // the last with its traceback
    EXPECT_FALSE(scripts.CallFunction("Fail"));
    EXPECT_FALSE(scripts.CallFunction("Nowhere", 1));
    EXPECT_FALSE(scripts.CallFunction("Bag.Nowhere.Deeper"));
    EXPECT_FALSE(scripts.FunctionExist("Bag"));
    EXPECT_FALSE(scripts.FunctionExist(""));

    // What a script replaces is called from then on.
    scripts.RunLuaString("function Add() return 0 end");
    EXPECT_EQ(scripts.CallFunctionAndReturn<int>("Add", 2, 3), 0);
}

TEST_F(Scripts, EventsBringTheirValues)
{
    GameGUIDataBridge& bridge = GameGUIDataBridge::Instance();
    LuaManager::Instance().RunLuaString(
        "seen = '' function OnGameLuaEvent(id) seen = seen .. id for i = 1, 9 do "
        "seen = seen .. ' ' .. tostring(LuaParam[i]) end if LuaParam[1] == 'fail' then error('oh') end end");
    const auto raise = [&](const auto&... values) {
        LuaState::SetVar("seen", "");
        bridge.OnGameLuaEvent(LUA_EVENT_ONADDITEM, values...);
        return LuaState::GetVar<std::string>("seen");
    };
    EXPECT_EQ(raise(), "6 nil nil nil nil nil nil nil nil nil");
    EXPECT_EQ(raise("剑", 18446744073709551615ull, 4294967295u, true, 0.5f, nullptr, std::vector<int>{1, 2, 3},
                    std::vector<int>{}, std::vector<std::string>{"a"}),
              "6 剑 18446744073709551615 4294967295 true 0.5 nil 1#2#3  a");
    EXPECT_EQ(raise(uint8_t(200), int64_t(-5), LUA_EVENT_SHIELDADD), "6 200 -5 197 nil nil nil nil nil nil");
    raise("fail");
    EXPECT_THAT(Log(), HasSubstr("oh"));
    EXPECT_EQ(raise(1), "6 1 nil nil nil nil nil nil nil nil");

    LuaManager::Instance().RunLuaString(
        "function OnClick(...) seen = Temporary .. ':' .. table.concat({...}, ' ') end");
    bridge.CallUIEventLuaFunc("OnClick", 12, 3, 4, 5, "p");
    EXPECT_EQ(LuaState::GetVar<std::string>("seen"), "12:12 3 4 5 p");
}

TEST_F(Scripts, AnswersReachWhoWaits)
{
    using enum LuaScriptCallbackTag;
    LuaManager& scripts = LuaManager::Instance();
    scripts.RunLuaString(
        "seen = '' function A() seen = seen .. 'A' .. tostring(LuaParam[3]) LuaParam = {} error('oh') end "
        "function B() seen = seen .. 'B' .. tostring(LuaParam[4]) CL:TestCallBack('C') end function "
        "C() seen = seen .. 'C' end");
    scripts.RegisterScript(FAMILY_INFO, "one", "Old");
    scripts.RegisterScript(FAMILY_INFO, "two", "B");
    scripts.RegisterScript(FAMILY_INFO, "one", "A");
    scripts.RegisterScript(FAMILY_INFO, "gone", "C");
    scripts.UnregisterScript(FAMILY_INFO, "gone");
    EXPECT_EQ(scripts.GetCallBack(FAMILY_INFO).size(), 2u);
    EXPECT_TRUE(scripts.GetCallBack(RANK_RANKLIST).empty());
    // The first fails; the other is called all the same.
    scripts.Call(FAMILY_INFO, true, 5, 76561198000000001ull, std::array{1, 2, 3});
    EXPECT_EQ(LuaState::GetVar<std::string>("seen"), "A76561198000000001B1#2#3C");
    scripts.Call(FAMILY_INFO);
    EXPECT_EQ(LuaState::GetVar<std::string>("seen"), "A76561198000000001B1#2#3C");
}

TEST_F(Scripts, SettingsHaveDefaults)
{
    LuaManager& scripts = LuaManager::Instance();
    EXPECT_EQ(scripts.GetLuaGlobal("HintDefaultWidth", 0), 161);
    scripts.RunLuaString(
        "LuaGlobal.HintDefaultWidth = 5 LuaGlobal.Big = 1 LuaGlobal.Name = 'x' LuaGlobal.Color = 0xffff0000 "
        "LuaGlobal.Wrong = {} LuaGlobal = {HintDefaultWidth = 9}");
    EXPECT_EQ(scripts.GetLuaGlobal("HintDefaultWidth", 0), 5); // not the table that scripts put in its place
    EXPECT_TRUE(scripts.GetLuaGlobal("Big", false));
    EXPECT_EQ(scripts.GetLuaGlobal("Name", "y"), "x");
    EXPECT_EQ(scripts.GetLuaGlobal("Name", 3), 3);
    EXPECT_EQ(scripts.GetLuaGlobal("Wrong", 4), 4);
    EXPECT_EQ(scripts.GetLuaGlobal("Color", 0u), 0xffff0000u);
    EXPECT_EQ(scripts.GetLuaGlobal("Absent", int64_t(7)), 7);
    LuaState::Open(); // all that belonged to the old scripts is gone
    EXPECT_EQ(scripts.GetLuaGlobal("HintDefaultWidth", 3), 3);
}

TEST_F(Scripts, ConstantsAreThere)
{
    constexpr struct {
        const char* name;
        int value;
    } kCases[] = {{"LUA_EVENT_SKIllAPPLY", 141}, {"LUA_EVENT_COUNT", 198},         {"ATT_PROP_KEYNAME", 3},
                  {"SKILL_PROP_CHAIN", 34},      {"SKILL_PROP_TYPE_MAX", 140},     {"BUFF_PROP_ATTVALUE25", 59},
                  {"BUFF_PROP_ISSTEALTH", 71},   {"BUFF_PROP_TYPE_MAX", 81},       {"SUIT_PROP_ATTVALUE25", 77},
                  {"SUIT_PROP_TYPE_MAX", 79},    {"ITEM_PROP_FASHIONID", 147},     {"ITEM_PROP_ATTR10VALUE", 10020},
                  {"ITEM_PROP_TYPE_MAX", 147},   {"ITEM_PROP_ADD_PROP_END", 10022}};
    for (const auto& one : kCases)
        EXPECT_EQ(LuaState::GetVar<int>(one.name, -1), one.value) << one.name;
    EXPECT_EQ(LuaState::GetVar<std::string>("EVENT_DEFAULT_TAG"), "0");
}

TEST_F(Scripts, ProfilerNamesTheBusiest)
{
    LuaModule::AttachProfiler();
    LuaModule::AttachProfiler();
    LuaState::DoBuff("function Busy() local s = 0 for i = 1, 3e8 do s = s + i % 7 end return s end Busy()", "busy.lua");
    LuaModule::DetachProfiler();
    LuaModule::DetachProfiler();
    EXPECT_THAT(Log(), HasSubstr("% of the scripts' time: busy.lua:Busy"));
}

TEST_F(Scripts, TasksRunWhenDue)
{
    LuaTask& tasks = LuaTask::Instance();
    uint32_t& now = TimerManager::Instance().g_curTime;
    const auto at = [&](uint32_t time) {
        LuaState::SetVar("seen", "");
        now = time;
        tasks.Run();
        return LuaState::GetVar<std::string>("seen");
    };
    now = 0xffffff00; // the clock wraps in the middle
    const uint32_t slow = tasks.AddTask("seen = seen .. 'a'", 1000, 0);
    const uint32_t twice = tasks.AddTask("seen = seen .. 'b'", 100, 2);
    tasks.AddTask("seen = seen .. 'c' error('oh')", 0, 1);
    EXPECT_EQ(at(0xffffff01), "c");
    EXPECT_EQ(at(0xffffff02), "");
    EXPECT_EQ(at(0xffffff64), "b");
    EXPECT_EQ(tasks.GetCurrentTimes(twice), 1u);
    EXPECT_EQ(at(0xfffffff0), "b");
    EXPECT_EQ(tasks.GetElapse(twice), 0u);
    EXPECT_EQ(at(700), "");
    EXPECT_EQ(at(744), "a");
    EXPECT_EQ(at(745), "");
    EXPECT_TRUE(tasks.SetParam(slow, "k", "v"));
    EXPECT_THROW(tasks.SetParam(slow, "k", "w"), ScriptError);
    EXPECT_EQ(tasks.GetParam(slow, "k"), "v");
    EXPECT_EQ(tasks.GetParam(slow, "none") + tasks.GetParam(999, "k"), "");
    tasks.DelTask(slow);
    EXPECT_EQ(at(9999), "");
}

// The object counts, not its place or content.
TEST_F(Scripts, HandlesMeanOneObject)
{
    struct Item : IPointerInterface {
        int id = 0;
    };
    struct Other : IPointerInterface {};
    LuaHelp& help = LuaHelp::Instance();
    Item sword;
    const int handle = help.ConverPointerToID(&sword);
    EXPECT_GT(handle, 0);
    EXPECT_EQ(help.ConverPointerToID(&sword), handle);
    EXPECT_EQ(help.ConverIDToPointer<Item>(handle), &sword);
    EXPECT_EQ(help.ConverIDToPointer<Other>(handle), nullptr);
    EXPECT_EQ(help.ConverPointerToID<Item>(nullptr), 0);
    EXPECT_EQ(help.ConverIDToPointer<Item>(0), nullptr);

    Item copy = sword;
    EXPECT_EQ(copy.GetPointer(), 0);
    EXPECT_EQ(help.ConverPointerToID(&copy), handle + 1);
    copy.ReleasePointer(); // back to its pool, then another item
    EXPECT_EQ(help.ConverIDToPointer<Item>(handle + 1), nullptr);
    EXPECT_EQ(help.ConverPointerToID(&copy), handle + 2);
    {
        Item gone;
        EXPECT_EQ(help.ConverPointerToID(&gone), handle + 3);
    }
    EXPECT_EQ(help.ConverIDToPointer<Item>(handle + 3), nullptr);

    protocol::ITEM_INFO_64 record;
    EXPECT_EQ(help.ConverPointerToID(&record), handle + 4);
    protocol::ITEM_INFO_64 same = record;
    EXPECT_EQ(help.ConverPointerToID(&same), handle + 5);
    EXPECT_EQ(help.ConverIDToPointer<protocol::ITEM_INFO_64>(handle + 4), &record);
}

TEST_F(Scripts, DecideValuesOfTheGame)
{
    LuaHelp& help = LuaHelp::Instance();
    EXPECT_EQ(help.GetMaxAutoAttackPlayer(1, "wolf"), 1);
    EXPECT_EQ(help.GetVIPLevelImages(1), 0u);
    EXPECT_EQ(Log(), "");
    EXPECT_EQ(help.GetColorByName("攻城战我方"), 0xff2943f3u);
    EXPECT_EQ(help.GetColorByName("x"), 0xffffffffu);

    std::vector<EnhanceType> types{{"old", 1}};
    EXPECT_FALSE(help.GetEnhanceTypeStr(types));
    EXPECT_EQ(types.size(), 1u);
    LuaManager::Instance().RunLuaString(
        "LuaGlobal.CastleWarSelfColor = 0xffff0000 EnhanceTypeStr = {{'攻击', 1}, 5} "
        "ItemCanEnhanceTypes = {{3, {'a', 'b'}}, {4, {}}, {5, {'c'}}} EquipmentEnhanceParam = {1, 2, 3} "
        "function Items(window) return {'123', 45, 'abc', window == 9 and '9' or nil} end");
    EXPECT_EQ(help.GetColorByName("攻城战我方"), 0xffff0000u);
    EXPECT_EQ(help.GetEquipmentEnhanceLevels(), 3);
    EXPECT_TRUE(help.GetEnhanceTypeStr(types));
    ASSERT_EQ(types.size(), 2u);
    EXPECT_EQ(types[0]._TypeName, "攻击");
    EXPECT_EQ(types[1]._TypeID, 0);
    std::vector<ItemCanEnhanceType> can;
    EXPECT_FALSE(help.GetItemCanEnhanceTypes(can));
    ASSERT_EQ(can.size(), 1u);
    EXPECT_EQ(can[0]._CanEnhance, (std::vector<std::string>{"a", "b"}));
    EXPECT_EQ(help.GetItemGUIDByLuaFunc(9, "Items"), (std::vector<uint64_t>{123, 0, 9}));
    LuaState::SetVar("props", LuaHelp::PropMake(std::vector<protocol::Property64>{{7, -5}}));
    EXPECT_EQ(Result("return props[1][1] .. props[1][2]"), "7-5");
}

class Packs : public Scripts {
protected:
    Packs()
    {
        m_path = PathUtility::GetResource3DPath("Lua/GUIScript.dz");
        std::filesystem::create_directories(std::filesystem::path(m_path).parent_path());
    }
    ~Packs() override { std::filesystem::remove(m_path); }

    void Write(const std::vector<std::pair<std::string, std::string>>& files, size_t cut = 0)
    {
        common::ZipWriter zip;
        for (const auto& [name, text] : files)
            zip.Add(name, "--DEBEG--\r\n" + ZRc4::Encode(text) + "\r\n--DEEND--");
        const std::string bytes = zip.Finish();
        common::ReplaceFile(m_path, std::string_view(bytes).substr(0, bytes.size() - cut));
    }
    std::string m_path;
};

TEST_F(Packs, GiveTheStartScripts)
{
    LuaManager& scripts = LuaManager::Instance();
    scripts.ClearLuaScripts();
    Write({{"LoadAllFile.lua", "seen = 'all'"},
           {"Deep/GameLogic.lua", "seen = seen .. 'logic' nowhere()"},
           {"Later.lua", "later = (later or 0) + 1"}});
    EXPECT_TRUE(scripts.Init()); // one that fails was found all the same
    EXPECT_EQ(LuaState::GetVar<std::string>("seen"), "alllogic");
    EXPECT_THAT(Log(), HasSubstr("GameLogic.lua:1: attempt to call global 'nowhere'"));
    EXPECT_TRUE(scripts.LoadLuaScripts("Later", false, false));
    EXPECT_TRUE(scripts.LoadLuaScripts("Later.lua", false, false));
    EXPECT_EQ(LuaState::GetVar<int>("later"), 2);
    EXPECT_FALSE(scripts.LoadLuaScripts("New", false, false));
    Write({{"New.lua", "new = 1"}});
    LuaGUIManager::Instance().Load();
    EXPECT_FALSE(scripts.LoadLuaScripts("New", false, false)); // a miss is remembered
    EXPECT_TRUE(scripts.LoadLuaScripts("New", true, false));
    EXPECT_FALSE(scripts.HasLua("New.LUA", false));
}

TEST_F(Packs, RefuseWhatIsDamaged)
{
    LuaManager& scripts = LuaManager::Instance();
    const auto load = [&] {
        Log();
        scripts.ClearLuaScripts();
        LuaGUIManager::Instance().Load();
        return Log();
    };
    Write({{"../Out.lua", "x = 1"}, {"Good.lua", "x = 2"}});
    EXPECT_THAT(load(), testing::AllOf(HasSubstr("GUIScript.dz"), HasSubstr("../Out.lua leads out")));
    EXPECT_FALSE(scripts.HasLua("Out", false));
    EXPECT_TRUE(scripts.HasLua("Good", false));

    Write({{"Good.lua", "x = 2"}}, 30);
    EXPECT_THAT(load(), HasSubstr("GUIScript.dz"));
    EXPECT_FALSE(scripts.HasLua("Good", false));

    common::ZipWriter zip;
    zip.Add("Wrong.lua", "--DEBEG--\r\nno container at all, %%%\r\n--DEEND--");
    zip.Add("Open.lua", "--DEBEG--\r\nabc");
    common::ReplaceFile(m_path, zip.Finish());
    EXPECT_THAT(load(), testing::AllOf(HasSubstr("GUIScript.dz: Open.lua"), HasSubstr("GUIScript.dz: Wrong.lua")));
    EXPECT_FALSE(scripts.HasLua("Wrong", false));
    EXPECT_FALSE(scripts.HasLua("Open", false));
}

} // namespace
