// What the codec knows of a message or record: one row for each field. Built by tables.h, at compile time.
#pragma once

#include "game/protocol/message.h"

#include <atomic>
#include <span>

namespace protocol {

enum class Kind : u8 { Number, Text, Sized, Bytes, Record, Local };
enum class Amount : u8 { One, Counted, Fixed };

// Reaches into a std::vector (or a std::string) of whatever elements.
struct Array {
    struct Elements {
        void* first;
        size_t size;
    };
    void* (*resize)(void* array, size_t size); // gives the first element
    Elements (*elements)(void* array);
    void (*assign)(void* array, const void* elements, size_t size); // of numbers and bytes only
};

struct Field { // what reading and writing need stands first
    Kind kind = Kind::Number;
    Amount amount = Amount::One;
    u8 width = 0; // of a number
    bool isSigned = false;
    bool isSecret = false; // any bytes, and never shown
    bool isText = false;   // signed bytes that make a text
    bool isCount = false;  // rules an array
    // This and the next numbers lie in memory as on the wire: they are copied in one go.
    u16 runFields = 0;
    u16 runBytes = 0;
    u8 countWidth = 0; // of the number that rules this array
    bool isCountSigned = false;
    u16 count = 0; // index of its field
    u32 countOffset = 0;
    u32 limit = 0; // a text's N
    u32 fixed = 0; // elements of a fixed array
    u32 offset = 0;
    u32 stride = 0; // of an element in memory
    const Array* array = nullptr;
    const Layout* record = nullptr;
    void (*forget)(void* member) = nullptr; // of a local: the object is about to become another one
    std::string_view name;
    std::string_view amountName; // the third item of the declaration
};

struct Layout {
    std::string_view name;
    u16 module;
    u16 protocol;
    bool isMessage;
    std::span<const Field> fields;
    void* (*make)();
    void (*destroy)(void* object);

    // Fewest bytes on the wire.
    size_t Smallest() const;
    const Field* Find(std::string_view field) const;

    mutable std::atomic<u32> smallest = 0;
};

} // namespace protocol
