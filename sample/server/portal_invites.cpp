// People among each other: friends who invite each other by a code, and the rankings.
#include "sample/server/portal_features.h"

#include <fmt/format.h>

namespace sample {
namespace {

using nlohmann::json;

constexpr auto kInviteKind = "invited"; // by the guest, what the friend got

std::string CodeOf(const json& account)
{
    return fmt::format("DENG{:02}", account["userId"].get<int>() % 100); // six letters
}

json Reward(const PortalCall& call)
{
    const json account = call.store.Get("account", "", call.user);
    if (account.is_null())
        throw PortalRefusal{"请先登录"};
    json joined = call.store.Get("seen", call.user, "invite");
    if (joined.is_null())
        call.store.Put("seen", call.user, "invite", joined = TimeText());
    const auto guests = call.store.All(kInviteKind, call.user);
    int points = 0;
    for (const auto& [guest, reward] : guests)
        points += reward.get<int>();
    const std::string code = CodeOf(account);
    const json& base = call.shared["invite"];
    const std::string link = base["link"].get<std::string>() + code;
    return {{"available", points},
            {"cumulativeRewards", points},
            {"inviteNum", guests.size()},
            {"inviteCode", code},
            {"inviteUrl", link},
            {"regDate", joined.is_string() ? joined : json()}, // none once a friend is named
            {"pollMessages", base["news"]},
            {"qrCodes", json::array({{{"userName", account["nickName"]},
                                      {"userId", account["userId"].dump()},
                                      {"headImg", account["headImg"]},
                                      {"platformId", "qvx"},
                                      {"backImg", base["picture"]},
                                      {"qrCode", base["code"].get<std::string>() + link}}})}};
}

json Bind(const PortalCall& call)
{
    constexpr int kForFriend = 1000;
    const std::string code = call.Text("inviteCode");
    if (call.store.Get("seen", call.user, "invite") == false)
        throw PortalRefusal{"您已绑定过邀请码"};
    for (const auto& [name, account] : call.store.All("account", ""))
        if (CodeOf(account) == code && name != call.user) {
            call.store.Put(kInviteKind, name, call.user, kForFriend);
            ChangePoints(call.store, name, kForFriend, "邀请好友");
            call.store.Put("seen", call.user, "invite", false);
            return nullptr;
        }
    throw PortalRefusal{"邀请码不正确"};
}

// Their own place is where their name stands.
json Rankings(const PortalCall& call)
{
    json boards = call.rows;
    const json account = call.store.Get("account", "", call.user);
    for (json& board : boards) {
        board["myRanking"] = 0;
        for (const json& player : board["userBillboardDetailList"])
            if (!account.is_null() && player["userName"] == account["nickName"])
                board["myRanking"] = player["ranking"];
    }
    return boards;
}

} // namespace

std::span<const PortalRow> InviteRows()
{
    static constexpr PortalRow kRows[]{
        {"/target/invite/myReward", Reward},
        {"/target/invite/userBindInviteInfo", Bind},
        {"/smallTarget/getUserBillboardList", Rankings},
    };
    return kRows;
}

} // namespace sample
