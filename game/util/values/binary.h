// Little-endian values in memory. A reader that runs out of bytes fails for good and answers zeros from then on: ask
// `Failed` once at the end. Texts are their UTF-8 length in groups of seven bits, lowest first, then the bytes.
#pragma once

#include <cstdint>
#include <cstring>
#include <string>
#include <string_view>
#include <type_traits>

class BinaryReader {
public:
    explicit BinaryReader(std::string_view bytes) : m_at(bytes.data()), m_end(bytes.data() + bytes.size()) {}

    template <class T>
        requires std::is_arithmetic_v<T>
    T Read()
    {
        T value{};
        if (Need(sizeof value)) {
            std::memcpy(&value, m_at, sizeof value);
            m_at += sizeof value;
        }
        return value;
    }

    std::string_view Bytes(size_t length)
    {
        if (!Need(length))
            return {};
        m_at += length;
        return {m_at - length, length};
    }

    // Points into the bytes that are read.
    std::string_view Text()
    {
        if (m_at < m_end && uint8_t(*m_at) < 0x80) { // nearly always
            size_t length = uint8_t(*m_at++);
            return Bytes(length);
        }
        return Bytes(LongLength());
    }

    // A 32-bit count of items that take at least `smallest` bytes each. One that can't be true fails.
    size_t Count(size_t smallest)
    {
        int32_t count = Read<int32_t>();
        if (count < 0 || size_t(count) > Left() / smallest)
            Fail();
        return Failed() ? 0 : size_t(count);
    }

    size_t Left() const { return size_t(m_end - m_at); }
    bool Failed() const { return m_failed; }
    void Fail()
    {
        m_failed = true;
        m_at = m_end;
    }

private:
    bool Need(size_t length)
    {
        if (length <= Left() && !m_failed)
            return true;
        Fail();
        return false;
    }
    size_t LongLength()
    {
        uint64_t length = 0;
        for (int shift = 0; shift < 35; shift += 7) {
            uint8_t group = Read<uint8_t>();
            length |= uint64_t(group & 0x7F) << shift;
            if (group < 0x80)
                return length;
        }
        Fail();
        return 0;
    }

    const char* m_at;
    const char* m_end;
    bool m_failed = false;
};

class BinaryWriter {
public:
    template <class T>
        requires std::is_arithmetic_v<T>
    void Write(T value)
    {
        bytes.append(reinterpret_cast<const char*>(&value), sizeof value);
    }
    void Bytes(std::string_view block) { bytes += block; }
    void Text(std::string_view text)
    {
        size_t length = text.size();
        for (; length >= 0x80; length >>= 7)
            bytes += char(length | 0x80);
        bytes += char(length);
        bytes += text;
    }

    std::string bytes;
};
