// Messages as they come off the wire.
#pragma once

#include "game/protocol/codec.h"
#include "sample/server/market_scene.h"

#include <vector>

struct Package {
    protocol::u16 module, protocol;
    std::vector<protocol::u8> body;

    explicit Package(const protocol::AnyMessage& message)
        : module(message.GetLayout().module), protocol(message.GetLayout().protocol)
    {
        protocol::Buffer bytes;
        protocol::Encode(message.GetLayout(), message.Get(), bytes);
        body.assign(bytes.Data(), bytes.Data() + bytes.Size());
    }
};
