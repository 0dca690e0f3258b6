#include "game/data/magic_configs.h"

#include "game/util/files/path_utility.h"

namespace {

// One file's rows, which live on when the next file is read.
class MagicFile : public MapDataPool<int, MagicCfg> {
public:
    std::string Path() const override { return "../Resource3D/Setting/Magic.xml"; }
    std::string DesName() const override { return "特效配置模板"; }
    std::string RealType() const override { return "Type"; }
    std::vector<const RecordType*> RealTypes() const override
    {
        return {&MagicCfg::Layout(), &TargetMagicCfg::Layout(), &BulletMagicCfg::Layout(), &PathMagicCfg::Layout(),
                &ChainMagicCfg::Layout()};
    }
    PathType CfgPathType() const override { return PathType::GameSetting; }
    int GetKey(const MagicCfg& row) const override { return row.id; }

protected:
    bool BadRowEndsLoad() const override { return true; }
};

} // namespace

MagicCfgMgr& MagicCfgMgr::Instance()
{
    return PoolInstance<MagicCfgMgr>();
}

void MagicCfgMgr::Load(bool withExtra)
{
    LoadFile(false);
    if (withExtra)
        LoadFile(true);
}

void MagicCfgMgr::LoadFile(bool isExtra)
{
    MagicFile& file = PoolInstance<MagicFile>();
    std::string path;
    PathUtility::GetRealPath("Magic.xml", path, PathType::GameSetting, isExtra);
    if (file.TryReadXml(path, FromXmlType::FromXml, true))
        for (const auto& [id, config] : file.Data())
            m_configs[id] = config;
    file.Clear();
}

const MagicCfg* MagicCfgMgr::Get(int id) const
{
    const auto found = m_configs.find(id);
    return found == m_configs.end() ? nullptr : found->second;
}
