// The tables that are read before the game is entered, in their order. A new table joins its list and nothing else.
#pragma once

#include <string>
#include <string_view>
#include <vector>

class IDataPool;

// Of the game's data: items, skills, maps, …
class DBDataPoolsInfo {
public:
    // For people: what a table says of an id, with its column names. A table is called by its class, "ItemDBMgr", or
    // short, "Item".
    static std::string Describe(std::string_view table, std::string_view id);

    static const std::vector<IDataPool*>& GetDataPools();
};
