// Long lists of the sample backend. answers.json says how long one is and what its rows are like:
//
//     "games": {"rows": 64, "like": [{"id": "#10{n}", "name": "浮灯 {n} 区", "start": "{day} {clock}"}, …]}
//
// Rows take turns in being like one of those. {n} is a row's number from 1, {day} and {clock} a time that fits the
// list; a text with "#" in front becomes a number.
#pragma once

#include "common/json.h"

namespace sample {

bool IsLongList(const nlohmann::json& entity);

// Of a list of either kind.
size_t CountRows(const nlohmann::json& list);
// Rows `from` to `to`, or as many of them as there are. `day` 0 puts them all on today, 1 on the days to come, -1 on
// those gone.
nlohmann::json RowsOf(const nlohmann::json& list, size_t from, size_t to, int day);

} // namespace sample
