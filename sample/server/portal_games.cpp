// The games that a user played and those that he follows.
#include "sample/server/portal_features.h"

namespace sample {
namespace {

using nlohmann::json;

void Add(const PortalCall& call, const char* kind, const std::string& key, json record)
{
    if (call.user.empty())
        return;
    record.update({{"id", std::hash<std::string>()(key) % 1'000'000}, {"gmtModify", TimeText()}});
    call.store.Remove(kind, call.user, key); // it moves to the top
    call.store.Put(kind, call.user, key, record);
}

// `names` is a list, or a text with commas.
void Remove(const PortalCall& call, const char* kind, const char* field, const json& names)
{
    const std::string wanted = names.is_string() ? ',' + names.get<std::string>() + ',' : "";
    for (const auto& [key, record] : call.store.All(kind, call.user)) {
        const std::string name = TextOf(record, field);
        const auto isIt = [&](const json& one) {
            return (one.is_string() ? one.get<std::string>() : one.dump()) == name;
        };
        if (wanted.find(',' + name + ',') != wanted.npos || (names.is_array() && std::ranges::any_of(names, isIt)))
            call.store.Remove(kind, call.user, key);
    }
}

json Played(const PortalCall& call)
{
    json games = RecordsOf(call, "played", "serverId", call.Past("played"));
    for (json& game : games)
        game["isOnCloud"] = int(IsOnCloud(call, game["serverId"]));
    return games;
}

json AddPlayed(const PortalCall& call)
{
    Played(call);
    json game = call.store.Get("played", call.user, call.Text("serverId")); // with the role that is known there
    game.update(call.arguments);
    game.update({{"isExist", true}, {"serverStatus", 1}, {"gameInfoId", 23}, {"isSupportCloud", 1}});
    Add(call, "played", TextOf(game, "serverId"), game);
    return nullptr;
}

json DeletePlayed(const PortalCall& call)
{
    Remove(call, "played", "groupId", call.arguments.value("groupIds", json()));
    return nullptr;
}

json Followed(const PortalCall& call)
{
    return RecordsOf(call, "followed", "groupId", call.Past("followed"));
}

json IsFollowed(const PortalCall& call)
{
    Followed(call);
    return {{"collectionFlag", !call.store.Get("followed", call.user, call.Text("groupId")).is_null()}};
}

json Follow(const PortalCall& call)
{
    Followed(call);
    if (call.Text("type") == "0") {
        call.store.Remove("followed", call.user, call.Text("groupId"));
        return nullptr;
    }
    json game = call.arguments;
    game["lastEntryTime"] = TimeText();
    Add(call, "followed", TextOf(game, "groupId"), game);
    return nullptr;
}

json Unfollow(const PortalCall& call)
{
    Remove(call, "followed", "id", call.arguments.value("ids", json()));
    return nullptr;
}

} // namespace

std::span<const PortalRow> GameRows()
{
    static constexpr PortalRow kRows[]{
        {"/smallTarget/playedList", Played},       {"/smallTarget/score/choiceServer", Played},
        {"/smallTarget/addPalyed", AddPlayed},     {"/smallTarget/deletePlayedByGroupIds", DeletePlayed},
        {"/smallTarget/collectionList", Followed}, {"/smallTarget/isCollection", IsFollowed},
        {"/smallTarget/collection", Follow},       {"/smallTarget/cancelCollectionByIds", Unfollow},
    };
    return kRows;
}

} // namespace sample
