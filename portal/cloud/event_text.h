// What a cloud device's role lived through, as a line of coloured text.
#pragma once

#include "portal/api/endpoints/cloud.h"

namespace portal {

struct EventSpan {
    QString text;
    QString color = {}; // "" for the line's own
};
// Empty for an event that has nothing to tell.
std::vector<EventSpan> composeEventSpans(const CloudPlayerEvent& event, const QString& color);

} // namespace portal
