// What players say of the versions. Everybody sees the comments of answers.json, and what users wrote before them.
#include "sample/server/portal_features.h"

namespace sample {
namespace {

using nlohmann::json;

constexpr auto kCommentKind = "comment"; // by the version
constexpr auto kLikeKind = "like";       // by the comment

// As the user sees it.
json Seen(const PortalCall& call, json comment)
{
    const json liked = call.store.Get(kLikeKind, call.user, TextOf(comment, "id"));
    comment["like"] = !liked.is_null();
    comment["likeNumber"] = comment.value("likeNumber", 0) + int(!liked.is_null());
    if (!comment.contains("mine"))
        comment["selfBoolean"] = false;
    comment.erase("mine");
    return comment;
}

json Own(const PortalCall& call)
{
    const json comment = call.store.Get(kCommentKind, call.user, TextOf(call.arguments, "versionId"));
    return comment.is_null() ? comment : Seen(call, comment);
}

json All(const PortalCall& call)
{
    json rows = json::array();
    if (const json own = Own(call); !own.is_null())
        rows.push_back(own);
    for (json comment : call.rows) {
        comment["versionId"] = std::atoi(TextOf(call.arguments, "versionId").c_str());
        rows.push_back(Seen(call, std::move(comment)));
    }
    return rows;
}

json Written(const PortalCall& call)
{
    json rows = json::array();
    for (const auto& [version, comment] : call.store.All(kCommentKind, call.user))
        rows.insert(rows.begin(), Seen(call, comment));
    return rows;
}

json Liked(const PortalCall& call)
{
    json rows = json::array();
    for (const json& comment : call.rows)
        if (json seen = Seen(call, comment); seen["like"] == true)
            rows.push_back(std::move(seen));
    return rows;
}

json Save(const PortalCall& call)
{
    if (call.user.empty())
        return nullptr;
    const std::string version = TextOf(call.arguments, "versionId");
    const json account = call.store.Get("account", "", call.user);
    const json known = VersionWithId(call, std::atoi(version.c_str()));
    const json comment{{"id", 900000 + std::atoi(version.c_str())},
                       {"versionId", std::atoi(version.c_str())},
                       {"versionName", known.is_null() ? json("浮灯·初渡版") : known["versionName"]},
                       {"versionStatus", 1},
                       {"versionLabelList", {"复古", "三端互通"}},
                       {"nickName", account.value("nickName", call.user)},
                       {"headImg", account.value("headImg", "")},
                       {"gameLengthStr", "3小时"},
                       {"ipProvince", "浙江"},
                       {"contentTimeStr", TimeText(0, "%Y-%m-%d")},
                       {"content", call.arguments.value("content", "")},
                       {"scoreCode", call.arguments.value("scoreCode", 5)},
                       {"selfBoolean", true},
                       {"mine", true}};
    call.store.Put(kCommentKind, call.user, version, comment);
    return Seen(call, comment);
}

json Like(const PortalCall& call)
{
    const std::string id = TextOf(call.arguments, "id");
    if (call.arguments.value("like", false))
        call.store.Put(kLikeKind, call.user, id, true);
    else
        call.store.Remove(kLikeKind, call.user, id);
    return nullptr;
}

json Delete(const PortalCall& call)
{
    for (const auto& [version, comment] : call.store.All(kCommentKind, call.user))
        if (TextOf(comment, "id") == TextOf(call.arguments, "id"))
            call.store.Remove(kCommentKind, call.user, version);
    return nullptr;
}

} // namespace

std::span<const PortalRow> CommentRows()
{
    static constexpr PortalRow kRows[]{
        {"/smallTarget/app/gameVersionComment/list", All},
        {"/smallTarget/app/gameVersionComment/get", Own},
        {"/smallTarget/app/gameVersionComment/allVersionCommentsList", Written},
        {"/smallTarget/app/gameVersionComment/allLikeCommentsList", Liked},
        {"/smallTarget/app/gameVersionComment/save", Save},
        {"/smallTarget/app/gameVersionComment/like", Like},
        {"/smallTarget/app/gameVersionComment/del", Delete},
    };
    return kRows;
}

} // namespace sample
