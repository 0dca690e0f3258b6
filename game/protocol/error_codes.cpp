/*
 * Turns an error code into its text by a binary search in a table built at compile time from
 * error_codes.inc, the same list that gives the enum its names.
 */
#include "game/protocol/error_codes.h"

#include <algorithm>
#include <iterator>

namespace protocol {
namespace {

struct Entry {
    int32_t code;
    std::string_view text;
};

constexpr Entry kEntries[] = {
#define ERROR_CODE(name, number, text) {number, text},
#include "game/protocol/error_codes.inc"
#undef ERROR_CODE
};
// GetErrDesc searches by halves and would miss entries in an unsorted list, so the build stops
// instead.
static_assert(std::is_sorted(std::begin(kEntries), std::end(kEntries),
                             [](const Entry& one, const Entry& other) { return one.code < other.code; }));

} // namespace

std::string_view CErrInfo::GetErrDesc(int32_t code)
{
    const auto found = std::lower_bound(std::begin(kEntries), std::end(kEntries), code,
                                        [](const Entry& entry, int32_t wanted) { return entry.code < wanted; });
    return found != std::end(kEntries) && found->code == code ? found->text : std::string_view();
}

} // namespace protocol
