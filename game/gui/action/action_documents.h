// Animations that scripts write as JSON:
//
//     {"Actions": {"in": {"Action": "MoveBy", "Duration": 0.4, "PositionX": 300, "Ease": "EaseBounceOut"},
//                  "out": {"Action": "FadeOut", "Duration": 0.5}, "close": {"Action": "RemoveSelf"},
//                  "all": {"Action": "Sequence", "Tags": ["in", "out", "close"]}},
//      "RunAction": {"Tag": "entrance", "Run": "all"}}
//
// Entries that several documents share are registered once, and named in their "Imports".
#pragma once

#include "game/gui/action/actions.h"

#include <map>
#include <memory>
#include <string>
#include <string_view>

namespace action {

struct ActionData; // one entry

class Serialization : public Singleton<Serialization> {
public:
    // Keeps the document's entries for others. All or none of them.
    Expected<bool> addGlobalAction(std::string_view document);
    // A new action of what the document tells to run.
    Expected<ActionPtr> addAction(std::string_view document) const;

private:
    using Entries = std::map<std::string, std::shared_ptr<const ActionData>, std::less<>>;
    struct Builder;

    Entries _globalActions;
};

} // namespace action
