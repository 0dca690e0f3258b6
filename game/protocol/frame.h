// How a message travels: its length, whose it is, and the body.
#pragma once

#include "game/protocol/codec.h"

#include <cstring>

namespace protocol {

struct FrameHeader {
    u32 length; // of the whole frame
    u16 module;
    u16 protocol;

    static FrameHeader Of(const u8* frame)
    {
        FrameHeader header;
        std::memcpy(&header, frame, sizeof header);
        return header;
    }
    bool Is(u16 otherModule, u16 otherProtocol) const { return module == otherModule && protocol == otherProtocol; }
};
static_assert(sizeof(FrameHeader) == 8);

// Appends the message's frame. When the message can't be written, `out` stays as it was.
inline bool AppendFrame(const Layout& layout, const void* message, Buffer& out, std::string* fault = nullptr)
{
    const size_t start = out.Size();
    out.Add(sizeof(FrameHeader));
    if (!Encode(layout, message, out, fault)) {
        out.Cut(start);
        return false;
    }
    const FrameHeader header{u32(out.Size() - start), layout.module, layout.protocol};
    std::memcpy(out.Data() + start, &header, sizeof header);
    return true;
}
template <Declared T>
bool AppendFrame(const T& message, Buffer& out, std::string* fault = nullptr)
{
    return AppendFrame(T::kLayout, &message, out, fault);
}

} // namespace protocol
