// Whoever wants to be told of something, for as long as it lives. Others may come and go while all are told.
//
//     class MailView : public Observer<MailView> {
//     public:
//         virtual void OnMails() = 0;
//     };
//     MailView::TellAll([](MailView& view) { view.OnMails(); });
//
// What must happen while no window is open, an object in its source does, which lives as long as the process.
//
// Main thread only.
#pragma once

#include "game/base/scope_guard.h"

#include <algorithm>
#include <utility>
#include <vector>

template <class T>
class Observer {
public:
    Observer(const Observer&) = delete;
    Observer& operator=(const Observer&) = delete;

    template <class Call>
    static void TellAll(Call call)
    {
        ++s_telling;
        const ScopeGuard end([] {
            if (--s_telling == 0 && std::exchange(s_hasGaps, false))
                std::erase(Observers(), nullptr);
        });
        for (size_t i = 0; i < Observers().size(); ++i)
            if (Observer* const one = Observers()[i])
                call(static_cast<T&>(*one));
    }

protected:
    Observer() { Observers().push_back(this); }
    ~Observer()
    {
        if (s_telling == 0) {
            std::erase(Observers(), this);
        } else {
            std::ranges::replace(Observers(), this, nullptr);
            s_hasGaps = true;
        }
    }

private:
    // None where one has left while all are told. Lives as long as the process, since some observers do.
    static std::vector<Observer*>& Observers()
    {
        static auto& all = *new std::vector<Observer*>;
        return all;
    }
    static inline int s_telling = 0;
    static inline bool s_hasGaps = false;
};
