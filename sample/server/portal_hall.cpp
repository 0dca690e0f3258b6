// The hall of games: what a search finds, and the advert or version that a card opens.
#include "sample/server/portal_features.h"
#include "sample/server/portal_lists.h"

#include <cstring>
#include <set>

namespace sample {
namespace {

using nlohmann::json;

bool Contains(const json& value, const std::string& word)
{
    if (value.is_string())
        return value.get_ref<const std::string&>().find(word) != std::string::npos;
    return value.is_structured() &&
           std::ranges::any_of(value, [&](const json& inner) { return Contains(inner, word); });
}

// What cards show as their name, and the labels that they bear.
struct Fields {
    std::vector<const char*> names, labels;
};
const Fields kGames{{"groupName", "gameName"}, {"verTypes"}};
const Fields kVersions{{"versionName"}, {"labelName", "customLabels"}};

std::string NameOf(const json& row, const Fields& fields)
{
    std::string name;
    for (const char* field : fields.names)
        name += TextOf(row, field);
    return name;
}

// Long lists repeat their rows; a search finds each once.
json Found(const PortalCall& call, const Fields& fields, const char* argument)
{
    constexpr int kLabel = 2;
    const std::string word = call.Text(argument);
    std::set<std::string> known;
    json found = json::array();
    for (const json& row : call.rows) {
        const auto isMeant = [&](const char* field) { return row.contains(field) && Contains(row[field], word); };
        if (std::ranges::any_of(call.Number("type") == kLabel ? fields.labels : fields.names, isMeant) &&
            known.insert(NameOf(row, fields)).second)
            found.push_back(row);
    }
    return found;
}

json FindGames(const PortalCall& call)
{
    return Found(call, kGames, "searchName");
}

json FindVersions(const PortalCall& call)
{
    return Found(call, kVersions, "search");
}

std::vector<std::string> Suggested(const PortalCall& call, const char* list, const char* field)
{
    std::vector<std::string> names;
    for (const json& row : call.shared[list]["like"])
        if (const std::string name = TextOf(row, field);
            name.find(call.Text("searchName")) != name.npos && std::ranges::find(names, name) == names.end())
            names.push_back(name);
    return names;
}

json Suggest(const PortalCall& call)
{
    enum { Server = 1, Version };
    json found = json::array();
    for (const std::string& name : Suggested(call, "games", "gameName"))
        found.push_back({{"search", name}, {"type", Server}, {"searchDesc", name}});
    for (const std::string& name : Suggested(call, "versions", "versionName"))
        found.push_back({{"search", name}, {"type", Version}, {"searchDesc", name}});
    return found;
}

json SuggestZones(const PortalCall& call)
{
    return Suggested(call, "games", "groupName");
}

// The row with that id in a long list; null for none.
json RowWithId(const json& list, int id)
{
    for (const json& row : RowsOf(list, 0, CountRows(list), 0))
        if (row["id"] == id)
            return row;
    return nullptr;
}

json Advert(const PortalCall& call)
{
    json advert = call.rows;
    const json game = RowWithId(call.shared["games"], call.Number("advertId", call.Number("id")));
    if (!game.is_null())
        advert.update({{"id", game["id"]},
                       {"agentId", game["agentId"]},
                       {"agentName", game["groupName"]},
                       {"groupId", game["groupId"]},
                       {"groupName", game["groupName"]},
                       {"gameServerId", game["gameId"]},
                       {"gameServerName", game["gameName"]},
                       {"iconUrl", game["iconUrl"]},
                       {"gameInfoTypeId", game["gameInfoTypeId"]}});
    return advert;
}

// What the page of a version has and no list tells: null when nobody wrote it.
json PageOf(const PortalCall& call, const char* field, const json& value)
{
    for (const json& page : call.shared["editions"])
        if (page[field] == value)
            return page;
    return nullptr;
}

json Edition(const PortalCall& call)
{
    json edition = call.rows;
    const json version = VersionWithId(call, call.Number("id"));
    if (version.is_null())
        return edition;
    for (const char* field : {"id", "versionName", "sourceId", "sourceName", "overallScore", "gamerScore",
                              "versionIntroduce", "gameInfoTypeId", "shelfTime"})
        edition[field] = version[field];
    edition["screenshots"][0]["url"] = version["screenshot"];
    if (const json page = PageOf(call, "sourceId", version["sourceId"]); !page.is_null()) {
        edition["versionStrategy"] = page["versionStrategy"];
        edition["richTextStrategy"] = "";
        edition["servers"] = edition["recentLyServers"] = page["servers"];
    }
    return edition;
}

// The same version as a page of its group.
json Template(const PortalCall& call)
{
    json shown = call.rows;
    const json page = PageOf(call, "editionId", call.Number("editionId"));
    for (const json& version : call.shared["versions"]["like"]) {
        if (page.is_null() || version["sourceId"] != page["sourceId"])
            continue;
        const std::string name = version["versionName"];
        shown["templateName"] = name.substr(name.find("·") + std::strlen("·"));
        shown["advertSynopsis"] = version["versionIntroduce"];
        shown["screenshots"][0]["url"] = version["screenshot"];
        shown["cutServerVOS"] = page["servers"];
        shown["serverIds"] = json::array();
        for (const json& server : page["servers"])
            shown["serverIds"].push_back(server["serverId"]);
    }
    return shown;
}

} // namespace

json VersionWithId(const PortalCall& call, int id)
{
    return RowWithId(call.shared["versions"], id);
}

std::span<const PortalRow> HallRows()
{
    static constexpr PortalRow kRows[]{
        {"/qvx/app/search/openAreaSearch", Suggest},
        {"/qvx/app/search/openAreaSearchDetails", FindGames},
        {"/qvx/app/search/appHallSearch", FindVersions},
        {"/smallTarget/gameZone/ad/openAreaSearch", SuggestZones},
        {"/smallTarget/gameZone/openAreaSearch", SuggestZones},
        {"/cps/app/advert/openAreaSearch", SuggestZones},
        {"/smallTarget/gameZone/ad/openAreaSearchDetails", FindGames},
        {"/smallTarget/gameZone/openAreaSearchDetails", FindGames},
        {"/cps/app/advert/openAreaSearchDetails", FindGames},
        {"/smallTarget/gameZone/ad/adInfo", Advert},
        {"/smallTarget/gameZone/qwyInfo", Advert},
        {"/cps/app/advert/adInfo", Advert},
        {"/qvx/app/hallManage/appEditionDetailNew", Edition},
        {"/cps/app/hallManage/editionDetail", Edition},
        {"/smallTarget/getTemplateDetail", Template},
    };
    return kRows;
}

} // namespace sample
