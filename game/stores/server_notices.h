// Notices of the servers that a window shows, for whoever hears them first.
#pragma once

#include "game/base/door.h"
#include "game/base/observer.h"

#include <string>

namespace protocol {
struct CaptchaReq;
}

// Whoever shows which great monsters of the map are dead, and for how long.
class BossView : public Observer<BossView> {
public:
    virtual ~BossView() = default;
    virtual void OnBossList(const std::string& json) = 0;
};

struct ServerNotices {
    // Only a person can answer it.
    static inline Door<void(const protocol::CaptchaReq& question)> AskPicture{"questions with a picture"};
    // A form of the security lock: its window by name, and what became of what it sent; empty is well.
    static inline Door<void(const std::string& form)> ShowLock{"the security lock"};
    static inline Door<void(const std::string& form, const std::string& result)> AnswerLock{"the security lock"};
};
