// Only for the *_tables.cpp: from here on PROTO and RECORD also define the field tables and enter them into the
// registry. Each header of messages stands behind this one in one of these files, and in front of it wherever else it
// is needed.
#pragma once

#include "game/protocol/layout.h"
#include "game/protocol/registry.h"

#include <cstring>
#include <type_traits>

namespace protocol::detail {

// Three operations that hide the container's type behind void*: resize and hand out the storage,
// view it, and copy elements in. Sizes count elements, not bytes. The pointer from the first holds
// only until the next resize. The third does nothing for containers of records, as their elements
// can't simply be copied as bytes.
template <class Container>
inline constexpr Array kArray = {
    [](void* array, size_t size) -> void* {
        static_cast<Container*>(array)->resize(size);
        return static_cast<Container*>(array)->data();
    },
    [](void* array) -> Array::Elements {
        return {static_cast<Container*>(array)->data(), static_cast<Container*>(array)->size()};
    },
    []([[maybe_unused]] void* array, [[maybe_unused]] const void* elements, [[maybe_unused]] size_t size) {
        using Element = typename Container::value_type;
        if constexpr (std::is_integral_v<Element>) {
            static_cast<Container*>(array)->resize(size);
            // An empty container's data() may be null, which memcpy must not be given even for
            // zero bytes.
            if (size)
                std::memcpy(static_cast<Container*>(array)->data(), elements, size * sizeof(Element));
        }
    },
};

// Chooses by the declared type how a field is described. This general case takes integers and, for
// whatever else has no specialisation below, a nested record, which must have a kLayout.
template <class T>
struct KindOf {
    static constexpr void Set(Field& field)
    {
        if constexpr (std::is_integral_v<T>) {
            field.kind = Kind::Number;
            field.width = sizeof(T);
            field.isSigned = std::is_signed_v<T>;
        } else {
            field.kind = Kind::Record;
            field.record = &T::kLayout;
        }
    }
};
template <u32 N>
struct KindOf<str<N>> {
    static_assert(N >= 1 && N <= 65536);
    static constexpr void Set(Field& field)
    {
        field.kind = Kind::Text;
        field.limit = N;
    }
};
template <u32 N>
struct KindOf<secret<N>> {
    static constexpr void Set(Field& field)
    {
        // Going through str also applies its bounds on N to secrets.
        KindOf<str<N>>::Set(field);
        field.isSecret = true;
    }
};
template <>
struct KindOf<sized> {
    static constexpr void Set(Field& field) { field.kind = Kind::Sized; }
};
template <>
struct KindOf<bytes> {
    static constexpr void Set(Field& field) { field.kind = Kind::Bytes; }
};
template <>
struct KindOf<secret_bytes> {
    static constexpr void Set(Field& field)
    {
        field.kind = Kind::Bytes;
        field.isSecret = true;
    }
};
template <>
struct KindOf<chars> {
    static constexpr void Set(Field& field)
    {
        // Leaves `kind` as Field's own default has it and sets only the width, the sign and the
        // text mark.
        field.width = 1;
        field.isSigned = true;
        field.isText = true;
    }
};
template <class T>
struct KindOf<local<T>> {
    static constexpr void Set(Field& field)
    {
        field.kind = Kind::Local;
        // The requires test lets a local member have any type: without a ReleasePointer() the
        // function does nothing.
        field.forget = [](void* member) {
            if constexpr (requires(T value) { value.ReleasePointer(); })
                static_cast<local<T>*>(member)->value.ReleasePointer();
        };
    }
};

// `IsArray` is true when the declaration has a third element, whose text arrives as `amountName`.
template <class T, bool IsArray = false>
constexpr Field MakeField(std::string_view name, size_t offset, std::string_view amountName = {})
{
    Field field;
    field.name = name;
    field.amountName = amountName;
    field.offset = u32(offset);
    field.stride = sizeof(typename Element<T>::Type);
    KindOf<T>::Set(field);
    if constexpr (IsArray) {
        field.fixed = u32(AmountOf(amountName));
        // A number as third element gives a fixed amount, as 16 in (u16,info,16). A name, as in
        // (SKILL_INFO,info,num), gives 0 here, and Link looks the count up later.
        field.amount = field.fixed ? Amount::Fixed : Amount::Counted;
        field.array = &kArray<Held<T, kCounted>>;
    }
    return field;
}

// Finds the count of each array, and numbers that can be copied together. The last element only ends the list.
template <size_t N>
constexpr std::array<Field, N> Link(const Field (&list)[N])
{
    std::array<Field, N> fields = std::to_array(list);
    for (size_t i = 0; i < N; ++i) {
        if (fields[i].amount != Amount::Counted)
            continue;
        size_t count = 0;
        // Looks only at fields in front of the array; reaching i means there was none of that
        // name.
        while (count < i && fields[count].name != fields[i].amountName)
            ++count;
        // Since kFields is constexpr, the throw stops the build instead of happening at run time.
        if (count == i || fields[count].kind != Kind::Number || fields[count].amount != Amount::One)
            throw "an array's count must be a number field in front of it";
        // Several arrays may share one count: in TradeStall, item_guids, price_types and
        // item_prices all get index 1, that of item_num.
        fields[count].isCount = true;
        fields[i].count = u16(count);
        fields[i].countOffset = fields[count].offset;
        fields[i].countWidth = fields[count].width;
        fields[i].isCountSigned = fields[count].isSigned;
    }
    // Runs from back to front, because each run is built from the finished run of the next field.
    // It starts in front of the end element, and for a message without fields the body is never
    // entered.
    for (size_t i = N - 1; i-- > 0;) {
        Field& field = fields[i];
        const Field& next = fields[i + 1];
        if (field.kind != Kind::Number || field.amount != Amount::One)
            continue;
        // Padding breaks a run: a u8 at offset 0 before a u32 at offset 4 isn't joined, as 0 + 1
        // is not 4. Of two adjoining u16 at the end of a list, the second gets 1 field and 2
        // bytes, the first 2 fields and 4 bytes.
        const bool isJoined = next.runFields && next.offset == field.offset + field.width;
        field.runFields = u16(1 + (isJoined ? next.runFields : 0));
        field.runBytes = u16(field.width + (isJoined ? next.runBytes : 0));
    }
    return fields;
}

} // namespace protocol::detail

// The __VA_OPT__ parts appear only with a third element and make the field an array. `Self` must
// name the finished struct where this is expanded, for offsetof.
#define WIRE_FIELD(type, name, ...)                                                                                    \
    MakeField<type __VA_OPT__(, true)>(#name, offsetof(Self, name) __VA_OPT__(, #__VA_ARGS__)),
// Two macros take turns because a macro isn't expanded again inside its own expansion. Each
// consumes one parenthesised group and leaves the other's name in front of the next; the name left
// over at the end is removed by its _END form.
#define WIRE_FIELD_A(...) WIRE_FIELD(__VA_ARGS__) WIRE_FIELD_B
#define WIRE_FIELD_B(...) WIRE_FIELD(__VA_ARGS__) WIRE_FIELD_A
#define WIRE_FIELD_A_END
#define WIRE_FIELD_B_END

// The extra Field{} keeps the list from being empty for messages without fields, and first(size -
// 1) drops it again. kLayout is constinit, so it is complete before any dynamic initialisation,
// whatever the order of the source files. kEntered exists for the call in its initialiser.
#define WIRE_TABLE(module, protocol, isMessage, name, ...)                                                             \
    namespace detail {                                                                                                 \
    struct name##Table {                                                                                               \
        using Self = name;                                                                                             \
        static constexpr auto kFields = Link({WIRE_CLOSE(WIRE_FIELD_A __VA_ARGS__) Field{}});                          \
        static const bool kEntered;                                                                                    \
    };                                                                                                                 \
    }                                                                                                                  \
    constinit const Layout name::kLayout = {                                                                           \
        #name,                                                                                                         \
        module,                                                                                                        \
        protocol,                                                                                                      \
        isMessage,                                                                                                     \
        std::span(detail::name##Table::kFields).first(detail::name##Table::kFields.size() - 1),                        \
        []() -> void* { return new name; },                                                                            \
        [](void* object) { delete static_cast<name*>(object); }};                                                      \
    const bool detail::name##Table::kEntered = Registry::Enter(name::kLayout);

#undef PROTO
#undef RECORD
#define PROTO(module, protocol, name, ...)                                                                             \
    WIRE_STRUCT(name, __VA_ARGS__) WIRE_TABLE(module, protocol, true, name, __VA_ARGS__)
// Records have no number of their own: they pass 0, 0 and false for isMessage.
#define RECORD(name, ...) WIRE_STRUCT(name, __VA_ARGS__) WIRE_TABLE(0, 0, false, name, __VA_ARGS__)
