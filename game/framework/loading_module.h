// Runs loading steps one after another and counts their units of work for a progress bar.
//
//     LoadingModule& loading = LoadingModule::Instance();
//     for (IDataPool* pool : pools)
//         loading.AddLoadingConfig(*pool);
//     loading.SetMapKey("InitLoad");
//     loading.OnUpdateProcess = [](int current, int total, const std::string& name) { ... };
//     loading.OnExit = ...;
//     loading.Ready();
//     loading.Begin();
//
// Main thread only. The callbacks stay for the next load.
#pragma once

#include "game/base/door.h"
#include "game/base/singleton.h"

#include "engine/core/routine.h"

#include <functional>
#include <memory>
#include <string>
#include <vector>

class IDataPool;
class LoadingModule;

class LoadingTask {
public:
    virtual ~LoadingTask() = default;

    int Index = 0;      // in the queue when it was added
    int TotalCount = 0; // units of work
    bool IsRunning = false;
    int CurrentCount() const { return m_CurrentCount; }

protected:
    friend class LoadingModule;
    // Does the work and calls Step after each unit.
    virtual engine::Routine OnExcute() = 0;
    // Called when the task before it begins, for work that can go on beside others.
    virtual void Prepare() {}
    void Step();
    // The load was cleared while the task ran.
    bool IsDropped() const { return !m_Module; }

private:
    int m_CurrentCount = 0;
    LoadingModule* m_Module = nullptr;
};

// Tables, one a frame, each on the main thread.
class LoadingAgentTask : public LoadingTask {
public:
    void Set(IDataPool& pool);
    void Set(const std::vector<IDataPool*>& pools);

protected:
    engine::Routine OnExcute() override;
    std::vector<IDataPool*> m_Task;
};

// Tables read beside the frames.
class LoadingConfigTask : public LoadingAgentTask, public std::enable_shared_from_this<LoadingConfigTask> {
protected:
    engine::Routine OnExcute() override;
    void Prepare() override;

private:
    bool m_IsQueued = false;
};

// Whatever a routine does.
class LoadingYieldTask : public LoadingTask {
public:
    void Set(engine::Routine work);

protected:
    engine::Routine OnExcute() override;

private:
    engine::Routine m_Yield;
};

// Gives what was released a frame to go.
class LoadingGCTask : public LoadingTask {
public:
    LoadingGCTask() { TotalCount = 1; }

protected:
    engine::Routine OnExcute() override;
};

class LoadingModule : public Singleton<LoadingModule> {
public:
    using Progress = std::function<void(int current, int total, const std::string& name)>;

    std::function<void()> OnEnter;
    Progress OnUpdateProcess; // after every unit
    Progress OnExit;          // once, when all is done

    // At the end of every load.
    static inline Door<engine::Routine()> ReleaseUnusedAssets{"freeing assets that nobody uses"};

    template <class Task>
    Task& AddTask()
    {
        auto task = std::make_shared<Task>();
        Add(task);
        return *task;
    }
    void AddLoadingConfig(IDataPool& pool) { AddTask<LoadingConfigTask>().Set(pool); }
    int Count() const { return int(m_Tasks.size()); }

    void SetMapKey(const std::string& name) { m_CurrentMapName = name; }
    const std::string& CurrentMapName() const { return m_CurrentMapName; }
    void Ready();
    // Does nothing while it runs. Without tasks it ends at once.
    void Begin();
    // Ends a running load without a word.
    void Clear();
    void Release() { Clear(); }

    bool IsRunning() const { return m_Running; }
    bool IsReading() const { return m_Reading; }
    int TotalProcess() const { return m_TotalCount; }
    int Process() const { return m_CurrentCount; }

private:
    friend class Singleton<LoadingModule>;
    friend class LoadingTask;

    LoadingModule() = default;
    void Add(std::shared_ptr<LoadingTask> task);
    engine::Routine Run();
    void OnProcess();
    void OnEnd();

    std::vector<std::shared_ptr<LoadingTask>> m_Tasks;
    std::string m_CurrentMapName;
    int m_TotalCount = 0;
    int m_CurrentCount = 0;
    bool m_Running = false;
    bool m_Reading = false;
    int m_Load = 0; // numbers the loads: an old one ends when it sees another
};
