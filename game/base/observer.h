// Whoever wants to be told of something, for as long as it lives. Others may come and go while all are told.
//
//     class MailView : public Observer<MailView> {
//     public:
//         virtual void OnMails() = 0;
//     };
//     MailView::TellAll([](MailView& view) { view.OnMails(); });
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
                std::erase(s_all, nullptr);
        });
        for (size_t i = 0; i < s_all.size(); ++i)
            if (s_all[i])
                call(static_cast<T&>(*s_all[i]));
    }

protected:
    Observer() { s_all.push_back(this); }
    ~Observer()
    {
        if (s_telling == 0) {
            std::erase(s_all, this);
        } else {
            std::ranges::replace(s_all, this, nullptr);
            s_hasGaps = true;
        }
    }

private:
    static inline std::vector<Observer*> s_all; // none where one has left while all are told
    static inline int s_telling = 0;
    static inline bool s_hasGaps = false;
};
