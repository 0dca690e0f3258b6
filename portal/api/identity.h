// Who this installation is, as the backend wants to know it with every request and report.
#pragma once

#include "portal/api/model.h"

namespace portal {

// Of the active server list: 0 in the brand's multi-game package, -1 before a list is loaded.
Num currentAgentId();
Num currentGroupId();

// Made anew for each run.
const QString& traceId();

// 3 when the version hall is shown, else 7.
Num appType();

// The sub agent id as a number; none when it isn't one.
std::optional<Num> tidNumber();

// Milliseconds since 1970, which the backend calls "unixtime".
Num unixtime();

// A signature: the MD5 digest in hexadecimal digits.
QString md5Text(const QString& text);

} // namespace portal
