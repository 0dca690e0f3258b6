#include "portal/cloud/event_text.h"

namespace portal {
namespace {

constexpr auto red = "#FF0000";

List<Text> valuesOf(const CloudPlayerEvent& event, const QString& name)
{
    return event.eventVar ? event.eventVar->value(name) : List<Text>();
}

// Empty values keep their separators.
QString joinedValues(const List<Text>& values, size_t most)
{
    QString text;
    for (size_t i = 0; i < std::min(values.size(), most); ++i)
        text += (i > 0 ? "、" : "") + values[i];
    return text + (values.size() > most ? "......" : "");
}

QString placeText(const List<Text>& values)
{
    return values.size() < 2 ? QString() : "坐标(" + values[0] + "," + values[1] + ")";
}

// The description's words between "$" are text or the names of values. `write` is told each value.
template <class Write>
void eachToken(const CloudPlayerEvent& event, Write write)
{
    for (const QString& token : event.eventDesc.value_or("").split('$')) {
        const bool isName = event.eventVar && event.eventVar->contains(token);
        write(token, isName);
    }
}

std::vector<EventSpan> filled(const CloudPlayerEvent& event, const QString& name, const QString& color)
{
    std::vector<EventSpan> spans{{name}};
    eachToken(event, [&](const QString& token, bool isName) {
        const List<Text> values = valuesOf(event, token);
        const QString text = !isName ? token : token == "location" ? placeText(values) : joinedValues(values, 3);
        if (!text.isEmpty())
            spans.push_back({text, isName && token != "location" ? color : ""});
    });
    return spans;
}

std::vector<EventSpan> alert(const CloudPlayerEvent& event, const QString& name)
{
    QString text = name;
    eachToken(event, [&](const QString& token, bool isName) {
        const List<Text> values = valuesOf(event, token);
        text += !isName               ? token
                : token == "location" ? placeText(values)
                                      : (values.empty() ? QString() : values.front());
    });
    return {{text, red}};
}

std::vector<EventSpan> gains(const CloudPlayerEvent& event, const QString& name, const QString& color)
{
    const List<Text> total = valuesOf(event, "total"), place = valuesOf(event, "location");
    const List<Text> coin = valuesOf(event, "coin"), items = valuesOf(event, "items");
    if (total.empty() && place.empty())
        return {};
    std::vector<EventSpan> spans{{name + "获得"}};
    if (!coin.empty())
        spans.push_back({"金币x" + coin.front(), color});
    if (!items.empty()) {
        if (!coin.empty())
            spans.push_back({"；"});
        spans.push_back({joinedValues(items, items.size()), color});
        if (items.size() > 1 && !total.empty())
            spans.push_back({"等物品共" + total.front() + "件"});
    }
    if (place.size() == 2)
        spans.push_back({"；" + placeText(place)});
    return spans;
}

} // namespace

std::vector<EventSpan> composeEventSpans(const CloudPlayerEvent& event, const QString& color)
{
    enum Type { Template = 1, ById = 2, Plain = 3 };
    enum Id { Alert = 3, Gain = 7, Loot = 8 };
    const QString name = "【" + event.eventName.value_or("") + "】", description = event.eventDesc.value_or("");
    if (description.isEmpty())
        return {};
    switch (event.eventType.value_or(0)) {
    case Plain:
        return {{name + description}};
    case Template:
        return filled(event, name, color);
    case ById:
        if (event.eventId == Num(Alert))
            return alert(event, name);
        if (event.eventId == Num(Gain) || event.eventId == Num(Loot))
            return gains(event, name, color);
        return {};
    default:
        return {};
    }
}

} // namespace portal
