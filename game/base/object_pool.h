// Keeps released objects for reuse. Owners hold what they took; a pool owns only what was handed back.
//
//     ObjectPool<Monster> pool(500, [](Monster& monster) { monster.Reset(); });
//     std::unique_ptr<Monster> monster = pool.New();
//     pool.Delete(std::move(monster));
#pragma once

#include <functional>
#include <memory>
#include <utility>
#include <vector>

template <class T>
class ObjectPool {
public:
    using Action = std::function<void(T&)>;

    // Objects beyond the most are freed when they come back.
    explicit ObjectPool(size_t maxCount = 50, Action onRelease = {}, Action onGet = {})
        : m_MaxCount(maxCount), m_ActionOnRelease(std::move(onRelease)), m_ActionOnGet(std::move(onGet))
    {
        m_Stack.reserve(maxCount);
    }

    std::unique_ptr<T> New()
    {
        std::unique_ptr<T> object;
        if (m_Stack.empty()) {
            object = std::make_unique<T>();
        } else {
            object = std::move(m_Stack.back());
            m_Stack.pop_back();
        }
        if (m_ActionOnGet)
            m_ActionOnGet(*object);
        return object;
    }

    void Delete(std::unique_ptr<T> object)
    {
        if (!object)
            return;
        if (m_ActionOnRelease)
            m_ActionOnRelease(*object);
        if (m_Stack.size() < m_MaxCount)
            m_Stack.push_back(std::move(object));
    }

    size_t GetCurCount() const { return m_Stack.size(); }

private:
    size_t m_MaxCount;
    std::vector<std::unique_ptr<T>> m_Stack;
    Action m_ActionOnRelease;
    Action m_ActionOnGet;
};
