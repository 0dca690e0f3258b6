#include "common/text.h"

#include <algorithm>

namespace common {

std::vector<std::string_view> Split(std::string_view text, char separator)
{
    std::vector<std::string_view> pieces;
    for (;;) {
        const size_t end = std::min(text.find(separator), text.size());
        pieces.push_back(text.substr(0, end));
        if (end == text.size())
            return pieces;
        text.remove_prefix(end + 1);
    }
}

std::string FillText(std::string_view text, std::initializer_list<Shown> values)
{
    std::string filled;
    while (!text.empty()) {
        const size_t open = std::min(text.find('{'), text.size());
        filled += text.substr(0, open);
        text.remove_prefix(open);
        const size_t close = text.find('}');
        const std::optional<size_t> place =
            close == text.npos ? std::nullopt : WholeNumber<size_t>(text.substr(1, close - 1));
        if (place && *place < values.size()) {
            filled += values.begin()[*place].text;
            text.remove_prefix(close + 1);
        } else if (!text.empty()) {
            filled += text.front();
            text.remove_prefix(1);
        }
    }
    return filled;
}

} // namespace common
