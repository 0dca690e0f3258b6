#include "game/data/name_lists.h"

#include "engine/core/random.h"
#include "game/util/files/path_utility.h"

#include <filesystem>

namespace {

const std::string& Any(const std::vector<std::string>& names)
{
    static const std::string none;
    return names.empty() ? none : names[size_t(engine::Random::Int(0, int(names.size()) - 1))];
}

std::string FileOf(const char* name, bool isExtra)
{
    std::string path;
    PathUtility::GetRealPath(name, path, PathType::GameSetting, isExtra);
    return path;
}

} // namespace

FullNameManager& FullNameManager::Instance()
{
    return PoolInstance<FullNameManager>();
}

NameManager& NameManager::Instance()
{
    return PoolInstance<NameManager>();
}

void NameManager::Load()
{
    if (!ReadBoth(true))
        ReadBoth(false);
}

// Answers whether there is enough for a name. What the game's own files hold is taken as it is.
bool NameManager::ReadBoth(bool isExtra)
{
    FullNameManager& whole = FullNameManager::Instance();
    const std::string xml = FileOf("fullname.xml", isExtra);
    if (std::filesystem::exists(xml))
        whole.TryReadXml(xml, FromXmlType::FromXml, true);
    else
        whole.TryReadXml(FileOf("fullname.set", isExtra), FromXmlType::FromBinary, true);
    if (whole.Count() > 0)
        return true;
    TryReadXml(FileOf("name.xml", isExtra), FromXmlType::FromXml, true);
    const NameData* names = Get(0);
    return names && !names->SurName.empty() && !names->MaleName.empty() && !names->FemaleName.empty();
}

std::string NameManager::RandomName(int gender) const
{
    const NameData* names = Get(0);
    if (!names || names->SurName.empty()) {
        const FullNameManager& whole = FullNameManager::Instance();
        return whole.Count() ? whole.Get(engine::Random::Int(0, whole.Count() - 1))->FullName : std::string();
    }
    return Any(names->SurName) + Any(gender == 1 ? names->MaleName : names->FemaleName);
}
