// Tells of something won: a mission that was joined, a reward that was received.
#pragma once

#include "portal/app/views/dialogs.h"

namespace portal {

struct TaskResult {
    QString title, subtitle; // on the picture
    QString text;
    QString detail = {};
    QString left = "我知道了", right = "去使用";
    bool closes = false; // also by a tap outside, or the cross below it
};
// Main is the left button, Second the right one.
Task<Choice> showTaskResult(TaskResult result);

} // namespace portal
