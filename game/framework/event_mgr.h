// Handlers by event id, called in the order of their priority. Each node of the update tree is one, with int ids.
#pragma once

#include "game/base/delegate.h"

#include <algorithm>
#include <any>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <typeinfo>
#include <vector>

// The arguments of one event. They live as long as the call.
class IArg {
public:
    virtual ~IArg() = default;
    virtual int count() const = 0;
    // The empty value for another type or another index.
    template <class T>
    T Get(int index) const
    {
        const void* value = Find(index, typeid(T));
        return value ? *static_cast<const T*>(value) : T{};
    }

private:
    virtual const void* Find(int index, const std::type_info& type) const = 0;
};

class Arg0 final : public IArg {
public:
    int count() const override { return 0; }

private:
    const void* Find(int, const std::type_info&) const override { return nullptr; }
};

template <class T>
class Arg1 final : public IArg {
public:
    explicit Arg1(T value) : a1(std::move(value)) {}
    int count() const override { return 1; }
    T a1;

private:
    const void* Find(int index, const std::type_info& type) const override
    {
        return index == 0 && type == typeid(T) ? &a1 : nullptr;
    }
};

template <class K>
class EventMgr {
public:
    using EventFunc = Delegate<bool(const IArg&)>;

    // Has either a handler or the name of a script function, which whoever runs scripts asks for.
    struct Event {
        std::string tag;
        EventFunc func;
        std::string luaFunc;
        int priority = 0; // lower first
        bool Call(const IArg& arg) const { return func && func(arg); }
    };

    EventMgr() = default;
    virtual ~EventMgr() = default;

    // Replaces the id's earlier entry with the same tag; without a tag, the one with the same handler or script.
    void AddEvent(const K& eventID, EventFunc func, std::string_view tag = {}, int priority = 0)
    {
        AddEvent(eventID, Event{std::string(tag), std::move(func), {}, priority});
    }
    void AddLuaEvent(const K& eventID, std::string_view luaFunc, std::string_view tag = {}, int priority = 0)
    {
        AddEvent(eventID, Event{std::string(tag), {}, std::string(luaFunc), priority});
    }
    void AddEvent(const K& eventID, Event event);

    bool RemoveEventByTag(const K& eventID, std::string_view tag)
    {
        return RemoveFirst(eventID, [&](const Event& event) { return event.tag == tag; });
    }
    bool RemoveEvent(const K& eventID, const EventFunc& func)
    {
        return RemoveFirst(eventID, [&](const Event& event) { return event.func == func; });
    }
    bool RemoveLuaEvent(const K& eventID, std::string_view luaFunc)
    {
        return RemoveFirst(eventID, [&](const Event& event) { return event.luaFunc == luaFunc; });
    }
    bool RemoveEvent(const K& eventID) { return m_events && m_events->erase(eventID) > 0; }
    bool HasEvent(const K& eventID) const
    {
        const List* list = Find(eventID);
        return list && !list->empty();
    }
    // The first script function of the id; empty when there is none.
    std::string GetLuaEvent(const K& eventID) const
    {
        if (const List* list = Find(eventID))
            for (const auto& event : *list)
                if (!event->luaFunc.empty())
                    return event->luaFunc;
        return {};
    }
    void ClearEvents() { m_events.reset(); }

    // Calls every handler, whatever the others answer; true when one answered true. Handlers may add and remove: the
    // walk goes on at the next place of the changed list.
    virtual bool OnEventImpl(const K& eventID, const IArg& arg)
    {
        bool any = false;
        for (size_t i = 0;; ++i) {
            const List* list = Find(eventID);
            if (!list || i >= list->size())
                return any;
            const std::shared_ptr<const Event> event = (*list)[i];
            any |= event->Call(arg);
        }
    }
    template <class T>
    bool OnEvent(const K& eventID, T value)
    {
        return HasEvent(eventID) && OnEventImpl(eventID, Arg1<T>(std::move(value)));
    }

private:
    using List = std::vector<std::shared_ptr<const Event>>;

    const List* Find(const K& eventID) const
    {
        if (!m_events)
            return nullptr;
        const auto found = m_events->find(eventID);
        return found == m_events->end() ? nullptr : &found->second;
    }
    template <class Test>
    bool RemoveFirst(const K& eventID, const Test& test)
    {
        List* list = const_cast<List*>(Find(eventID));
        if (!list)
            return false;
        const auto found = std::find_if(list->begin(), list->end(), [&](const auto& event) { return test(*event); });
        if (found == list->end())
            return false;
        list->erase(found);
        return true;
    }

    std::unique_ptr<std::map<K, List>> m_events; // none until the first handler comes: most nodes never have one
};

template <class K>
void EventMgr<K>::AddEvent(const K& eventID, Event event)
{
    if (!event.tag.empty())
        RemoveEventByTag(eventID, event.tag);
    else if (event.func)
        RemoveEvent(eventID, event.func);
    else
        RemoveLuaEvent(eventID, event.luaFunc);

    if (!m_events)
        m_events = std::make_unique<std::map<K, List>>();
    List& list = (*m_events)[eventID];
    const auto after = std::upper_bound(list.begin(), list.end(), event.priority,
                                        [](int priority, const auto& other) { return priority < other->priority; });
    list.insert(after, std::make_shared<const Event>(std::move(event)));
}
