#include "sample/server/portal_features.h"

#include <ctime>

namespace sample {

using nlohmann::json;

std::string TextOf(const json& record, const char* field)
{
    const auto found = record.find(field);
    return found == record.end() || found->is_null() ? ""
           : found->is_string()                      ? found->get<std::string>()
                                                     : found->dump();
}

std::string TimeText(int64_t secondsFromNow, const char* format)
{
    const time_t at = std::time(nullptr) + time_t(secondsFromNow);
    char text[32];
    std::strftime(text, sizeof text, format, std::localtime(&at));
    return text;
}

std::string DayText(int fromToday, const char* format)
{
    const time_t now = std::time(nullptr);
    std::tm day = *std::localtime(&now);
    day.tm_mday += fromToday;
    day.tm_isdst = -1; // that day's own
    std::mktime(&day);
    char text[32];
    std::strftime(text, sizeof text, format, &day);
    return text;
}

std::string PortalCall::Text(const char* argument) const
{
    return TextOf(arguments, argument);
}

int PortalCall::Number(const char* argument, int otherwise) const
{
    const std::string text = Text(argument);
    return text.empty() ? otherwise : std::atoi(text.c_str());
}

bool HasPast(const std::string& user)
{
    return user == "ache" || user == "xiaotang" || user == "laobai";
}

json PortalCall::Past(const char* list) const
{
    return HasPast(user) ? shared[list] : json::array();
}

json RecordsOf(const PortalCall& call, const char* kind, const char* key, const json& atFirst)
{
    json rows = json::array();
    if (call.user.empty())
        return rows;
    if (call.store.Get("seen", call.user, kind).is_null()) {
        call.store.Put("seen", call.user, kind, true);
        for (auto row = atFirst.rbegin(); row != atFirst.rend(); ++row) {
            json own = *row;
            if (own.contains("userName"))
                own["userName"] = call.user;
            call.store.Put(kind, call.user, TextOf(*row, key), own);
        }
    }
    for (const auto& [name, record] : call.store.All(kind, call.user))
        rows.insert(rows.begin(), record);
    return rows;
}

int NewNumber(WorldStore& store, const std::string& kind, int first)
{
    const json last = store.Get("number", "", kind);
    const int next = last.is_null() ? first : last.get<int>() + 1;
    store.Put("number", "", kind, next);
    return next;
}

} // namespace sample
