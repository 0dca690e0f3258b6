// Which families are at war, and on which side: wars between two families, and those over castles, in which the allies
// of each side count too. The base of FamilyDataMgr, which hears of it.
//
// Everybody in view is asked about all the time, so an answer costs a look-up or two.
#pragma once

#include "game/protocol/family_messages.h"

#include <cstdint>
#include <string>
#include <unordered_map>
#include <unordered_set>
#include <vector>

using FamilyNames = std::unordered_set<std::string>;

// A castle that is fought over, and who takes part.
struct CastleWarRelation {
    protocol::CASTLE_INFO _Castle;
    FamilyNames _CastleWarProtect, _CastleWarProtectAlly, _CastleWarAttack, _CastleWarAttackAlly;

    bool Has(const std::string& family) const;
};

// How the player's family stands to another one in such a war.
enum class CastleWarSide : uint8_t { Own, Enemy, Third };

class FamilyWars {
public:
    // ---- Between families: the player's own one, and those that fight it

    bool IsFamilyWarRunning() const { return !m_FamilyWarInfo.empty(); }
    bool IsFamilyWarEnemy(const std::string& family) const { return m_FamilyWarEnemies.contains(family); }
    const std::vector<protocol::FAMILY_WAR_INFO>& GetFamilyWarInfo() const { return m_FamilyWarInfo; }

    // ---- Over castles, by the map's name

    const std::vector<protocol::CASTLE_INFO>& GetCastleWarInfo() const { return m_CastleWarInfo; }
    bool IsCastleWarRunning(const std::string& map) const { return m_CastleWarMaps.contains(map); }
    const CastleWarRelation* GetCurCastleWarRelation(const std::string& map) const;
    bool IsAnyCastleWarRunning() const { return !m_CastleWarRelation.empty(); }

    bool IsCastleWarAlly(const std::string& one, const std::string& other) const;
    bool IsMyCastleWarAlly(const std::string& own, const std::string& family) const;
    // Takes no part. So does nobody where there is no war, and whoever has no family.
    bool IsCastleWarNoRel(const std::string& map, const std::string& family) const;
    // One defends and the other attacks; allies don't count.
    bool IsCastleWarEnemy(const std::string& map, const std::string& one, const std::string& other) const;

    // All of that for one who isn't the player. `own` may be empty.
    CastleWarSide GetCastleWarSide(const std::string& map, const std::string& own, const std::string& family);

    // ---- Alliances between any two families

    const FamilyNames* GetFamilyAllys(const std::string& family) const; // none when it never had any
    void AddFamilyAllyTableItem(const std::string& family, const std::string& ally);
    void DelFamilyAllyTableItem(const std::string& family, const std::string& ally);
    // Takes both out of the allies of the side that one of them fights on.
    void DelCastleWarAllyItem(const std::string& one, const std::string& other);

protected:
    void SetFamilyWars(std::vector<protocol::FAMILY_WAR_INFO> wars);
    void SetCastles(std::vector<protocol::CASTLE_INFO> castles);
    void ChangeAlliances(const protocol::FamilyAllyTableNtf& ntf);

private:
    void AddCastleWarRelation();
    void AddCastleWarAllys();
    void ClearCastleWarAllys();
    CastleWarSide Judge(const std::string& map, const std::string& own, const std::string& family) const;

    std::vector<protocol::FAMILY_WAR_INFO> m_FamilyWarInfo;
    FamilyNames m_FamilyWarEnemies;
    std::vector<protocol::CASTLE_INFO> m_CastleWarInfo;
    std::vector<CastleWarRelation> m_CastleWarRelation; // of those that are fought over
    std::unordered_map<std::string, size_t> m_CastleWarMaps;
    std::unordered_map<std::string, FamilyNames> m_AllFamilyAllyMap;

    // What was answered since anything changed, for this map and this family.
    struct {
        std::string map, own;
        std::unordered_map<std::string, CastleWarSide> sides;
    } m_asked;
};
