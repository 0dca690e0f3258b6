#include "game/lua/lua_task.h"

#include "game/base/debug.h"
#include "game/base/timer_manager.h"
#include "game/lua/lua_manager.h"

#include <algorithm>

bool LuaTask::IsLocked() const
{
    if (m_TaskListLock)
        CDebug::Log("LuaTask 不支持嵌套调用，请检查脚本逻辑");
    return m_TaskListLock;
}

LuaTask::Task* LuaTask::Find(uint32_t id)
{
    const auto found = std::find_if(m_Task.begin(), m_Task.end(), [&](const Task& task) { return task.ID == id; });
    return found == m_Task.end() ? nullptr : &*found;
}

uint32_t LuaTask::Add(std::string script, std::function<void()> call, uint32_t elapse, uint32_t count)
{
    std::vector<Task>& list = m_TaskListLock ? m_TempTask : m_Task;
    const uint32_t now = TimerManager::Instance().g_curTime;
    list.push_back({_TaskID, now, elapse, count, 0, std::move(script), std::move(call), {}});
    return _TaskID++;
}

uint32_t LuaTask::AddTask(std::string script, uint32_t elapse, uint32_t count)
{
    return Add(std::move(script), nullptr, elapse, count);
}

uint32_t LuaTask::AddTask(std::function<void()> call, uint32_t elapse, uint32_t count)
{
    return Add({}, std::move(call), elapse, count);
}

void LuaTask::DelTask(uint32_t id)
{
    if (!IsLocked())
        if (const Task* task = Find(id))
            m_Task.erase(m_Task.begin() + (task - m_Task.data()));
}

void LuaTask::ClearTask()
{
    if (!IsLocked())
        m_Task.clear();
}

bool LuaTask::SetElapse(uint32_t id, uint32_t elapse)
{
    Task* task = IsLocked() ? nullptr : Find(id);
    if (task)
        task->Elapse = elapse;
    return task;
}

bool LuaTask::SetScript(uint32_t id, std::string script)
{
    Task* task = IsLocked() ? nullptr : Find(id);
    if (task) {
        task->Script = std::move(script);
        task->Call = nullptr;
    }
    return task;
}

bool LuaTask::SetCount(uint32_t id, uint32_t count)
{
    Task* task = Find(id);
    if (task)
        task->Count = count;
    return task;
}

bool LuaTask::SetParam(uint32_t id, const std::string& key, std::string value)
{
    Task* task = IsLocked() ? nullptr : Find(id);
    if (task && !task->Params.try_emplace(key, std::move(value)).second)
        throw ScriptError("the task has a parameter " + key);
    return task;
}

void LuaTask::DelParam(uint32_t id, std::string_view key)
{
    if (IsLocked())
        return;
    if (Task* task = Find(id))
        if (const auto found = task->Params.find(key); found != task->Params.end())
            task->Params.erase(found);
}

uint32_t LuaTask::GetElapse(uint32_t id) const
{
    const Task* task = Find(id);
    return task ? task->Elapse : 0;
}

uint32_t LuaTask::GetCount(uint32_t id) const
{
    const Task* task = Find(id);
    return task ? task->Count : 0;
}

uint32_t LuaTask::GetCurrentTimes(uint32_t id) const
{
    const Task* task = Find(id);
    return task ? task->Current : 0;
}

std::string LuaTask::GetParam(uint32_t id, std::string_view key) const
{
    const Task* task = Find(id);
    const auto found = task ? task->Params.find(key) : decltype(task->Params.find(key))();
    return task && found != task->Params.end() ? found->second : "";
}

void LuaTask::Run()
{
    if (IsLocked()) {
        m_TaskListLock = false;
        return;
    }
    m_TaskListLock = true;
    std::move(m_TempTask.begin(), m_TempTask.end(), std::back_inserter(m_Task));
    m_TempTask.clear();

    const uint32_t now = TimerManager::Instance().g_curTime;
    // Only this pass removes tasks, so an index stays good whatever the scripts do; the lock keeps the list in place.
    for (size_t i = 0; i < m_Task.size();) {
        Task& task = m_Task[i];
        if (now - task.LastTick < task.Elapse) {
            ++i;
            continue;
        }
        ++task.Current;
        m_CurrentID = task.ID;
        if (task.Call)
            task.Call();
        else
            LuaManager::Instance().RunLuaString(task.Script);
        m_CurrentID = 0;
        if (!m_TaskListLock) // a pass within this one ended it
            return;
        task.LastTick = now;
        if (task.Count == 0 || task.Current < task.Count)
            ++i;
        else
            m_Task.erase(m_Task.begin() + std::ptrdiff_t(i));
    }
    m_TaskListLock = false;
}
