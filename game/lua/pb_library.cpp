// Protocol Buffers for scripts: messages are tables, described by descriptor sets that the scripts bring.
#include "common/text.h"
#include "game/lua/lua_libraries.h"
#include "game/lua/lua_value.h"

#include <google/protobuf/descriptor.h>
#include <google/protobuf/descriptor.pb.h>
#include <google/protobuf/dynamic_message.h>
#include <lua.hpp>

#include <memory>

namespace pb = google::protobuf;

namespace {

constexpr int kMaxDepth = 100; // of messages in messages; a table may contain itself

struct Schemas {
    pb::DescriptorPool pool;
    pb::DynamicMessageFactory factory{&pool};
};

std::unique_ptr<Schemas>& All()
{
    static auto* schemas = new std::unique_ptr<Schemas>(new Schemas);
    return *schemas;
}

struct FirstError : pb::DescriptorPool::ErrorCollector {
    std::string text;
    void AddError(const std::string& file, const std::string& element, const pb::Message*, ErrorLocation,
                  const std::string& message) override
    {
        if (text.empty())
            text = file + ": " + element + ": " + message;
    }
};

std::string Text(lua_State* L, int index)
{
    if (!lua_isstring(L, index))
        throw ScriptError("a text is missing");
    return std::string(lua::ReadText(L, index));
}

std::string TypeName(lua_State* L)
{
    const std::string name = Text(L, 1);
    return name.starts_with('.') ? name.substr(1) : name;
}

const pb::Descriptor& MessageType(lua_State* L)
{
    const std::string name = TypeName(L);
    const pb::Descriptor* type = All()->pool.FindMessageTypeByName(name);
    if (!type)
        throw ScriptError("type '" + name + "' does not exists");
    return *type;
}

// A number, or its digits where a number would lose some; "#" may stand before them.
template <class T>
T Whole(lua_State* L, const pb::FieldDescriptor& field)
{
    if (lua_type(L, -1) == LUA_TNUMBER)
        return lua::Read<T>(L, -1);
    std::string_view digits = lua_isstring(L, -1) ? lua::ReadText(L, -1) : std::string_view();
    if (digits.starts_with('#'))
        digits.remove_prefix(1);
    const std::optional<T> number = common::WholeNumber<T>(digits);
    if (!number)
        throw ScriptError("number expected for field '" + field.name() + "', got " + luaL_typename(L, -1));
    return *number;
}

void ReadMessage(lua_State* L, pb::Message& message, int depth);

// The value on top of the stack becomes the field's, or one more of its values.
void ReadField(lua_State* L, pb::Message& message, const pb::FieldDescriptor& field, int depth)
{
    const pb::Reflection& access = *message.GetReflection();
    const auto put = [&](auto set, auto add, auto value) {
        field.is_repeated() ? (access.*add)(&message, &field, std::move(value))
                            : (access.*set)(&message, &field, std::move(value));
    };
    using R = pb::Reflection;
    switch (field.cpp_type()) {
    case pb::FieldDescriptor::CPPTYPE_INT32:
        put(&R::SetInt32, &R::AddInt32, Whole<int32_t>(L, field));
        break;
    case pb::FieldDescriptor::CPPTYPE_INT64:
        put(&R::SetInt64, &R::AddInt64, Whole<int64_t>(L, field));
        break;
    case pb::FieldDescriptor::CPPTYPE_UINT32:
        put(&R::SetUInt32, &R::AddUInt32, Whole<uint32_t>(L, field));
        break;
    case pb::FieldDescriptor::CPPTYPE_UINT64:
        put(&R::SetUInt64, &R::AddUInt64, Whole<uint64_t>(L, field));
        break;
    case pb::FieldDescriptor::CPPTYPE_DOUBLE:
        put(&R::SetDouble, &R::AddDouble, lua::ReadNumber(L, -1));
        break;
    case pb::FieldDescriptor::CPPTYPE_FLOAT:
        put(&R::SetFloat, &R::AddFloat, float(lua::ReadNumber(L, -1)));
        break;
    case pb::FieldDescriptor::CPPTYPE_BOOL:
        put(&R::SetBool, &R::AddBool, bool(lua_toboolean(L, -1)));
        break;
    case pb::FieldDescriptor::CPPTYPE_STRING:
        put(&R::SetString, &R::AddString, Text(L, -1));
        break;
    case pb::FieldDescriptor::CPPTYPE_ENUM: {
        const pb::EnumValueDescriptor* named =
            lua_type(L, -1) == LUA_TSTRING ? field.enum_type()->FindValueByName(Text(L, -1)) : nullptr;
        put(&R::SetEnumValue, &R::AddEnumValue, named ? named->number() : Whole<int32_t>(L, field));
        break;
    }
    case pb::FieldDescriptor::CPPTYPE_MESSAGE:
        ReadMessage(
            L, field.is_repeated() ? *access.AddMessage(&message, &field) : *access.MutableMessage(&message, &field),
            depth + 1);
        break;
    }
}

void ReadMap(lua_State* L, pb::Message& message, const pb::FieldDescriptor& field, int depth)
{
    for (lua_pushnil(L); lua_next(L, -2) != 0; lua_pop(L, 1)) {
        pb::Message& entry = *message.GetReflection()->AddMessage(&message, &field);
        ReadField(L, entry, *field.message_type()->map_value(), depth + 1);
        lua_pushvalue(L, -2);
        ReadField(L, entry, *field.message_type()->map_key(), depth);
        lua_pop(L, 1);
    }
}

// The table on top of the stack. Keys that the message doesn't have are left out.
void ReadMessage(lua_State* L, pb::Message& message, int depth)
{
    if (!lua_istable(L, -1))
        throw ScriptError("table expected at message '" + message.GetTypeName() + "', got " + luaL_typename(L, -1));
    if (depth > kMaxDepth || !lua_checkstack(L, 8))
        throw ScriptError("the message is too deep");
    const pb::Descriptor& type = *message.GetDescriptor();
    for (int i = 0; i < type.field_count(); ++i) {
        const pb::FieldDescriptor& field = *type.field(i);
        lua::Push(L, std::string_view(field.name()));
        lua_rawget(L, -2);
        if (lua_isnil(L, -1)) {
            lua_pop(L, 1);
            continue;
        }
        if (field.is_repeated() && !lua_istable(L, -1))
            throw ScriptError("table expected for field '" + field.name() + "', got " + luaL_typename(L, -1));
        if (field.is_map()) {
            ReadMap(L, message, field, depth);
        } else if (field.is_repeated()) {
            const int count = int(lua_objlen(L, -1));
            for (int element = 1; element <= count; ++element) {
                lua_rawgeti(L, -1, element);
                ReadField(L, message, field, depth);
                lua_pop(L, 1);
            }
        } else {
            ReadField(L, message, field, depth);
        }
        lua_pop(L, 1);
    }
}

void PushMessage(lua_State* L, const pb::Message& message);

// `index` is that of a repeated field's value, -1 else.
void PushField(lua_State* L, const pb::Message& message, const pb::FieldDescriptor& field, int index)
{
    const pb::Reflection& access = *message.GetReflection();
    const auto get = [&](auto one, auto repeated) {
        return index < 0 ? (access.*one)(message, &field) : (access.*repeated)(message, &field, index);
    };
    using R = pb::Reflection;
    switch (field.cpp_type()) {
    case pb::FieldDescriptor::CPPTYPE_INT32:
        lua::PushValue(L, get(&R::GetInt32, &R::GetRepeatedInt32));
        break;
    case pb::FieldDescriptor::CPPTYPE_INT64:
        lua::PushValue(L, get(&R::GetInt64, &R::GetRepeatedInt64));
        break;
    case pb::FieldDescriptor::CPPTYPE_UINT32:
        lua::PushValue(L, get(&R::GetUInt32, &R::GetRepeatedUInt32));
        break;
    case pb::FieldDescriptor::CPPTYPE_UINT64:
        lua::PushValue(L, get(&R::GetUInt64, &R::GetRepeatedUInt64));
        break;
    case pb::FieldDescriptor::CPPTYPE_DOUBLE:
        lua::PushValue(L, get(&R::GetDouble, &R::GetRepeatedDouble));
        break;
    case pb::FieldDescriptor::CPPTYPE_FLOAT:
        lua::PushValue(L, get(&R::GetFloat, &R::GetRepeatedFloat));
        break;
    case pb::FieldDescriptor::CPPTYPE_BOOL:
        lua::PushValue(L, get(&R::GetBool, &R::GetRepeatedBool));
        break;
    case pb::FieldDescriptor::CPPTYPE_STRING:
        lua::PushValue(L, get(&R::GetString, &R::GetRepeatedString));
        break;
    case pb::FieldDescriptor::CPPTYPE_ENUM: {
        const int number = get(&R::GetEnumValue, &R::GetRepeatedEnumValue);
        if (const pb::EnumValueDescriptor* named = field.enum_type()->FindValueByNumber(number))
            lua::PushValue(L, named->name());
        else
            lua::PushValue(L, number);
        break;
    }
    case pb::FieldDescriptor::CPPTYPE_MESSAGE:
        PushMessage(L,
                    index < 0 ? access.GetMessage(message, &field) : access.GetRepeatedMessage(message, &field, index));
        break;
    }
}

void PushMessage(lua_State* L, const pb::Message& message)
{
    if (!lua_checkstack(L, 8))
        throw ScriptError("the message is too deep");
    lua_newtable(L);
    const pb::Descriptor& type = *message.GetDescriptor();
    const pb::Reflection& access = *message.GetReflection();
    for (int i = 0; i < type.field_count(); ++i) {
        const pb::FieldDescriptor& field = *type.field(i);
        // A field that can't say whether it is set has its default value.
        if (!field.is_repeated() && field.has_presence() && !access.HasField(message, &field))
            continue;
        lua::Push(L, std::string_view(field.name()));
        if (field.is_repeated()) {
            lua_newtable(L);
            for (int element = 0; element < access.FieldSize(message, &field); ++element) {
                if (field.is_map()) {
                    const pb::Message& entry = access.GetRepeatedMessage(message, &field, element);
                    PushField(L, entry, *field.message_type()->map_key(), -1);
                    PushField(L, entry, *field.message_type()->map_value(), -1);
                    lua_rawset(L, -3);
                } else {
                    PushField(L, message, field, element);
                    lua_rawseti(L, -2, element + 1);
                }
            }
        } else {
            PushField(L, message, field, -1);
        }
        lua_rawset(L, -3);
    }
}

int Load(lua_State* L)
{
    pb::FileDescriptorSet files;
    if (!files.ParseFromString(Text(L, 1)))
        throw ScriptError("the bytes are no descriptor set");
    for (const pb::FileDescriptorProto& file : files.file()) {
        FirstError error;
        if (!All()->pool.BuildFileCollectingErrors(file, &error))
            throw ScriptError(error.text);
    }
    lua_pushboolean(L, true);
    return 1;
}

int Encode(lua_State* L)
{
    const std::unique_ptr<pb::Message> message(All()->factory.GetPrototype(&MessageType(L))->New());
    lua_settop(L, 2);
    ReadMessage(L, *message, 0);
    if (!message->IsInitialized())
        throw ScriptError("missing: " + message->InitializationErrorString());
    lua::PushValue(L, message->SerializeAsString());
    return 1;
}

int Decode(lua_State* L)
{
    const std::unique_ptr<pb::Message> message(All()->factory.GetPrototype(&MessageType(L))->New());
    if (!message->ParsePartialFromString(Text(L, 2)))
        throw ScriptError("the bytes are no '" + message->GetTypeName() + "'");
    PushMessage(L, *message);
    return 1;
}

// The number of a name and the name of a number; nil for one that the enumeration doesn't have.
int Enum(lua_State* L)
{
    const pb::EnumDescriptor* type = All()->pool.FindEnumTypeByName(TypeName(L));
    const pb::EnumValueDescriptor* value = nullptr;
    const bool byNumber = lua_type(L, 2) == LUA_TNUMBER;
    if (type)
        value = byNumber ? type->FindValueByNumber(lua::Read<int>(L, 2)) : type->FindValueByName(Text(L, 2));
    if (!value)
        lua_pushnil(L);
    else if (byNumber)
        lua::PushValue(L, value->name());
    else
        lua::PushValue(L, value->number());
    return 1;
}

int Clear(lua_State*)
{
    All() = std::make_unique<Schemas>();
    return 0;
}

} // namespace

int OpenPb(lua_State* L)
{
    const luaL_Reg functions[] = {{"load", lua::Served<Load>},     {"encode", lua::Served<Encode>},
                                  {"decode", lua::Served<Decode>}, {"enum", lua::Served<Enum>},
                                  {"clear", lua::Served<Clear>},   {nullptr, nullptr}};
    lua_newtable(L);
    luaL_register(L, nullptr, functions);
    return 1;
}
