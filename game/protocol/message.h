// The messages of the game's servers, each declared once as its list of fields in wire order:
//
//     RECORD(KEY_VALUE_PAIR, (str<32>,key)(str<256>,value))
//     PROTO(3, 204, ClientKeepAlive, )
//     PROTO(3, 27, RoleAttrNtf, (u64,role_guid)(u16,num)(u16,attr_name,num)(i32,attr_value,num))
//     PROTO(3, 202, GlobalNtf, (u16,num)(KEY_VALUE_PAIR,pairs,num)(u16,slots,16)(bytes,check,32))
//
// A message has a module and a protocol id; a record stands inside messages. Both become plain structs with one member
// for each field, so they are made, copied and moved like any value. A field is (type,name), or (type,name,amount) for
// an array, whose amount is the name of an earlier field or a fixed number.
//
//     type                          member                   on the wire
//     u8 i8 … u64 i64               the number, 0 at first   little-endian
//     str<N>                        std::string              u16 byte count, then at most N-1 bytes of UTF-8
//     secret<N>                     std::string              the same with any bytes; dumps don't show it
//     sized                         std::vector<u8>          the bytes as they are; they start with their own u16 count
//     a record                      the record               its fields
//     local<T>                      T; never copied          nothing
//     number, str or record, count  std::vector              exactly `count` elements
//     bytes, count                  std::vector<u8>          written: all of it; read: at most what is left
//     secret_bytes, count           std::vector<u8>          the same; dumps don't show it
//     chars, count                  std::string              like i8, for texts declared as signed bytes
//     any of them, 16               std::array<…, 16>        16 elements, no count
//
// The count goes out as stored: set it, or call SetCounts(message) before sending.
//
// How to add messages, say those of mail:
//   1. game/protocol/mail_messages.h includes this header (and those with the records it uses) and lists the messages
//      inside `namespace protocol { }`. Put `// clang-format off` in front of the lists.
//   2. One of the *_tables.cpp includes it behind tables.h, which makes PROTO and RECORD define the tables as well.
//      Headers whose records another of these files defines stand in front of tables.h there.
//
// Nothing else: the tables enter themselves into the registry (registry.h), so the codec (codec.h), the script of the
// sample server and the exchange test of all messages know them. login_messages.h is a finished example.
#pragma once

#include <array>
#include <cstddef>
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace protocol {

using u8 = uint8_t;
using i8 = int8_t;
using u16 = uint16_t;
using i16 = int16_t;
using u32 = uint32_t;
using i32 = int32_t;
using u64 = uint64_t;
using i64 = int64_t;

struct Layout; // what the codec knows of a message or record: tables.h

template <u32 N>
struct str {};
template <u32 N>
struct secret {};
struct sized {};
struct bytes {};
struct secret_bytes {};
struct chars {};

// A member of the client's own beside the wire's: it stays with its object. The handle by which scripts know a record
// is such a member: it means the object at this place, so it ends when the record moves, is reset or read anew.
template <class T>
struct local {
    T value{};

    local() = default;
    local(const local&) noexcept {}
    local& operator=(const local&) noexcept { return *this; }
    local& operator=(T other)
    {
        value = other;
        return *this;
    }
    operator T() const { return value; }
};

namespace detail {

inline constexpr int kOne = -1, kCounted = 0;

// The third item of a field: a number is a fixed amount, anything else names the count.
constexpr int AmountOf(std::string_view item)
{
    int amount = 0;
    for (const char digit : item) {
        if (digit < '0' || digit > '9')
            return kCounted;
        amount = amount * 10 + (digit - '0');
    }
    return amount;
}

template <class T>
struct Element {
    using Type = T;
};
template <u32 N>
struct Element<str<N>> {
    using Type = std::string;
};
template <u32 N>
struct Element<secret<N>> {
    using Type = std::string;
};
template <>
struct Element<sized> {
    using Type = std::vector<u8>;
};
template <>
struct Element<bytes> {
    using Type = u8;
};
template <>
struct Element<secret_bytes> {
    using Type = u8;
};
template <>
struct Element<chars> {
    using Type = char;
};

template <class T, int Amount>
struct Member {
    using Type = std::array<typename Element<T>::Type, Amount>;
};
template <class T>
struct Member<T, kOne> {
    using Type = typename Element<T>::Type;
};
template <class T>
struct Member<T, kCounted> {
    using Type = std::vector<typename Element<T>::Type>;
};
template <>
struct Member<chars, kCounted> {
    using Type = std::string;
};

} // namespace detail

template <class T, int Amount = detail::kOne>
using Held = typename detail::Member<T, Amount>::Type;

} // namespace protocol

// Two macros that call each other walk a list (a,b)(c,d)…; the last call stands alone and is pasted away.
#define WIRE_CLOSE(...) WIRE_PASTE(__VA_ARGS__)
#define WIRE_PASTE(...) __VA_ARGS__##_END

#define WIRE_MEMBER(type, name, ...) Held<type __VA_OPT__(, detail::AmountOf(#__VA_ARGS__))> name{};
#define WIRE_MEMBER_A(...) WIRE_MEMBER(__VA_ARGS__) WIRE_MEMBER_B
#define WIRE_MEMBER_B(...) WIRE_MEMBER(__VA_ARGS__) WIRE_MEMBER_A
#define WIRE_MEMBER_A_END
#define WIRE_MEMBER_B_END

#define WIRE_STRUCT(name, ...)                                                                                         \
    struct name {                                                                                                      \
        WIRE_CLOSE(WIRE_MEMBER_A __VA_ARGS__)                                                                          \
        static const Layout kLayout;                                                                                   \
    };

#define PROTO(module, protocol, name, ...) WIRE_STRUCT(name, __VA_ARGS__)
#define RECORD(name, ...) WIRE_STRUCT(name, __VA_ARGS__)
