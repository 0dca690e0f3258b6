// The people of the places: they stand on their tile and wait to be talked to.
#pragma once

#include "game/roles/monster.h"

struct NpcDB;

class Npc : public Monster {
public:
    eRoleType RoleType() const override { return eRoleType::Npc; }
    const NpcDB* GetNpcDB() const;
    uint16_t NpcId() const { return uint16_t(m_TemplateID); }
    void SetTemplateID(uint32_t id) override;

    // The first name stays.
    void SetNpcName(std::string_view name);
    int32_t m_QuestStatus = 0; // for the player: 1 to 3 have a sign over the head
    // The effect over the head; 0 for none.
    uint32_t HeadMagic() const;
    bool SelectCanTalk() const override { return true; }
    // The lines of a name, in which "\n" is spelt out.
    static std::vector<std::string> AnalyzeName(std::string_view name);

    void Render(bool show) override;

    void Init(uint64_t id) override;
    // His tile is closed on the map itself, which outlives him.
    void TakeGrid(int32_t x, int32_t y, bool forHero) override;
    void ClearTakeGrid(bool forHero) override;

    void OnDestroy() override;

protected:
    void IdleProc() override;
    void IdleProc2() override;

private:
    bool m_isNamed = false;
    std::vector<std::string> m_nameLines;
    uint32_t m_HeadMagicID = 0;
    uint64_t m_HeadMagic = 0;        // see RoleEffects
    uint32_t m_NPCStartWaitTime = 0; // game clock
    uint32_t m_LastStartTime = 20000;
    MapData* m_MarkedMap = nullptr; // maps last as long as the program
    ::Tile m_MarkedTile;
};
