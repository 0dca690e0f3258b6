#include "game/roles/role_plate.h"

#include "game/base/timer_manager.h"
#include "game/lua/lua_manager.h"
#include "game/roles/role_data_manager.h"
#include "game/roles/role_manager.h"

#include <algorithm>

bool RolePlate::IsDue(const Role& role, bool show)
{
    constexpr uint64_t kStep = 3;
    const Seen now{role.m_RoleProperty.Property[protocol::role_hp], show, role.IsDead,
                   Managers::Role()->GetCurSelect() == &role};
    m_pName.SetAhead(now.isSelected || role.IsPlayerSelf());
    const bool isNews = now != m_seen;
    m_seen = now;
    return isNews || (uint64_t(TimerManager::Instance().m_FrameCount) + role.DBID) % kStep == 0;
}

void RolePlate::Follow(const glm::vec3& name, const glm::vec3& head)
{
    if (m_pName.GetVisibleM())
        m_pName.SetPos(name);
    if (m_pHp.GetVisibleM())
        m_pHp.SetPos(head);
    if (m_pMark.Parent())
        m_pMark.SetPos(head);
}

bool RolePlate::WantsMark() const
{
    return m_pMark.Parent() || !RoleDataManager::Instance().m_ShowMarkRoleVec.empty();
}

void RolePlate::RenderMark(const glm::vec3& head, const std::string& name, bool isAlive)
{
    const RoleDataManager& settings = RoleDataManager::Instance();
    m_pMark.SetVisibleM(isAlive &&
                        std::ranges::find(settings.m_ShowMarkRoleVec, name) != settings.m_ShowMarkRoleVec.end());
    if (!m_pMark.GetVisibleM())
        return;
    Overhead::The().Layer(OverheadLayer::Mark).Add(m_pMark);
    m_pMark.SetImageID(LuaManager::Instance().GetLuaGlobal("RoleMarkImageID", int64_t(0)));
    m_pMark.SetOffset(0, -settings.ARROW_MARK_OFFSET);
    m_pMark.SetPos(head);
}

void RolePlate::ShowBar(SceneHead& bar, int64_t back, int64_t fill, int offy, int64_t value, int64_t total)
{
    Overhead::The().Layer(OverheadLayer::Head).Add(bar);
    bar.SetVisibleM(true);
    bar.DrawBot(back, offy);
    bar.DrawTop(fill, offy);
    bar.SetPercent(std::min(value, total), total);
}
