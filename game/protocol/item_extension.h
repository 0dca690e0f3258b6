// The extension bytes of items: which record they hold depends on the item's type in the item table.
//
//     Equip64 equip;
//     if (!ReadExtension(item, equip))
//         ...  // shorter than its layout: show a blank record
#pragma once

#include "game/protocol/item_records.h"

#include "game/protocol/codec.h"

#include <algorithm>

namespace protocol {

constexpr size_t kEquipSize = 106, kEquip64Size = 241;

// The bytes that count: the server's count may be larger than what arrived.
template <class Item>
Bytes ExtensionOf(const Item& item)
{
    return Bytes(item.ext_data).first(std::min<size_t>(item.ext_len, item.ext_data.size()));
}

// An item without extension bytes gives a blank record. False when there are some, but too few.
template <class Item, Declared Record>
bool ReadExtension(const Item& item, Record& record)
{
    Reset(record);
    const Bytes bytes = ExtensionOf(item);
    if (bytes.empty() || Decode(record, bytes))
        return true;
    Reset(record);
    return false;
}

template <class Item, Declared Record>
void WriteExtension(Item& item, const Record& record)
{
    Buffer bytes;
    Encode(record, bytes);
    item.ext_data.assign(bytes.Data(), bytes.Data() + bytes.Size());
    item.ext_len = u8(bytes.Size());
}

} // namespace protocol
