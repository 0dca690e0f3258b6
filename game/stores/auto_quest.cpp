#include "game/stores/auto_quest.h"

#include "game/base/timer_manager.h"
#include "game/lua/lua_manager.h"

void AutoQuest::ChangeStatus(int status)
{
    m_Status = status;
    m_ChangeStateTick = TimerManager::Instance().g_curTime;
    m_TaskStandWaitTick = LuaManager::Instance().GetLuaGlobal("TaskStandWaitTick", 10'000u);
    m_TaskWaitTick = LuaManager::Instance().GetLuaGlobal("TaskWaitTick", 5000u);
}

bool AutoQuest::IsDue(Status status) const
{
    return m_Status == status && TimerManager::Instance().g_curTime - m_ChangeStateTick >
                                     (status == Quest ? m_TaskStandWaitTick : m_TaskWaitTick);
}
