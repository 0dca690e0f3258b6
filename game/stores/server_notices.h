// Notices of the servers that a window shows, for whoever hears them first.
#pragma once

#include "game/base/door.h"

#include <string>

namespace protocol {
struct CaptchaReq;
}

struct ServerNotices {
    // Which great monsters of the map are dead, and for how long. JSON.
    static inline Door<void(const std::string& json)> BossList{"the dead monsters on the big map"};
    // Only a person can answer it.
    static inline Door<void(const protocol::CaptchaReq& question)> AskPicture{"questions with a picture"};
    // A form of the security lock: its window by name, and what became of what it sent; empty is well.
    static inline Door<void(const std::string& form)> ShowLock{"the security lock"};
    static inline Door<void(const std::string& form, const std::string& result)> AnswerLock{"the security lock"};
};
