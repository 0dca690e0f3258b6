#include "common/json_depth.h"

bool common::NestsTooDeep(std::string_view json)
{
    constexpr int kDeepest = 200;
    int level = 0;
    bool isQuoted = false;
    for (size_t at = 0; at < json.size(); ++at) {
        const char c = json[at];
        if (isQuoted && c == '\\')
            ++at;
        else if (c == '"')
            isQuoted = !isQuoted;
        else if (!isQuoted && (c == '[' || c == '{') && ++level > kDeepest)
            return true;
        else if (!isQuoted && (c == ']' || c == '}'))
            --level;
    }
    return false;
}
