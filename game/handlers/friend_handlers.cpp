#include "game/handlers/friend_handlers.h"

#include "game/data/language_texts.h"
#include "game/protocol/friend_messages.h"
#include "game/protocol/handlers.h"
#include "game/stores/chat_data.h"
#include "game/stores/friend_data.h"

#include <iterator>

namespace {

using namespace protocol;

FriendDataMgr& Friends()
{
    return FriendDataMgr::Instance();
}

// What became of the player's own request.
void OnRecv_FriendAddReqAck(FriendAddReqAck& ack)
{
    // Around the name, by the result; 0 is nothing.
    constexpr struct {
        int before, behind;
        bool hasName = true;
    } kTexts[] = {{368, 369}, {0, 367}, {0, 366}, {0, 365}, {0, 364}, {363, 0, false}, {0, 362}, {0, 361}};
    if (ack.result >= std::size(kTexts))
        return;
    const auto& [before, behind, hasName] = kTexts[ack.result];
    const auto text = [](int number) {
        return number ? MultiLanguageManager::Instance().GetText(number) : std::string();
    };
    ChatDataMgr::Instance().AddSystemInfo(text(before) + (hasName ? ack.player_name : "") + text(behind));
}

void OnRecv_FriendList(FriendList& list)
{
    std::vector<FriendData> friends;
    for (const FRIEND_INFO& info : list.friend_list.friends)
        friends.push_back(FriendData::From(info));
    if (!friends.empty())
        Friends().AddFriendData(friends);
}

} // namespace

void HandleFriendMessages()
{
    Handlers::On<FriendAddReqAck>(OnRecv_FriendAddReqAck);
    Handlers::On<FriendList>(OnRecv_FriendList);
    Handlers::On<FriendAddReqVerify>(
        [](FriendAddReqVerify& request) { FriendDataMgr::RecvAddFriendReq(request.applicant_name); });
    Handlers::On<FriendListChg>([](FriendListChg& change) {
        Friends().FriendChangeNtf(FriendDataMgr::Change(change.action), FriendData::From(change.friend_info));
    });
    Handlers::On<FriendDetailAck>(
        [](FriendDetailAck& ack) { Friends().AddFriendDetailData(FriendDetailData::From(ack.friend_detail)); });
}
