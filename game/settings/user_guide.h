// What newcomers can read about playing: groups of operations, each with what it does.
#pragma once

#include "game/util/tables/data_pools.h"

struct UserGuideItem {
    std::string Name, Value;
    RECORD_FIELDS(UserGuideItem, {"name", &Self::Name}, {"desc", &Self::Value})
};

struct UserGuideGroup {
    std::string Name;
    std::vector<UserGuideItem> ItemList;
    RECORD_FIELDS(UserGuideGroup, {"name", &Self::Name}, {"operate", &Self::ItemList})
};

class UserGuideMgr : public ListDataPool<UserGuideGroup> {
public:
    static UserGuideMgr& Instance() { return PoolInstance<UserGuideMgr>(); }
    std::string Path() const override { return "DB/UserGuideMgr.xml"; }
    std::string DesName() const override { return "新手引导"; }
    std::string ItemName() const override { return "root/type"; }
    PathType CfgPathType() const override { return PathType::DB; }
    // An operation without a name or a description ends its group.
    void OnItemLoadDone(UserGuideGroup& group) override
    {
        std::vector<UserGuideItem>& items = group.ItemList;
        items.erase(std::ranges::find_if(
                        items, [](const UserGuideItem& item) { return item.Name.empty() || item.Value.empty(); }),
                    items.end());
    }
};
