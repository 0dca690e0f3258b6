/*
 * Works through a queue of tasks in one routine on the world's host. Begin adds two closing tasks,
 * sums the units and starts Run; each finished unit goes from Step to OnProcess and on to the
 * progress callback. Clear detaches the tasks and raises m_Load, which tells a Run still waiting
 * that its load is over.
 */
#include "game/framework/loading_module.h"

#include "game/base/debug.h"
#include "game/util/tables/config_file_manager.h"

#include "engine/core/world.h"

#include <utility>

void LoadingTask::Step()
{
    ++m_CurrentCount;
    if (m_Module)
        m_Module->OnProcess();
}

void LoadingAgentTask::Set(IDataPool& pool)
{
    m_Task.push_back(&pool);
    // Begin sums these totals once, so tables have to be set before it.
    ++TotalCount;
}

void LoadingAgentTask::Set(const std::vector<IDataPool*>& pools)
{
    for (IDataPool* pool : pools)
        Set(*pool);
}

engine::Routine LoadingAgentTask::OnExcute()
{
    for (size_t i = 0; i < m_Task.size() && !IsDropped(); ++i) {
        ConfigFileManager::Instance().Load(*m_Task[i]);
        Step();
        co_await engine::NextFrame();
    }
}

void LoadingConfigTask::Prepare()
{
    // Run calls this again on each pass for config tasks still at the head of the queue; only the
    // first call may request the tables.
    if (std::exchange(m_IsQueued, true))
        return;
    // Over a copy, and holding the task only weakly: the last answer may end it.
    const std::vector<IDataPool*> pools = m_Task;
    for (IDataPool* pool : pools)
        ConfigFileManager::Instance().LoadAsyn(*pool, [weak = weak_from_this()] {
            if (const std::shared_ptr<LoadingConfigTask> task = weak.lock())
                task->Step();
        });
}

engine::Routine LoadingConfigTask::OnExcute()
{
    // A task without tables has 0 of 0 and is done from the start. A dropped one must not wait for
    // answers.
    const auto isDone = [this] { return IsDropped() || CurrentCount() >= TotalCount; };
    co_await engine::Until(isDone);
}

void LoadingYieldTask::Set(engine::Routine work)
{
    m_Yield = std::move(work);
    TotalCount = 1;
}

engine::Routine LoadingYieldTask::OnExcute()
{
    co_await std::move(m_Yield);
    Step();
}

engine::Routine LoadingGCTask::OnExcute()
{
    CDebug::Test("回收GC");
    co_await engine::NextFrame();
    Step();
}

void LoadingModule::Add(std::shared_ptr<LoadingTask> task)
{
    task->Index = Count();
    task->m_Module = this;
    m_Tasks.push_back(std::move(task));
}

void LoadingModule::Ready()
{
    m_Reading = true;
    if (OnEnter)
        OnEnter();
}

namespace {

engine::Routine OneFrame()
{
    co_await engine::NextFrame();
}

} // namespace

void LoadingModule::Begin()
{
    if (m_Running)
        return;
    if (m_Tasks.empty()) {
        OnEnd();
        return;
    }
    // Added before the sum below, so both closing steps count: four tables make a total of 6.
    AddTask<LoadingYieldTask>().Set(ReleaseUnusedAssets ? ReleaseUnusedAssets() : OneFrame());
    AddTask<LoadingGCTask>();
    m_CurrentCount = 0;
    m_TotalCount = 0;
    for (const std::shared_ptr<LoadingTask>& task : m_Tasks)
        m_TotalCount += task->TotalCount;
    m_Running = true;
    engine::World::The().Host().StartRoutine(Run());
}

engine::Routine LoadingModule::Run()
{
    const int load = m_Load;
    while (!m_Tasks.empty()) {
        // Tables are read ahead, up to the next task that needs the tables before it.
        for (size_t i = 0; i < m_Tasks.size() && dynamic_cast<LoadingConfigTask*>(m_Tasks[i].get()); ++i)
            m_Tasks[i]->Prepare();
        // Its own share of the task: Clear may empty the queue while the task is suspended.
        const std::shared_ptr<LoadingTask> task = m_Tasks.front();
        task->IsRunning = true;
        co_await task->OnExcute();
        task->IsRunning = false;
        // Has to come before the erase. After a Clear the queue may be empty or belong to a newer
        // load, whose first task would be lost.
        if (load != m_Load)
            co_return;
        m_Tasks.erase(m_Tasks.begin());
    }
    OnEnd();
}

void LoadingModule::OnProcess()
{
    ++m_CurrentCount;
    if (OnUpdateProcess)
        OnUpdateProcess(m_CurrentCount, m_TotalCount, m_CurrentMapName);
}

void LoadingModule::OnEnd()
{
    // Copied because Clear resets them. Clear runs before the callback so that the callback can
    // add tasks and call Begin, which would do nothing while m_Running is set.
    const int current = m_CurrentCount, total = m_TotalCount;
    const std::string name = m_CurrentMapName;
    const Progress onExit = OnExit; // it may set another
    Clear();
    if (onExit)
        onExit(current, total, name);
}

void LoadingModule::Clear()
{
    ++m_Load;
    for (const std::shared_ptr<LoadingTask>& task : m_Tasks)
        task->m_Module = nullptr;
    m_Tasks.clear();
    m_CurrentMapName.clear();
    m_TotalCount = m_CurrentCount = 0;
    m_Running = m_Reading = false;
}
