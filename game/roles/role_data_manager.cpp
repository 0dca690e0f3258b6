#include "game/roles/role_data_manager.h"

#include "common/text.h"
#include "game/base/debug.h"
#include "game/gui/color_utility.h"
#include "game/lua/game_base_bridge.h"
#include "game/lua/lua_help.h"
#include "game/models/animation_type.h"
#include "game/models/avatar_part.h"
#include "game/resources/resource_manager.h"
#include "game/session/game_status.h"

#include <algorithm>

namespace {

engine::Color Rgb(int r, int g, int b)
{
    return {float(r) / 255, float(g) / 255, float(b) / 255, 1};
}

template <class T>
T Setting(const char* name, T otherwise)
{
    return LuaManager::Instance().GetLuaGlobal(name, otherwise);
}

// The numbers of a list; what is none is left out with a log line.
std::vector<uint32_t> Numbers(const char* name)
{
    std::vector<uint32_t> numbers;
    const std::string list = Setting(name, std::string());
    for (const std::string_view item : common::Split(list, ','))
        if (const auto number = common::WholeNumber<uint32_t>(item))
            numbers.push_back(*number);
        else if (!item.empty())
            CDebug::LogError("the scripts' setting {0} has \"{1}\" for a number", name, item);
    return numbers;
}

} // namespace

template class Singleton<RoleDataManager>;

const std::array<engine::Color, 7> RoleDataManager::ROLE_BUFF_COLOR{
    Rgb(255, 255, 255), Rgb(0, 255, 0),    Rgb(255, 0, 0),   Rgb(72, 208, 255),
    Rgb(198, 121, 232), Rgb(255, 202, 26), Rgb(255, 255, 0),
};

const std::array<engine::Color, 28> RoleDataManager::HAIRCOLR{
    Rgb(193, 193, 217), Rgb(213, 164, 31),  Rgb(233, 233, 149), Rgb(142, 218, 142), Rgb(130, 194, 200),
    Rgb(140, 139, 209), Rgb(247, 159, 210), Rgb(117, 117, 117), Rgb(195, 101, 31),  Rgb(211, 211, 16),
    Rgb(65, 164, 66),   Rgb(54, 175, 176),  Rgb(100, 83, 173),  Rgb(175, 68, 166),  Rgb(52, 50, 48),
    Rgb(187, 33, 33),   Rgb(163, 170, 0),   Rgb(5, 95, 5),      Rgb(28, 87, 138),   Rgb(48, 35, 104),
    Rgb(104, 26, 119),  Rgb(0, 0, 0),       Rgb(93, 17, 17),    Rgb(103, 103, 0),   Rgb(3, 44, 4),
    Rgb(0, 36, 71),     Rgb(34, 0, 66),     Rgb(56, 0, 61),
};

void RoleDataManager::ReadLuaSettings()
{
#define READ(type, member, atStart, global, missing) member = Setting<type>(global, missing);
    ROLE_DATA_SETTINGS(READ)
#undef READ
    // Editions that name the bodies by their old numbers.
    if (MAN_BODYID == 25000)
        MAN_BODYID = 8000;
    if (WOMEN_BODYID == 25500)
        WOMEN_BODYID = 8500;
    ROLE_HP_FONT = Setting("RoleHPFont", ROLE_FONTNAME);
    NPC_NAME_COLOR = RDColor(Setting("NpcNameColor", ColorUtility::COLOR_GOLD.Color()));
    GameStatus::Instance().SetSkillLockList(Setting("LockTargetSkillList", std::string()));
    ResourceManager::Instance().AddChangeMotionId(Setting("MotionChangeList", std::string()));

    if (const std::vector<uint32_t> drugs = Numbers("REDDRUG_SKILLID"); drugs.size() == 2) {
        REDDRUG_SKILLID = int32_t(drugs[0]);
        MULTIREDDRUG_SKILLID = int32_t(drugs[1]);
    }
    m_QuestHeadImages = {0, 1043400000, 1043200000, 1043300000};
    if (const std::vector<uint32_t> images = Numbers("NpcQuestHeadImage"); images.size() == 3)
        std::ranges::copy(images, m_QuestHeadImages.begin() + 1);

    constexpr int kLevels = 10;
    const int told = GameBaseBridge::GetVIPLevelImagesCount();
    m_VipIcons.clear();
    for (int level = 1; level <= (told > 0 ? told : kLevels); ++level)
        m_VipIcons.push_back({GameBaseBridge::GetVIPLevelImages(level),
                              {GameBaseBridge::GetVIPImageXOffset(level), GameBaseBridge::GetVIPImageYOffset(level)},
                              GameBaseBridge::GetVIPLevelImageScale(level)});
}

bool RoleDataManager::ClickGroundCanMove()
{
    return Setting("ClickGroundCanMove", true);
}

bool RoleDataManager::IsRandomAction(int32_t action)
{
    return action == AVATARACTION_PHYATT || action == AVATARACTION_HORSEPHYATT;
}

bool RoleDataManager::IsSkillAction(int32_t action)
{
    return (action >= AVATARACTION_SKILL_01 && action <= AVATARACTION_SKILL_09) ||
           (action >= AVATARACTION_HORSESKILL_01 && action <= AVATARACTION_HORSESKILL_07);
}

bool RoleDataManager::IsHorseAction(int32_t action)
{
    return (action >= AVATARACTION_HORSESTAND && action <= AVATARACTION_HORSEPHYATT) ||
           (action >= AVATARACTION_HORSESKILL_01 && action <= AVATARACTION_HORSESKILL_07);
}

bool RoleDataManager::IsRoleBePhyAttac(int32_t skill)
{
    constexpr int32_t kFamilies[] = {1010, 1020, 1030, 1050}; // 攻心斩, 风刺剑法, 月弧弯刀, 烈焰斩: four levels each
    return skill == COMMON_ATTACK_SKILLID ||
           std::ranges::any_of(kFamilies, [&](int32_t first) { return skill >= first && skill < first + 4; });
}

bool RoleDataManager::IsHatID(uint32_t hairStyle)
{
    return hairStyle < 7000 || (hairStyle > 7500 && hairStyle < 7700);
}

void RoleDataManager::SetFixedCriticalHitOffset(uint32_t index, RDPoint picture, RDPoint number)
{
    if (index < m_CriticalHit.size())
        m_CriticalHit[index] = {picture, number};
}

bool RoleDataManager::IsFixedCriticalHitOffset(uint32_t index) const
{
    return index < m_CriticalHit.size() &&
           (m_CriticalHit[index][0] != RDPoint() || m_CriticalHit[index][1] != RDPoint());
}

uint64_t RoleDataManager::GetMotionKey(int32_t part, int32_t action, int32_t job, int32_t gender, int32_t random)
{
    return uint64_t(int64_t(part) * 1'000'000'000 + int64_t(gender) * 100'000'000 + int64_t(action) * 10'000 +
                    int64_t(job) * 100 + random);
}

const std::string& RoleDataManager::MotionId(int part, int gender, int action, int job, int random)
{
    static const std::string s_none;
    const uint64_t key = GetMotionKey(part, action, job, gender, random);
    if (const auto known = m_CacheMotionIDList.find(key); known != m_CacheMotionIDList.end())
        return known->second;
    std::string id =
        ResourceManager::Instance().GetMotionId(part, gender, action, job, random > 0 ? std::to_string(random) : "01");
    // The index may still get a body's. Hair often has none of its own, and is asked for in each frame.
    return id.empty() && part == AVATAR_BODY ? s_none : m_CacheMotionIDList.emplace(key, std::move(id)).first->second;
}
