#include "game/player/skill_costs.h"

#include "game/data/item_tables.h"
#include "game/data/language_texts.h"
#include "game/data/map_tables.h"
#include "game/data/quest_tables.h"
#include "game/player/around_player.h"
#include "game/player/player_self.h"
#include "game/settings/battle_setting.h"
#include "game/settings/game_setting_parse.h"
#include "game/stores/chat_data.h"
#include "game/stores/game_item_data.h"
#include "game/stores/gui_data_manager.h"
#include "game/stores/prompts.h"
#include "game/util/values/utility.h"

#include <fmt/ranges.h>

#include <algorithm>

using namespace around;
using namespace protocol;

namespace {

struct Cost {
    uint16_t attribute;
    int64_t amount;
};

// Each attribute once, in the order in which the skill names them.
std::vector<Cost> CostsOf(const SkillDB& skill)
{
    std::vector<Cost> costs;
    for (const Cost& part : {Cost{skill.CostAtt1, skill.CostAttValue1}, Cost{skill.CostAtt2, skill.CostAttValue2},
                             Cost{skill.CostAtt3, skill.CostAttValue3}}) {
        if (part.amount == 0 || part.attribute >= role_attr_max)
            continue;
        const auto known = std::ranges::find(costs, part.attribute, &Cost::attribute);
        if (known == costs.end())
            costs.push_back(part);
        else
            known->amount += part.amount;
    }
    return costs;
}

} // namespace

// ---- Health, mana and the like

bool SkillCosts::CheckCostEnough(const SkillDB& skill, bool tells) const
{
    for (const auto& [attribute, amount] : CostsOf(skill)) {
        if (m_Self.GetProperty(role_attr(attribute)) >= amount)
            continue;
        if (tells) {
            const AttDB* const row = AttDBMgr::Instance().Get(attribute);
            Prompts::Show(PromptKind::SystemMessage, (row ? row->ChinaName : std::string("条件")) + "不足!");
        }
        if (attribute == role_hp || attribute == role_mp)
            return false;
    }
    return true;
}

bool SkillCosts::CheckMPEnough(const SkillDB& skill) const
{
    const auto costs = CostsOf(skill);
    const auto mana = std::ranges::find(costs, uint16_t(role_mp), &Cost::attribute);
    return mana == costs.end() || m_Self.GetProperty(role_mp) >= mana->amount;
}

bool SkillCosts::CheckEnough(uint16_t skill) const
{
    const SkillDB* const row = Row(skill);
    return row && CheckMPEnough(*row) && !SkillForbidInCurMap(skill);
}

bool SkillCosts::CheckSkillCanEnableAndCostEnough(uint16_t skill) const
{
    const SkillDB* const row = Row(skill);
    if (!row || SkillForbidInCurMap(skill))
        return false;
    const bool hasThing = row->JuJuType == juju_null     ? true
                          : row->JuJuType == juju_poison ? CheckHasDrugJujuWhenAutoBlueRed()
                                                         : HasJuJu(row->JuJuType);
    return hasThing && CheckMPEnough(*row);
}

void SkillCosts::DoNeedMP()
{
    constexpr uint32_t kPrompt = 100034;
    Prompts::Show(kPrompt);
}

// ---- Talismans and poisons

std::vector<SkillCosts::Worn> SkillCosts::Things(uint8_t kind, bool worn) const
{
    std::vector<Worn> things;
    const auto add = [&](const ItemGUIData& slot) {
        const ItemDB* const row = slot.ItemID > 0 ? ItemDBMgr::Instance().Get(uint16_t(slot.ItemID)) : nullptr;
        if (!row || row->Type != item_type_equip || row->SubType != equip_juju || row->JuJuType != kind)
            return;
        if (const ITEM_INFO_64* const thing = GameItemData::Instance().GetItemInfoByIDNoTemp(slot.ItemGUID))
            things.push_back({slot.ItemGUID, row, thing->use_count});
    };
    const GUIDataManager& slots = GUIDataManager::Instance();
    if (worn)
        std::ranges::for_each(slots.m_RoleEquiment.Data, add);
    else
        std::ranges::for_each(slots.m_PackageData.Data, add);
    return things;
}

bool SkillCosts::HasJuJu(uint8_t kind) const
{
    return !Things(kind, true).empty() || !Things(kind, false).empty();
}

int SkillCosts::GetJuJuCount(uint8_t kind, uint16_t skill) const
{
    const SkillDB* const row = Row(skill);
    const uint16_t need = row ? row->ItemUseCount : uint16_t(1);
    int count = 0;
    for (const bool worn : {true, false})
        count +=
            int(std::ranges::count_if(Things(kind, worn), [need](const Worn& thing) { return thing.uses >= need; }));
    return count;
}

bool SkillCosts::CheckHasDrugJujuWhenAutoBlueRed() const
{
    const bool takesTurns = IsOn(AUTO_REDGREEN) && m_AllowAutoBlueRed && m_LastDrugTemplateID >= 1;
    const auto counts = [&](const Worn& thing) { return !takesTurns || thing.row->Id != m_LastDrugTemplateID; };
    return std::ranges::any_of(Things(juju_poison, true), counts) ||
           std::ranges::any_of(Things(juju_poison, false), counts);
}

bool SkillCosts::PutOn(const Worn& thing)
{
    if (thing.row->JuJuType == juju_poison)
        m_LastDrugTemplateID = thing.row->Id;
    m_Self.UseItem(thing.guid);
    return true;
}

bool SkillCosts::CheckJuJuOnRole(const SkillDB& skill, bool tells)
{
    constexpr uint32_t kHintInterval = 1500; // milliseconds
    constexpr int kMissing = 57;
    const bool isPoison = skill.JuJuType == juju_poison;
    if (skill.CostType == 1) { // it takes something else
        if (isPoison)
            m_LastDrugTemplateID = 0;
        return true;
    }
    const GameBattleSettingData* const battle = GameSettingParse::Instance().GetGameBattleSettingData();
    const int choice = battle ? battle->m_RedGreen : 0; // 2 and 3 are the first and the second kind
    const ItemDB* const last = ItemDBMgr::Instance().Get(uint16_t(m_LastDrugTemplateID));
    const uint8_t lastKind = last ? last->JuJuSubType : uint8_t(0);
    const auto isEnough = [&](const Worn& thing) {
        return PlayerSelf::CheckCountCanUse(thing.uses, skill.ItemUseCount);
    };
    const auto isChosen = [&](const Worn& thing) {
        return !isPoison || choice == 0 || ((choice == 2 || choice == 3) && thing.row->JuJuSubType == choice - 1);
    };
    const auto wasLast = [&](const Worn& thing) {
        return isPoison && choice == 0 &&
               (thing.row->Id == m_LastDrugTemplateID ||
                (thing.row->JuJuSubType && thing.row->JuJuSubType == lastKind));
    };

    bool canStay = false;
    for (const Worn& thing : Things(skill.JuJuType, true)) {
        if (!isEnough(thing) || !isChosen(thing))
            continue;
        canStay = true;
        if (IsOn(AUTO_REDGREEN) && wasLast(thing))
            continue;
        if (isPoison)
            m_LastDrugTemplateID = thing.row->Id;
        return true;
    }
    const std::vector<Worn> bag = Things(skill.JuJuType, false);
    for (const Worn& thing : bag)
        if (isEnough(thing) && isChosen(thing) && !wasLast(thing))
            return PutOn(thing);
    if (canStay)
        return true;
    for (const Worn& thing : bag)
        if (isEnough(thing) && isChosen(thing))
            return PutOn(thing);
    if (tells && Now() - LASTHINTTICK > kHintInterval) {
        LASTHINTTICK = Now();
        Prompts::Show(PromptKind::ChatLine, MultiLanguageManager::Instance().GetText(kMissing));
    }
    return false;
}

// ---- Where it may not be used

bool SkillCosts::IsForbidden(const SkillDB& skill) const
{
    const std::string& name = World().MapName;
    auto known = m_SkillForbidMap.find(name);
    if (known == m_SkillForbidMap.end()) {
        const MapDB* const map = MapDBMgr::Instance().GetByKeyName(name);
        if (!map)
            return false;
        known = m_SkillForbidMap.try_emplace(name).first;
        Utility::Texts types;
        Utility::SplitStringBy(map->SkillType, types, ',');
        for (const auto& type : types)
            if (const int number = Utility::Atoi(type))
                known->second.types.push_back(number);
        Utility::Texts skills;
        Utility::SplitStringBy(map->SkillId, skills, ',');
        known->second.names.assign(skills.begin(), skills.end());
    }
    return std::ranges::count(known->second.types, int(skill.Type)) > 0 ||
           std::ranges::count(known->second.names, skill.KeyName) > 0;
}

bool SkillCosts::SkillForbidInCurMap(uint16_t skill, bool tells) const
{
    const SkillDB* const row = Row(skill);
    if (!m_ForbidSkills.contains(skill) && !(row && IsForbidden(*row)))
        return false;
    if (tells && m_Self.Settings.m_ShowForbidSkillTip && !m_Self.Auto.IsAutoAttac())
        ChatDataMgr::Instance().AddSystemInfo("本地图无法使用该技能");
    return true;
}

void SkillCosts::SetForbidSkill(uint16_t skill, bool forbid)
{
    if (forbid)
        m_ForbidSkills.insert(skill);
    else
        m_ForbidSkills.erase(skill);
}

std::string SkillCosts::GetForbidSkills() const
{
    return fmt::format("{}", fmt::join(m_ForbidSkills, ","));
}

void SkillCosts::Reset()
{
    m_ForbidSkills.clear();
    m_LastDrugTemplateID = 0;
}
