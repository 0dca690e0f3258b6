// Every message from any bytes: the first two choose it. What can be read can also be shown and sent on.
#include "game/protocol/codec.h"
#include "game/protocol/registry.h"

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
    Dump(layout, message.Get());
    Buffer body;
    if (!Encode(layout, message.Get(), body))
        return 0;
    const AnyMessage again(layout);
    Decode(layout, again.Get(), body);
    return 0;
}
