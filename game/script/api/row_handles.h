// Handles for rows of tables. The same row always has the same handle; it is looked up anew at each use, so tables may
// be loaded again meanwhile.
#pragma once

#include "game/base/value.h"
#include "game/script/api/window_arguments.h"
#include "game/util/pointer_interface.h"

#include <cstdint>
#include <unordered_map>

template <class Table>
class RowHandles {
public:
    // 0 without such a row.
    static int Give(uint32_t id)
    {
        return Table::Instance().Get(id) ? IPointerInterface::Give(Keys().try_emplace(id, Key{{}, id}).first->second)
                                         : 0;
    }
    // None for a handle that means nothing any more; one of something else is the script's error.
    static auto* Find(int handle)
    {
        if (!IPointerInterface::Find<Key>(handle) && IPointerInterface::Exists(handle))
            throw ScriptError("the handle " + std::to_string(handle) + " is of something else");
        return FindQuietly(handle);
    }
    static auto* FindQuietly(int handle)
    {
        const Key* const key = IPointerInterface::Find<Key>(handle);
        return key ? Table::Instance().Get(key->id) : nullptr;
    }

private:
    struct Key : IPointerInterface {
        Key(IPointerInterface, uint32_t row) : id(row) {}
        uint32_t id;
    };
    static auto& Keys()
    {
        static auto& keys = *new std::unordered_map<uint32_t, Key>;
        return keys;
    }
};

// Into LuaRet, as the kind that it is; nothing is nil.
inline bool ReturnValue(const Value& value)
{
    if (value.IsNone())
        return Return(nullptr);
    if (value.IsText())
        return Return(value.ToText());
    return value.IsNumber() ? Return(value.As<double>()) : Return(value.As<bool>());
}

// False for a column that there isn't.
inline bool ReturnColumn(const Value& value)
{
    return !value.IsNone() && ReturnValue(value);
}
