#include "game/data/table_lists.h"

#include "game/data/anim_info.h"
#include "game/data/chat_faces.h"
#include "game/data/creature_tables.h"
#include "game/data/growth_tables.h"
#include "game/data/item_tables.h"
#include "game/data/language_texts.h"
#include "game/data/look_tables.h"
#include "game/data/map_tables.h"
#include "game/data/quest_tables.h"
#include "game/data/skill_tables.h"
#include "game/index/resource_index.h"
#include "game/resources/purchased_check.h"

const std::vector<IDataPool*>& DBDataPoolsInfo::GetDataPools()
{
    static const std::vector<IDataPool*> pools = {
        &AchievementDBMgr::Instance(),
        &AttDBMgr::Instance(),
        &AvatarDBMgr::Instance(),
        &BuffDBMgr::Instance(),
        &CampaignDBMgr::Instance(),
        &CastleDBMgr::Instance(),
        &EffectDBMgr::Instance(),
        &FashionDBMgr::Instance(),
        &HairDBMgr::Instance(),
        &HeroDBMgr::Instance(),
        &InnerForceDBMgr::Instance(),
        &ItemRefineDBMgr::Instance(),
        &ItemDBMgr::Instance(),
        &MallDBMgr::Instance(),
        &MapiconDBMgr::Instance(),
        &MapDBMgr::Instance(),
        &MonsterDBMgr::Instance(),
        &NpcGenDBMgr::Instance(),
        &NpcQuestBindingDBMgr::Instance(),
        &NpcDBMgr::Instance(),
        &PromptDBMgr::Instance(),
        &RoleDBMgr::Instance(),
        &ServantDBMgr::Instance(),
        &ShopDBMgr::Instance(),
        &SkillDBMgr::Instance(),
        &SuitDBMgr::Instance(),
        &TitleDBMgr::Instance(),
        &VipshopDBMgr::Instance(),
        &WorldIconDBMgr::Instance(),
        &SafeRegionConfig::Instance(),
        &StallRegionConfig::Instance(),
        &AthleticsRegionConfig::Instance(),
        &ReliveRegionConfig::Instance(),
        &RedNameRegionConfig::Instance(),
        &ThroughRegionConfig::Instance(),
        &BornRegionConfig::Instance(),
        &DigRegionConfig::Instance(),
        &JumpConfig::Instance(),
        &MonsInfoConfig::Instance(),
        &JoinHitTable::Instance(),
        &PurchasedCheck::Instance(),
    };
    return pools;
}

const std::vector<IDataPool*>& GameSettingDataPoolsInfo::GetDataPools()
{
    static const std::vector<IDataPool*> pools = {&PreloadInfoDataPool::Instance(), &AnimInfoDataPool::Instance(),
                                                  &MultiLanguageManager::Instance(), &ChatFaceData::Instance()};
    return pools;
}

std::string DBDataPoolsInfo::Describe(std::string_view table, std::string_view id)
{
    std::string known;
    for (const IDataPool* pool : GetDataPools()) {
        std::string name = pool->ClassName();
        if (name.ends_with("DBMgr") && name != table)
            name.resize(name.size() - 5);
        known += " " + name;
        if (name != table)
            continue;
        const std::string rows = pool->Describe(id);
        return rows.empty() ? fmt::format("{} has no row {}", table, id) : fmt::format("{} {}:\n{}", table, id, rows);
    }
    return fmt::format("there is no table {}, only{}", table, known);
}
