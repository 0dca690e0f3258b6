// Which picture ids are moving pictures, and how fast they go.
#pragma once

#include "game/util/tables/data_pools.h"

#include <string>

struct AnimInfo {
    std::string ID;      // five digits: the picture's id without its last five
    uint32_t Elipse = 0; // milliseconds for each frame
    RECORD_FIELDS(AnimInfo, {"ID", &Self::ID}, {"Elipse", &Self::Elipse})
};

class AnimInfoDataPool : public MapDataPool<std::string, AnimInfo> {
public:
    static AnimInfoDataPool& Instance() { return PoolInstance<AnimInfoDataPool>(); }
    std::string Path() const override { return "../Resource3D/Setting/AnimSetting.xml"; }
    std::string DesName() const override { return "动画配置"; }
    std::string ItemName() const override { return "AnimSetting/Anim"; }
    PathType CfgPathType() const override { return PathType::GameSetting; }
    std::string GetKey(const AnimInfo& row) const override { return row.ID; }

    // Changes a row or adds it. Groups above 99999 don't exist.
    void AddAnimateData(uint32_t id, uint32_t value)
    {
        if (id > 99999)
            return;
        const std::string digits = std::to_string(id), key = digits.size() == 4 ? "0" + digits : digits;
        if (AnimInfo* row = Get(key))
            row->Elipse = value;
        else
            Add(key, {.ID = key, .Elipse = value});
    }
};

// How scripts want a moving picture in an item's cell.
struct AnimIconScaleData {
    float Scale = 1;
    bool AutoAdapt = false;
};
