// The file in which players keep their hot keys: which key text each function answers to. Main thread only.
#pragma once

#include "game/util/tables/data_pools.h"

#include <string>
#include <vector>

struct HotKeySettingInfo {
    std::string Name; // the function's, for people too
    std::string DefHotKeyStr;
    std::string HotKeyStr; // "CTRL + B", "F5"; empty for none
    std::string Desc;
    RECORD_FIELDS(HotKeySettingInfo, {"name", &Self::Name}, {"defhotkey", &Self::DefHotKeyStr},
                  {"hotkey", &Self::HotKeyStr}, {"desc", &Self::Desc})
};

class HotKeyConfigDataPool : public MapDataPool<std::string, HotKeySettingInfo> {
public:
    static HotKeyConfigDataPool& Instance();
    std::string Path() const override { return "../../Config/HotKeySetting.xml"; }
    std::string DesName() const override { return "快捷键设置"; }
    std::string ItemName() const override { return "root/data"; }
    PathType CfgPathType() const override { return PathType::GameSetting; }
    std::string GetKey(const HotKeySettingInfo& row) const override { return row.Name; }

    // The player's copy, for which the content has a template. A new template takes the place of what the player had,
    // since its functions may be others. False when neither can be used.
    bool LoadConfig();
    // From now on these, in this order. Written at once.
    void SaveHotKeySettingInfo(const std::vector<HotKeySettingInfo>& list);
    std::vector<HotKeySettingInfo> Copies() const;
};
