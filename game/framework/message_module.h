// The bus: numbered messages between parts that don't know each other. Main thread only.
//
//     Modules::Message()->Register(FM::Connected, {this, &NetManager::OnConnected});
//     Modules::Message()->Send(FM::NoNet, reason, code);       // delivered in the next frame
#pragma once

#include "game/base/delegate.h"
#include "game/base/value.h"
#include "game/framework/modules.h"

#include <deque>
#include <map>
#include <memory>
#include <string>
#include <type_traits>
#include <utility>
#include <vector>

enum class FM : int { None, Connected, Disconnected, NoNet, Fault, TickError, TickRecovery, Count = 999999 };
enum class NOTIFY : int {
    AccountInputCompleted = 20000,
    LoginSuccess,
    BackToSelectServer,
    GetRoleListSuccess,
    EnterGame
};

class BaseMessage {
public:
    BaseMessage(int id, std::vector<Value> args = {}) : m_id(id), m_arguments(std::move(args)) {}

    int ID() const { return m_id; }
    size_t Count() const { return m_arguments.size(); }
    // None beyond the last.
    Value Get(size_t index) const { return index < m_arguments.size() ? m_arguments[index] : Value(); }
    // Converted; the empty value when it is missing or can't be converted, which is logged.
    template <class T>
    T Get(size_t index) const
    {
        try {
            return index < m_arguments.size() && !m_arguments[index].IsNone() ? m_arguments[index].As<T>() : T{};
        } catch (const std::bad_cast& error) {
            LogBadArgument(index, error);
            return T{};
        }
    }
    std::string ToString() const;

private:
    void LogBadArgument(size_t index, const std::exception& error) const;
    int m_id;
    std::vector<Value> m_arguments;
};

template <class T>
concept MessageId = std::is_enum_v<T> || std::is_same_v<T, int>;

class MessageModule : public Module {
public:
    using OnMessage = Delegate<void(const BaseMessage&)>;

    ModuleType Type() const override { return ModuleType::MessageModule; }

    // A handler registered twice is called twice. Handlers may register and unregister anyone while a message is
    // delivered; one that is gone isn't called any more. What a handler throws is logged.
    template <MessageId Id>
    void Register(Id id, OnMessage call)
    {
        Add(int(id), std::move(call));
    }
    template <MessageId Id>
    void UnRegister(Id id, const OnMessage& call)
    {
        Remove(int(id), call);
    }
    // Also when all its handlers have gone again.
    template <MessageId Id>
    bool IsRegister(Id id) const
    {
        return m_receivers.contains(int(id));
    }

    // Delivered in the next frame, in the order sent. A message for an id that nobody ever registered is dropped.
    template <MessageId Id, class... Args>
    void Send(Id id, Args&&... args)
    {
        Send(BaseMessage(int(id), {Value(std::forward<Args>(args))...}));
    }
    void Send(BaseMessage message);
    // Delivered before it returns, also while the bus is paused.
    template <MessageId Id, class... Args>
    void SendImmediate(Id id, Args&&... args)
    {
        SendImmediate(BaseMessage(int(id), {Value(std::forward<Args>(args))...}));
    }
    void SendImmediate(const BaseMessage& message) { Deliver(message); }

    // `block` only marks the bus as paused; without it new messages are dropped too. What waits is always delivered.
    void Pause(bool block) { m_PauseMask = block ? Marked : Refusing; }
    void Resume() { m_PauseMask = Open; }
    bool IsPause() const { return m_PauseMask != Open; }
    void ClearWaitingWork() { m_waiting.clear(); }

protected:
    bool OnInitialization() override;
    engine::Routine OnStart() override;
    void OnReset() override;

private:
    enum { Refusing = 0, Open = 1, Marked = 2 };
    struct Receiver {
        OnMessage call;
        bool isGone = false;
    };

    void Add(int id, OnMessage call);
    void Remove(int id, const OnMessage& call);
    void Deliver(const BaseMessage& message);
    engine::Routine OnAssign();

    int m_PauseMask = Open;
    std::deque<BaseMessage> m_waiting;
    std::map<int, std::vector<std::shared_ptr<Receiver>>> m_receivers;
};
