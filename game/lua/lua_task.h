// Pieces of script that run after a delay, once, several times or for ever. The interface's manager runs the due ones
// from its frame.
//
// While they run, their scripts can't change the list, except for adding tasks and setting a count: that ends the
// running one too. Main thread only.
#pragma once

#include "game/base/singleton.h"

#include <cstdint>
#include <functional>
#include <map>
#include <string>
#include <string_view>
#include <vector>

class LuaTask : public Singleton<LuaTask> {
public:
    // Milliseconds between two runs; a count of 0 has no end. Answers the task's id; the first one is 0.
    uint32_t AddTask(std::string script, uint32_t elapse, uint32_t count);
    uint32_t AddTask(std::function<void()> call, uint32_t elapse, uint32_t count);
    void DelTask(uint32_t id);
    void ClearTask();

    // False for an unknown task.
    bool SetElapse(uint32_t id, uint32_t elapse);
    bool SetScript(uint32_t id, std::string script);
    bool SetCount(uint32_t id, uint32_t count);
    // Throws ScriptError for a key that the task has.
    bool SetParam(uint32_t id, const std::string& key, std::string value);
    void DelParam(uint32_t id, std::string_view key);

    uint32_t GetCurrentTaskID() const { return m_CurrentID; }
    uint32_t GetElapse(uint32_t id) const;
    uint32_t GetCount(uint32_t id) const;
    uint32_t GetCurrentTimes(uint32_t id) const; // runs so far, the running one included
    std::string GetParam(uint32_t id, std::string_view key) const;

    void Run();

private:
    struct Task {
        uint32_t ID, LastTick, Elapse, Count, Current;
        std::string Script;
        std::function<void()> Call; // in its place
        std::map<std::string, std::string, std::less<>> Params;
    };
    uint32_t Add(std::string script, std::function<void()> call, uint32_t elapse, uint32_t count);
    Task* Find(uint32_t id);
    const Task* Find(uint32_t id) const { return const_cast<LuaTask*>(this)->Find(id); }
    bool IsLocked() const; // says so in the log

    uint32_t _TaskID = 0;
    uint32_t m_CurrentID = 0;
    bool m_TaskListLock = false;
    std::vector<Task> m_Task;
    std::vector<Task> m_TempTask; // added during a pass
};
