#include "game/roles/npc.h"

#include "game/data/creature_tables.h"
#include "game/lua/game_base_bridge.h"
#include "game/roles/role_data_manager.h"
#include "game/roles/role_effects.h"

#include "engine/core/random.h"

void Npc::Init(uint64_t id)
{
    Monster::Init(id);
    SetName("Npc");
    m_RoleType = type_npc;
    m_IsSelectTalk = true;
    m_isNamed = false;
    m_QuestStatus = 0;
    m_LastStartTime = 20000;
    m_NPCStartWaitTime = Now();
}

const NpcDB* Npc::GetNpcDB() const
{
    return NpcDBMgr::Instance().Get(NpcId());
}

void Npc::SetTemplateID(uint32_t id)
{
    m_TemplateID = id;
    m_BubbleOffsetY = GameBaseBridge::GetNpcBubbleOffsetY(int(id));
}

void Npc::SetNpcName(std::string_view name)
{
    if (std::exchange(m_isNamed, true))
        return;
    SetName(name);
    m_nameLines = AnalyzeName(name);
}

void Npc::OnDestroy()
{
    RoleEffects::Remove(std::exchange(m_HeadMagic, 0));
    m_HeadMagicID = 0;
    Monster::OnDestroy();
}

uint32_t Npc::HeadMagic() const
{
    if (m_QuestStatus >= 1 && m_QuestStatus <= 3)
        return RoleDataManager::Instance().m_QuestHeadImages[size_t(m_QuestStatus)];
    const NpcDB* const kind = m_QuestStatus == 0 ? GetNpcDB() : nullptr;
    return kind ? kind->PicId : 0;
}

std::vector<std::string> Npc::AnalyzeName(std::string_view name)
{
    std::vector<std::string> lines;
    std::string line;
    for (size_t i = 0; i < name.size() && name[i]; ++i) {
        if (name[i] != '\\') {
            line += name[i];
        } else if (i + 1 < name.size() && name[i + 1] == 'n') {
            if (i++ > 0)
                lines.push_back(std::exchange(line, {}));
        }
    }
    if (!line.empty())
        lines.push_back(line);
    return lines;
}

void Npc::TakeGrid(int32_t x, int32_t y, bool forHero)
{
    Monster::TakeGrid(x, y, forHero);
    m_MarkedMap = World().Data();
    m_MarkedTile = World().ToClient({x, y});
    if (m_MarkedMap)
        m_MarkedMap->m_LogicData.AddTileType(m_MarkedTile.x, m_MarkedTile.z, eTilePropType::NpcPoint);
}

void Npc::ClearTakeGrid(bool forHero)
{
    if (MapData* const map = std::exchange(m_MarkedMap, nullptr))
        map->m_LogicData.DelTileType(m_MarkedTile.x, m_MarkedTile.z, eTilePropType::NpcPoint);
    Monster::ClearTakeGrid(forHero);
}

// Now and then he moves a little.
void Npc::IdleProc()
{
    if (m_CurAction != AVATARACTION_STAND) {
        m_NPCStartWaitTime = Now();
        m_LastStartTime = 20000 + 1000 * uint32_t(engine::Random::Int(0, 4));
    }
    Keep(AVATARACTION_STAND);
    const NpcDB* const kind = GetNpcDB();
    if (m_ModelRoleType != type_player && kind && kind->HasRandomAction &&
        Now() - m_NPCStartWaitTime > m_LastStartTime && PlayAnimation(AVATARACTION_STAND2))
        SetCurStatus(STATE_IDLE2);
}

void Npc::IdleProc2()
{
    if (m_CurAction != AVATARACTION_STAND2)
        SetCurAction(AVATARACTION_STAND2);
    else if (IsEndFrame())
        SetCurStatus(STATE_IDLE);
}
