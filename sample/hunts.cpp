#include "sample/hunts.h"

#include <fmt/format.h>

#include <algorithm>
#include <stdexcept>

namespace sample {

std::string WithPlacesOfHunts(std::string text)
{
    constexpr std::string_view kMark = ",HUNT:";
    for (size_t at = 0; (at = text.find(kMark, at)) != text.npos;) {
        const size_t begin = at + kMark.size(), end = std::min(text.find_first_of("&>,", begin), text.size());
        const std::string name = text.substr(begin, end - begin);
        const auto hunt =
            std::ranges::find(kHunts, name, [](const HuntingGround& one) { return std::string_view(one.name); });
        if (hunt == std::end(kHunts))
            throw std::runtime_error("a task leads to the hunt " + name + ", which isn't there");
        text.replace(at, end - at, fmt::format(",MAP:{},POSX:{},POSY:{}", hunt->map, hunt->begin.x, hunt->begin.y));
    }
    return text;
}

std::string HuntsAsScript()
{
    std::string script = "Hunts = {\n";
    for (const HuntingGround& hunt : kHunts)
        script += fmt::format("    {{ map = \"{}\", x = {}, y = {}, level = {} }},\n", hunt.map, hunt.begin.x,
                              hunt.begin.y, hunt.level == HuntingGround::kNobody ? "nil" : std::to_string(hunt.level));
    return script + "}\n";
}

} // namespace sample
