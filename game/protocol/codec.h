// Reads, writes, shows and converts any message or record by its field table.
//
//     Buffer body;
//     if (std::string fault; !Encode(move, body, &fault))
//         LogError("{}", fault);
//
// Failures are returned with a text that names message and field; nothing is thrown and nothing logged here.
#pragma once

#include "game/protocol/layout.h"

#include <memory>
#include <optional>
#include <random>
#include <span>
#include <string>
#include <string_view>
#include <utility>

namespace protocol {

using Bytes = std::span<const u8>;

// Grows, keeps its memory, and never clears what is about to be written.
class Buffer {
public:
    Buffer() = default;
    Buffer(Buffer&& other) noexcept { *this = std::move(other); }
    Buffer& operator=(Buffer&& other) noexcept
    {
        m_bytes = std::move(other.m_bytes);
        m_size = std::exchange(other.m_size, 0);
        m_capacity = std::exchange(other.m_capacity, 0);
        return *this;
    }

    // Room for `size` more bytes, which count as written.
    u8* Add(size_t size)
    {
        if (m_capacity - m_size < size)
            Grow(size);
        u8* at = m_bytes.get() + m_size;
        m_size += size;
        return at;
    }
    void Append(Bytes bytes);
    // For a writer that keeps its place itself and calls Cut at the end: room for `size` bytes at `to`. What lies
    // before counts as written and may move.
    u8* Room(u8* to, size_t size)
    {
        if (size_t(m_bytes.get() + m_capacity - to) >= size) [[likely]]
            return to;
        m_size = size_t(to - m_bytes.get());
        Grow(size);
        return m_bytes.get() + m_size;
    }
    void Clear() { m_size = 0; }
    void Cut(size_t size) { m_size = size; }

    u8* Data() { return m_bytes.get(); }
    size_t Size() const { return m_size; }
    size_t Capacity() const { return m_capacity; }
    operator Bytes() const { return {m_bytes.get(), m_size}; }

private:
    void Grow(size_t size);

    std::unique_ptr<u8[]> m_bytes;
    size_t m_size = 0;
    size_t m_capacity = 0;
};

// Appends the message's body. An array shorter than its count, or with elements that its count of 0 denies, fails;
// `body` is then as before.
bool Encode(const Layout& layout, const void* object, Buffer& body, std::string* fault = nullptr);

// Reads exactly `body` into an object of any state; bytes after the last field are ignored. A number or an element past
// the end, or an array that can't fit into what is left, fails; the object is then half read.
bool Decode(const Layout& layout, void* object, Bytes body, std::string* fault = nullptr);

// Numbers 0, texts and arrays empty; their memory stays.
void Reset(const Layout& layout, void* object);

// Sets each count field to the size of its array.
void SetCounts(const Layout& layout, void* object);

bool IsEqual(const Layout& layout, const void* one, const void* other);

// One line, which Parse reads back: SubmitForm script_name="the \"bank\"" num=1 info=[{type=1 value=0x010003}]
// Secret fields show as *** unless asked for.
enum class Secrets { Hide, Show };
std::string Dump(const Layout& layout, const void* object, Secrets secrets = Secrets::Hide);

// The value of one field as Dump writes it; `path` leads into records: "createrole.name". None when there is no such
// field.
std::optional<std::string> DumpField(const Layout& layout, const void* object, std::string_view path);

// Fills an object from such a line without the message's name. Fields that aren't named are 0 or empty, counts that
// aren't named follow their arrays. Bytes may also be written as a quoted text.
bool Parse(const Layout& layout, void* object, std::string_view fields, std::string* fault = nullptr);

// Copies the fields that both have by name. Numbers widen by the source's sign and narrow bit for bit. `record`, where
// given, is asked first for each nested record and answers whether it converted that one itself.
using ConvertRecord = bool (*)(const Layout& from, const void* source, const Layout& to, void* target);
void Convert(const Layout& from, const void* source, const Layout& to, void* target, ConvertRecord record = nullptr);

// Random content whose counts fit, for tests.
void FillRandom(const Layout& layout, void* object, std::mt19937& random);

// The same for a known type.
template <class T>
concept Declared = requires { T::kLayout.fields; };

template <Declared T>
bool Encode(const T& object, Buffer& body, std::string* fault = nullptr)
{
    return Encode(T::kLayout, &object, body, fault);
}
template <Declared T>
bool Decode(T& object, Bytes body, std::string* fault = nullptr)
{
    return Decode(T::kLayout, &object, body, fault);
}
template <Declared T>
void Reset(T& object)
{
    Reset(T::kLayout, &object);
}
template <Declared T>
void SetCounts(T& object)
{
    SetCounts(T::kLayout, &object);
}
template <Declared T>
std::string Dump(const T& object, Secrets secrets = Secrets::Hide)
{
    return Dump(T::kLayout, &object, secrets);
}
template <Declared From, Declared To>
void Convert(const From& source, To& target, ConvertRecord record = nullptr)
{
    Convert(From::kLayout, &source, To::kLayout, &target, record);
}

// An object of a message known at run time only.
class AnyMessage {
public:
    AnyMessage() = default;
    explicit AnyMessage(const Layout& layout) : m_layout(&layout), m_object(layout.make(), layout.destroy) {}

    explicit operator bool() const { return m_layout; }
    const Layout& GetLayout() const { return *m_layout; }
    void* Get() const { return m_object.get(); }
    // Null when it is another message.
    template <Declared T>
    T* As() const
    {
        return m_layout == &T::kLayout ? static_cast<T*>(m_object.get()) : nullptr;
    }

private:
    const Layout* m_layout = nullptr;
    std::unique_ptr<void, void (*)(void*)> m_object{nullptr, [](void*) {}};
};

// Reads a whole line, name first. Empty with `fault` set when the line is wrong.
AnyMessage ParseMessage(std::string_view line, std::string* fault = nullptr);

} // namespace protocol
