#include "sample/server/portal_lists.h"

#include "sample/server/portal_features.h"

#include <fmt/format.h>

namespace sample {
namespace {

using nlohmann::json;

constexpr size_t kRowsADay = 30;

struct Row {
    std::string number, day, clock;
};

// One of `count` rows. Today has all of them, one after the other.
Row DescribeRow(size_t index, size_t count, int day)
{
    constexpr size_t kFirstMinute = 8 * 60, kMinutesOpen = 15 * 60;
    const size_t rowsADay = day == 0 ? count : kRowsADay;
    const size_t minute = kFirstMinute + index % rowsADay * kMinutesOpen / rowsADay;
    return {std::to_string(index + 1), DayText(day * int(1 + index / kRowsADay)),
            fmt::format("{:02}:{:02}:00", minute / 60, minute % 60)};
}

void Fill(json& value, const Row& row)
{
    if (value.is_structured()) {
        for (json& inner : value)
            Fill(inner, row);
        return;
    }
    if (!value.is_string())
        return;
    std::string& text = value.get_ref<std::string&>();
    const std::pair<std::string_view, const std::string&> words[]{
        {"{n}", row.number}, {"{day}", row.day}, {"{clock}", row.clock}};
    for (const auto& [word, with] : words)
        for (size_t at = 0; (at = text.find(word, at)) != text.npos; at += with.size())
            text.replace(at, word.size(), with);
    if (text.starts_with('#'))
        value = std::stoll(text.substr(1));
}

} // namespace

bool IsLongList(const json& entity)
{
    return entity.is_object() && entity.contains("rows") && entity.contains("like");
}

size_t CountRows(const json& list)
{
    return list.is_array() ? list.size() : list["rows"].get<size_t>();
}

json RowsOf(const json& list, size_t from, size_t to, int day)
{
    const json& like = list.is_array() ? list : list["like"];
    json rows = json::array();
    for (size_t index = from; index < std::min(to, CountRows(list)); ++index) {
        json& row = rows.emplace_back(like[index % like.size()]);
        Fill(row, DescribeRow(index, CountRows(list), day));
    }
    return rows;
}

} // namespace sample
