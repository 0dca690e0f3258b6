// Names that a new role may take: whole ones, or surnames and given names to join.
#pragma once

#include "game/util/tables/data_pools.h"

#include <string>
#include <vector>

struct FullNameData {
    std::string FullName;
    RECORD_FIELDS(FullNameData, {"", &Self::FullName})
};

class FullNameManager : public ListDataPool<FullNameData> {
public:
    static FullNameManager& Instance();
    std::string Path() const override { return "../Resource3D/Setting/fullname.xml"; }
    std::string DesName() const override { return "角色名单"; }
    std::string ItemName() const override { return "Config/fullname"; }
    std::string ItemReadName() const override { return "fullname"; }
    PathType CfgPathType() const override { return PathType::GameSetting; }
};

struct NameData {
    std::vector<std::string> SurName, MaleName, FemaleName;
    RECORD_FIELDS(NameData, {"surname", &Self::SurName, Elements}, {"malename", &Self::MaleName, Elements},
                  {"femalename", &Self::FemaleName, Elements})
};

class NameManager : public ListDataPool<NameData> {
public:
    static NameManager& Instance();
    std::string Path() const override { return "../Resource3D/Setting/name.xml"; }
    std::string DesName() const override { return "角色名"; }
    std::string ItemName() const override { return "Config"; }
    PathType CfgPathType() const override { return PathType::GameSetting; }

    // The area's lists go before the game's, whole names before parts.
    void Load();
    // `gender` 1 is male. Empty without any list.
    std::string RandomName(int gender) const;

private:
    bool ReadBoth(bool isExtra);
};
