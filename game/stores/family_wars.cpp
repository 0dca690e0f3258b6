#include "game/stores/family_wars.h"

#include "common/text.h"

#include <algorithm>

bool CastleWarRelation::Has(const std::string& family) const
{
    return _CastleWarProtect.contains(family) || _CastleWarAttack.contains(family) ||
           _CastleWarProtectAlly.contains(family) || _CastleWarAttackAlly.contains(family);
}

// ---- What the servers say

void FamilyWars::SetFamilyWars(std::vector<protocol::FAMILY_WAR_INFO> wars)
{
    m_FamilyWarInfo = std::move(wars);
    m_FamilyWarEnemies.clear();
    for (const protocol::FAMILY_WAR_INFO& enemy : m_FamilyWarInfo)
        m_FamilyWarEnemies.insert(enemy.name);
}

void FamilyWars::SetCastles(std::vector<protocol::CASTLE_INFO> castles)
{
    m_CastleWarInfo = std::move(castles);
    AddCastleWarRelation();
    AddCastleWarAllys();
}

// Alliances are formed many at a time, and end one by one.
void FamilyWars::ChangeAlliances(const protocol::FamilyAllyTableNtf& ntf)
{
    constexpr int kFormed = 1;
    if (ntf.type == kFormed || ntf.table.size() == 1) {
        const auto change =
            ntf.type == kFormed ? &FamilyWars::AddFamilyAllyTableItem : &FamilyWars::DelFamilyAllyTableItem;
        for (const protocol::FAMILY_ALLY_INFO& pair : ntf.table) {
            (this->*change)(pair.family1, pair.family2);
            (this->*change)(pair.family2, pair.family1);
        }
    }
    ClearCastleWarAllys();
    AddCastleWarAllys();
}

// ---- Castles

void FamilyWars::AddCastleWarRelation()
{
    m_CastleWarRelation.clear();
    m_CastleWarMaps.clear();
    for (const protocol::CASTLE_INFO& castle : m_CastleWarInfo) {
        if (!castle.is_start)
            continue;
        CastleWarRelation relation;
        relation._Castle = castle;
        if (!castle.own_family.empty())
            relation._CastleWarProtect.insert(castle.own_family);
        if (!castle.attack_families.empty())
            for (const std::string_view family : common::Split(castle.attack_families, '&'))
                relation._CastleWarAttack.emplace(family);
        for (const std::string& map : {castle.dst_map, castle.basilica_map})
            if (!map.empty())
                m_CastleWarMaps[map] = m_CastleWarRelation.size();
        m_CastleWarRelation.push_back(std::move(relation));
    }
}

void FamilyWars::AddCastleWarAllys()
{
    const auto add = [&](const FamilyNames& side, FamilyNames& allies) {
        for (const std::string& family : side)
            if (const FamilyNames* const theirs = GetFamilyAllys(family))
                allies.insert(theirs->begin(), theirs->end());
    };
    for (CastleWarRelation& relation : m_CastleWarRelation) {
        add(relation._CastleWarProtect, relation._CastleWarProtectAlly);
        add(relation._CastleWarAttack, relation._CastleWarAttackAlly);
    }
    m_asked = {};
}

void FamilyWars::ClearCastleWarAllys()
{
    for (CastleWarRelation& relation : m_CastleWarRelation) {
        relation._CastleWarProtectAlly.clear();
        relation._CastleWarAttackAlly.clear();
    }
}

const CastleWarRelation* FamilyWars::GetCurCastleWarRelation(const std::string& map) const
{
    const auto found = m_CastleWarMaps.find(map);
    return found == m_CastleWarMaps.end() ? nullptr : &m_CastleWarRelation[found->second];
}

bool FamilyWars::IsCastleWarAlly(const std::string& one, const std::string& other) const
{
    const FamilyNames* const allies = GetFamilyAllys(one);
    return allies && allies->contains(other);
}

bool FamilyWars::IsMyCastleWarAlly(const std::string& own, const std::string& family) const
{
    return own == family || IsCastleWarAlly(own, family);
}

bool FamilyWars::IsCastleWarNoRel(const std::string& map, const std::string& family) const
{
    const CastleWarRelation* const war = family.empty() ? nullptr : GetCurCastleWarRelation(map);
    return !war || !war->Has(family);
}

bool FamilyWars::IsCastleWarEnemy(const std::string& map, const std::string& one, const std::string& other) const
{
    const bool areTwo = one != other && !one.empty() && !other.empty();
    const CastleWarRelation* const war = areTwo ? GetCurCastleWarRelation(map) : nullptr;
    return war && ((war->_CastleWarProtect.contains(one) && war->_CastleWarAttack.contains(other)) ||
                   (war->_CastleWarAttack.contains(one) && war->_CastleWarProtect.contains(other)));
}

// Whoever takes no part himself has no friends there but his own family.
CastleWarSide FamilyWars::Judge(const std::string& map, const std::string& own, const std::string& family) const
{
    if (!own.empty() && family == own)
        return CastleWarSide::Own;
    if (IsCastleWarNoRel(map, own))
        return CastleWarSide::Enemy;
    if (family.empty())
        return CastleWarSide::Third;
    if (IsMyCastleWarAlly(own, family))
        return CastleWarSide::Own;
    return IsCastleWarEnemy(map, own, family) || !IsCastleWarNoRel(map, family) ? CastleWarSide::Enemy
                                                                                : CastleWarSide::Third;
}

CastleWarSide FamilyWars::GetCastleWarSide(const std::string& map, const std::string& own, const std::string& family)
{
    if (m_asked.map != map || m_asked.own != own)
        m_asked = {map, own, {}};
    const auto [side, isNew] = m_asked.sides.try_emplace(family);
    if (isNew)
        side->second = Judge(map, own, family);
    return side->second;
}

// ---- Alliances

const FamilyNames* FamilyWars::GetFamilyAllys(const std::string& family) const
{
    const auto found = m_AllFamilyAllyMap.find(family);
    return found == m_AllFamilyAllyMap.end() ? nullptr : &found->second;
}

void FamilyWars::AddFamilyAllyTableItem(const std::string& family, const std::string& ally)
{
    if (!family.empty() && !ally.empty())
        m_AllFamilyAllyMap[family].insert(ally);
}

void FamilyWars::DelFamilyAllyTableItem(const std::string& family, const std::string& ally)
{
    if (const auto found = m_AllFamilyAllyMap.find(family); found != m_AllFamilyAllyMap.end())
        found->second.erase(ally);
}

void FamilyWars::DelCastleWarAllyItem(const std::string& one, const std::string& other)
{
    for (CastleWarRelation& relation : m_CastleWarRelation) {
        const auto has = [&](const FamilyNames& side) { return side.contains(one) || side.contains(other); };
        FamilyNames* const allies = has(relation._CastleWarProtect)  ? &relation._CastleWarProtectAlly
                                    : has(relation._CastleWarAttack) ? &relation._CastleWarAttackAlly
                                                                     : nullptr;
        if (allies) {
            allies->erase(one);
            allies->erase(other);
        }
    }
    m_asked = {};
}
