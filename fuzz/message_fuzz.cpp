// Every message from any bytes: the first two choose it.
#include "game/protocol/codec.h"
#include "game/protocol/registry.h"

#include <algorithm>
#include <cstdlib>

using namespace protocol;

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size)
{
    static const std::vector<const Layout*> messages = Registry::Messages();
    if (size < 2)
        return 0;
    const Layout& layout = *messages[(data[0] | data[1] << 8) % messages.size()];
    const AnyMessage message(layout);
    if (!Decode(layout, message.Get(), Bytes(data + 2, size - 2)))
        return 0;
    // What was read goes out again. A reader of that reads the same for ever.
    Buffer body, same;
    if (!Encode(layout, message.Get(), body))
        return 0;
    const AnyMessage again(layout);
    if (!Decode(layout, again.Get(), body) || !Encode(layout, again.Get(), same) ||
        !std::ranges::equal(Bytes(body), Bytes(same)))
        std::abort();
    return 0;
}
