// Long steps of the game: coroutines that the engine resumes frame by frame on the main thread.
//
//     Routine FadeOut(Ref<Lamp> lamp)
//     {
//         while (lamp && lamp->Light() > 0) {
//             lamp->Dim();
//             co_await NextFrame();
//         }
//         co_await Seconds(0.5);
//         co_await lamp->Smoke();    // another routine: its first step runs at once, and this one goes on in the
//     }                              // same frame in which it ends. What it throws arrives here.
//
//     lamp->StartRoutine(FadeOut(lamp));
//
// Take parameters by value. What is awaited gets only names, literals and plain calls as arguments: g++ 12 miscompiles
// braces, ?: and lambdas there without a word.
#pragma once

#include <coroutine>
#include <cstdint>
#include <exception>
#include <type_traits>
#include <utility>

namespace engine {

struct NextFrame {};  // goes on in the next frame, after all behaviours had theirs
struct EndOfFrame {}; // goes on when this frame (or, called from there, the next) is drawn
struct Seconds {      // of game time
    explicit Seconds(double span) : span(span) {}
    double span;
};
struct RealSeconds { // of real time, whatever the time scale is
    explicit RealSeconds(double span) : span(span) {}
    double span;
};
// Asks once a frame, the first time at once.
template <class Condition>
struct Until {
    explicit Until(Condition condition) : condition(std::move(condition)) {}
    Condition condition;
};
template <class Condition>
struct While {
    explicit While(Condition condition) : condition(std::move(condition)) {}
    Condition condition;
};
// Waits for anything that answers IsDone(): a pointer to a request, say.
template <class Request>
auto Done(Request request)
{
    auto done = [request = std::move(request)] { return request->IsDone(); };
    return Until<decltype(done)>(std::move(done));
}

class [[nodiscard]] Routine {
public:
    struct promise_type;
    using Handle = std::coroutine_handle<promise_type>;

    struct Wait {
        enum Kind { None, Frame, FrameEnd, GameTime, RealTime, Condition, Child } kind = None;
        double until = 0;
        bool (*isOver)(void* context) = nullptr;
        void* context = nullptr;
        Handle child;
    };

    struct promise_type {
        Wait wait;
        Handle parent;
        std::exception_ptr error;

        Routine get_return_object() { return Routine(Handle::from_promise(*this)); }
        std::suspend_always initial_suspend() noexcept { return {}; }
        std::suspend_always final_suspend() noexcept { return {}; }
        void return_void() {}
        void unhandled_exception() { error = std::current_exception(); }

        std::suspend_always await_transform(NextFrame)
        {
            wait.kind = Wait::Frame;
            return {};
        }
        std::suspend_always await_transform(EndOfFrame)
        {
            wait.kind = Wait::FrameEnd;
            return {};
        }
        std::suspend_always await_transform(Seconds time);
        std::suspend_always await_transform(RealSeconds time);

        template <class Condition, bool OverWhen>
        struct Asking {
            Condition condition;
            bool await_ready() { return bool(condition()) == OverWhen; }
            void await_suspend(Handle self)
            {
                Wait& wait = self.promise().wait;
                wait.kind = Wait::Condition;
                wait.context = this;
                wait.isOver = [](void* asking) { return static_cast<Asking*>(asking)->await_ready(); };
            }
            void await_resume() {}
        };
        template <class Condition>
        auto await_transform(Until<Condition> until)
        {
            return Asking<Condition, true>{std::move(until.condition)};
        }
        template <class Condition>
        auto await_transform(While<Condition> until)
        {
            return Asking<Condition, false>{std::move(until.condition)};
        }

        // A template, since a routine isn't complete yet here.
        template <class Child>
        struct Joining {
            Child child;
            bool await_ready() { return !child.m_handle; }
            void await_suspend(Handle self)
            {
                self.promise().wait.kind = Wait::Child;
                self.promise().wait.child = child.m_handle;
                child.m_handle.promise().parent = self;
            }
            void await_resume()
            {
                if (child.m_handle && child.m_handle.promise().error)
                    std::rethrow_exception(child.m_handle.promise().error);
            }
        };
        Joining<Routine> await_transform(Routine child) { return {std::move(child)}; }
    };

    Routine() = default;
    Routine(Routine&& other) noexcept : m_handle(std::exchange(other.m_handle, nullptr)) {}
    Routine& operator=(Routine&& other) noexcept
    {
        std::swap(m_handle, other.m_handle);
        return *this;
    }
    ~Routine()
    {
        if (m_handle)
            m_handle.destroy();
    }

private:
    friend class Routines;
    explicit Routine(Handle handle) : m_handle(handle) {}

    Handle m_handle;
};

// Names a started routine; 0 is none. Never used again.
using RoutineId = uint64_t;

} // namespace engine
