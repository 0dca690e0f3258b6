#include "common/leftovers.h"

#include "common/stop.h"
#include "common/text.h"

#include <cerrno>
#include <filesystem>
#include <optional>
#include <string_view>

#include <signal.h>

namespace common {
namespace {

// The process that writes "river.dz.new-4711-3" or "river.enc.tmp-4711".
std::optional<pid_t> WriterOf(std::string_view name)
{
    for (const std::string_view mark : {".new-", ".tmp-"})
        if (const size_t at = name.rfind(mark); at != name.npos) {
            const std::string_view number = name.substr(at + mark.size());
            return WholeNumber<pid_t>(number.substr(0, number.find('-')));
        }
    return {};
}

} // namespace

int RemoveLeftovers(const std::string& folder)
{
    namespace fs = std::filesystem;
    int removed = 0;
    std::error_code error;
    for (fs::recursive_directory_iterator entry(folder, fs::directory_options::skip_permission_denied, error), end;
         !error && entry != end; entry.increment(error)) {
        GoOnOrThrow();
        const std::optional<pid_t> writer = WriterOf(entry->path().filename().native());
        std::error_code ignored;
        if (writer && *writer > 0 && kill(*writer, 0) != 0 && errno == ESRCH && entry->is_regular_file(ignored))
            removed += fs::remove(entry->path(), ignored);
    }
    return removed;
}

} // namespace common
