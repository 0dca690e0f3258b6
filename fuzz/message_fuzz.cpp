// Any bytes as the body of any message: decoded, written again and shown, it stays the same.
#include "game/protocol/codec.h"
#include "game/protocol/registry.h"

#include <cstdlib>
#include <cstring>

using namespace protocol;

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size)
{
    static const auto messages = Registry::Messages();
    uint16_t which;
    if (size < sizeof which)
        return 0;
    std::memcpy(&which, data, sizeof which);
    const Layout& layout = *messages[which % messages.size()];
    const AnyMessage first(layout), again(layout), typed(layout);
    if (!Decode(layout, first.Get(), {data + sizeof which, size - sizeof which}))
        return 0;
    SetCounts(layout, first.Get()); // a block may have been shorter than its count
    Buffer body;
    const std::string text = Dump(layout, first.Get(), Secrets::Show);
    if (!Encode(layout, first.Get(), body) || !Decode(layout, again.Get(), body) ||
        !Parse(layout, typed.Get(), std::string_view(text).substr(layout.name.size())) ||
        !IsEqual(layout, first.Get(), typed.Get()))
        std::abort();
    return 0;
}
