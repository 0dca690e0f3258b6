// A callable that can be found again: two delegates are equal when they call the same method of the same object, or
// the same function, or when one is a copy of the other.
//
//     bus.Register(FM::Connected, {this, &NetManager::OnConnected});
//     bus.UnRegister(FM::Connected, {this, &NetManager::OnConnected});
#pragma once

#include <array>
#include <atomic>
#include <concepts>
#include <cstdint>
#include <cstring>
#include <functional>
#include <type_traits>
#include <typeinfo>
#include <utility>

template <class Signature>
class Delegate;

template <class Result, class... Args>
class Delegate<Result(Args...)> {
public:
    Delegate() = default;

    // Takes nothing from the heap: those who wait for something are made in every fight.
    template <class Object, class Method>
        requires std::is_member_function_pointer_v<Method>
    Delegate(Object* object, Method method)
        : m_callMethod(&CallMethod<Object, Method>), m_type(&typeid(Method)), m_object(object)
    {
        static_assert(sizeof method <= sizeof m_method);
        std::memcpy(m_method.data(), &method, sizeof method);
    }

    template <class Function>
        requires(!std::same_as<std::remove_cvref_t<Function>, Delegate> &&
                 std::is_invocable_r_v<Result, Function&, Args...>)
    Delegate(Function function) : m_call(std::move(function)), m_type(&typeid(Function))
    {
        static std::atomic<uintptr_t> last = 0;
        if constexpr (std::is_pointer_v<Function>)
            m_method[0] = reinterpret_cast<uintptr_t>(function);
        else
            m_method[0] = ++last;
    }

    explicit operator bool() const { return m_callMethod || m_call; }
    Result operator()(Args... args) const
    {
        return m_callMethod ? m_callMethod(*this, std::forward<Args>(args)...) : m_call(std::forward<Args>(args)...);
    }

    friend bool operator==(const Delegate& a, const Delegate& b)
    {
        if (!a.m_type || !b.m_type)
            return a.m_type == b.m_type;
        return a.m_object == b.m_object && a.m_method == b.m_method && *a.m_type == *b.m_type;
    }

private:
    template <class Object, class Method>
    static Result CallMethod(const Delegate& self, Args... args)
    {
        Method method;
        std::memcpy(&method, self.m_method.data(), sizeof method);
        auto* const object = static_cast<Object*>(const_cast<void*>(self.m_object));
        return (object->*method)(std::forward<Args>(args)...);
    }

    Result (*m_callMethod)(const Delegate& self, Args... args) = nullptr;
    std::function<Result(Args...)> m_call; // of all else
    const std::type_info* m_type = nullptr;
    const void* m_object = nullptr;
    std::array<uintptr_t, 2> m_method{};
};
