#include "game/skills/skill_effect_cfg.h"

#include "game/util/files/path_utility.h"

namespace {

// One file's rows, which live on when the next file is read.
class SkillFile : public MapDataPool<int32_t, SkillEffectCfg> {
public:
    std::string Path() const override { return "../Resource3D/Setting/Skill.xml"; }
    std::string DesName() const override { return "技能特效配置模板"; }
    PathType CfgPathType() const override { return PathType::GameSetting; }
    int32_t GetKey(const SkillEffectCfg& row) const override { return row.m_Id; }
};

} // namespace

std::span<const RecordType* const> EventData::Kinds()
{
    static const RecordType* const kinds[] = {
        &SkillAnimationData::Layout(),   &SkillBlurData::Layout(),        &SkillBulletData::Layout(),
        &SkillChainData::Layout(),       &SkillDynamicPathData::Layout(), &SkillEffectData::Layout(),
        &SkillHideData::Layout(),        &SkillMaterialData::Layout(),    &SkillMoveData::Layout(),
        &SkillPathEffectData::Layout(),  &SkillShakeData::Layout(),       &SkillSoundData::Layout(),
        &SkillSpecialEventData::Layout()};
    return kinds;
}

SkillEffectCfgMgr& SkillEffectCfgMgr::Instance()
{
    return PoolInstance<SkillEffectCfgMgr>();
}

void SkillEffectCfgMgr::Load()
{
    LoadFile(false);
    LoadFile(true);
}

void SkillEffectCfgMgr::LoadFile(bool isExtra)
{
    SkillFile& file = PoolInstance<SkillFile>();
    std::string path;
    PathUtility::GetRealPath("Skill.xml", path, PathType::GameSetting, isExtra);
    if (file.TryReadXml(path, FromXmlType::FromXml, true))
        for (const auto& [id, config] : file.Data())
            AddTemplate(*config);
    file.Clear();
}

const SkillEffectCfg* SkillEffectCfgMgr::Get(int32_t id) const
{
    const auto found = m_configs.find(id);
    return found == m_configs.end() ? nullptr : found->second;
}
