// The bridge between the main thread and the workers.
//
//     auto list = Executors::RunAsync([] { return ReadList(); });           // on a worker
//     Executors::RunOnMainThread([] { ShowList(); });                       // from a worker: in the next fixed step
//     auto body = Executors::RunOnCoroutine<std::string>(Download(url));    // a routine that completes a result
//
// When the program ends, work that waits and workers that wait for a result get DisposedError, and the workers are
// joined: long work on a worker calls common::GoOnOrThrow() between its blocks.
#pragma once

#include "engine/core/routine.h"
#include "game/base/async_result.h"

#include <concepts>
#include <functional>
#include <memory>
#include <type_traits>
#include <utility>

class Executors {
public:
    // Done by the root of the game, on the main thread; calls before that only queue.
    static void Create();
    // Done when the program quits.
    static void Destroy();
    static bool IsDisposed();
    static bool IsMainThread();

    // At once on the main thread, else in its next fixed step. With `waitForExecution` the caller blocks until then and
    // gets what the action throws.
    static void RunOnMainThread(std::function<void()> action, bool waitForExecution = false);
    static void RunOnMainThread(std::function<void()> action, const AsyncResult<>::Ptr& promise);
    template <class T, class Function>
        requires std::convertible_to<std::invoke_result_t<Function>, T>
    static T RunOnMainThread(Function function);

    // On a worker. What the function throws becomes the result's error.
    template <std::invocable Function>
    static auto RunAsync(Function function);
    // The function gets the result and completes it itself; if it doesn't, the empty value does.
    template <class T, class P = void, std::invocable<AsyncResult<T, P>&> Function>
    static typename AsyncResult<T, P>::Ptr RunAsync(Function function);
    // What the action throws is logged.
    static void RunAsyncNoReturn(std::function<void()> action);

    // Routines that live as long as the game. From any thread; the first step runs at once on the main thread.
    static void RunOnCoroutineNoReturn(engine::Routine routine);
    static engine::RoutineId RunOnCoroutineReturn(engine::Routine routine); // a worker blocks until it is started
    static void StopCoroutine(engine::RoutineId id);
    // The result is complete when the routine ends, failed when it throws; cancelling it stops the routine.
    static AsyncResult<>::Ptr RunOnCoroutine(engine::Routine routine);
    // `make` gets the result and answers the routine that completes it. One that ends without a value fails it.
    template <class T, class P = void, class Make>
        requires std::is_invocable_r_v<engine::Routine, Make, typename AsyncResult<T, P>::Ptr>
    static typename AsyncResult<T, P>::Ptr RunOnCoroutine(Make make);

private:
    // `refuse` is called instead when the program ends first.
    static void Queue(std::function<void()> run, std::function<void(std::exception_ptr)> refuse);
    static void Work(std::function<void()> run, std::function<void(std::exception_ptr)> refuse);
    static void Drive(engine::Routine routine, std::shared_ptr<IAsyncResult> promise, std::function<void()> atEnd);
};

template <class T, class Function>
    requires std::convertible_to<std::invoke_result_t<Function>, T>
T Executors::RunOnMainThread(Function function)
{
    if (IsMainThread())
        return function();
    auto promise = std::make_shared<AsyncResult<T>>();
    Queue(
        [promise, function = std::move(function)]() mutable {
            try {
                promise->SetResult(function());
            } catch (...) {
                promise->SetException(std::current_exception());
            }
        },
        [promise](std::exception_ptr error) { promise->SetException(std::move(error)); });
    return promise->WaitForResult();
}

template <std::invocable Function>
auto Executors::RunAsync(Function function)
{
    using T = std::invoke_result_t<Function>;
    auto promise = std::make_shared<AsyncResult<T>>();
    Work(
        [promise, function = std::move(function)]() mutable {
            try {
                if constexpr (std::is_void_v<T>) {
                    function();
                    promise->SetResult();
                } else {
                    promise->SetResult(function());
                }
            } catch (...) {
                promise->SetException(std::current_exception());
            }
        },
        [promise](std::exception_ptr error) { promise->SetException(std::move(error)); });
    return promise;
}

template <class T, class P, std::invocable<AsyncResult<T, P>&> Function>
typename AsyncResult<T, P>::Ptr Executors::RunAsync(Function function)
{
    auto promise = std::make_shared<AsyncResult<T, P>>();
    Work(
        [promise, function = std::move(function)]() mutable {
            try {
                function(*promise);
                promise->SetResult();
            } catch (...) {
                promise->SetException(std::current_exception());
            }
        },
        [promise](std::exception_ptr error) { promise->SetException(std::move(error)); });
    return promise;
}

template <class T, class P, class Make>
    requires std::is_invocable_r_v<engine::Routine, Make, typename AsyncResult<T, P>::Ptr>
typename AsyncResult<T, P>::Ptr Executors::RunOnCoroutine(Make make)
{
    auto promise = std::make_shared<AsyncResult<T, P>>(true);
    Drive(make(promise), promise, [promise = promise.get()] {
        if constexpr (std::is_void_v<T>)
            promise->SetResult();
        else
            promise->SetException("No value given the Result");
    });
    return promise;
}
