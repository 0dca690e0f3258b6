// CL: rooms where teams gather for a match. Scripts ask; what the server answers reaches nobody yet, so the functions
// that they name for it are never called.
#include "common/encoding.h"
#include "common/text.h"
#include "game/base/debug.h"
#include "game/data/map_tables.h"
#include "game/data/prohibited_words.h"
#include "game/gui/controls/message_box.h"
#include "game/net/net_module.h"
#include "game/protocol/login_messages.h"
#include "game/protocol/room_messages.h"
#include "game/script/api/guid_argument.h"

using namespace protocol;

namespace {

template <class Message>
void Send(const Message& message, std::string_view log = {})
{
    Modules::Net()->Send(message);
    if (!log.empty())
        CDebug::Log(log);
}

template <class Message>
ScriptMember Request(const char* name)
{
    return Member(name, [](TextOrNil, TextOrNil) { Send(Message()); });
}
// About one who is in the room.
template <class Message>
ScriptMember About(const char* name)
{
    return Member(name, [](ScriptGuid user, TextOrNil, TextOrNil) { Send(Message{user}); });
}

void Refuse(const char* why)
{
    MessageBox::Show(why, MESSAGE_STYLE_OKCANCEL);
}

// Trimmed; empty, with a word to the player, for one that can't be used.
std::string RoomName(TextOrNil typed)
{
    std::string name(common::Trimmed(typed));
    if (name.empty() || ProhibitWordCfgMgr::Instance().IsBanChatWord(name)) {
        Refuse("房间名字为空或含有非法字符，请重新输入");
        return {};
    }
    return name;
}

void Create(TextOrNil typed, int map, int mode, int side, std::string password, TextOrNil, TextOrNil)
{
    if (std::string name = RoomName(typed); !name.empty())
        Send(CreateMobaRoomReq{.room_mode = u16(mode),
                               .vs_num = u16(side),
                               .map_id = u16(map),
                               .room_pwd = std::move(password),
                               .room_name = std::move(name)},
             "请求创建MOBA房间");
}

void GoIn(int room, std::string password, TextOrNil, TextOrNil)
{
    constexpr size_t kLongest = 255;
    if (common::Utf16Length(password) > kLongest)
        password.clear();
    Send(EnterMobaRoomReq{room, std::move(password)}, "请求进入房间");
}

void Rename(TextOrNil typed, std::string password, TextOrNil, TextOrNil)
{
    if (std::string name = RoomName(typed); !name.empty())
        Send(MobaRoomUpdateNameAndPasswordReq{std::move(name), std::move(password)}, "请求更新房间信息");
}

void CreateCharacter(TextOrNil typed, TextOrNil, TextOrNil)
{
    const std::string name(typed);
    if (name.empty() || ProhibitWordCfgMgr::Instance().IsBanAccountWordRegex(name))
        return Refuse("名字为空或含有非法字符，请重新输入");
    CreateRoleReq request;
    ROLE_BRIEF_INFO& role = request.createrole;
    role.name = name;
    role.job = role.hair = role.hair_color = role.gender = role.head = 1;
    Send(request, "请求创建MOBA人物");
}

const ClMembers s_rooms = {
    Request<GetMobaRoomListReq>("GetMOBARoomList"),
    Request<MobaRoomCampReadyReq>("SendMOBARoomCampReady"),
    Request<MobaRoomMemberReadyReq>("SendMOBARoomMemberReady"),
    About<MobaRoomSetViceHostReq>("SetMOBARoomViceHostAck"),
    About<MobaRoomToggleCampReq>("MOBARoomChangeCam"),
    Member("ExitMOBARoom", [](TextOrNil, TextOrNil) { Send(ExitMobaRoomReq(), "请求退出MOBA房间"); }),
    Member("KickMOBAMember", [](ScriptGuid user, TextOrNil,
                                TextOrNil) { Send(MobaRoomKickReq{user}, "请求踢出玩家ID" + std::to_string(user)); }),
    Member("GetMobaRoomMemberList",
           [](int room, TextOrNil, TextOrNil) { Send(GetMobaMemberListReq{room}, "请求MOBA房间玩家列表"); }),
    Member("MOBARoomChangeCamAndPos",
           [](int camp, int place, TextOrNil, TextOrNil) { Send(MobaRoomChangeCampAndPosReq{u8(camp), u8(place)}); }),
    Member("CreateMOBARoom", Create),
    Member("EnterMOBARoom", GoIn),
    Member("ChangeMOBARoomInfo", Rename),
    Member("CreateMOBAChara", CreateCharacter),
};

const MapDB* RowOf(int map)
{
    return map == u16(map) ? MapDBMgr::Instance().Get(u16(map)) : nullptr;
}

const ClMembers s_maps = {
    Member("GetMiniMapImageID", [](int map) { return RowOf(map) ? int64_t(RowOf(map)->MiniMap) : 0; }),
    Member("GetMapNameByID", [](int map) { return RowOf(map) ? RowOf(map)->Name : std::string(); }),
};

// Calls of a lobby that there isn't.
const ClMembers s_lobby = {
    Member("EnterMOBALobby", [] {}),
    Member("CloseMOBALobby", [] {}),
    Member("GetMOBAPlayerSelfInfo", [] {}),
    Member("GetMOBASelectCharaInfo", [] {}),
    Member("GetMOBAFriendList", [] {}),
    Member("GetMOBABlackList", [] {}),
    Member("GetMOBASetting", [](int) { return false; }),
    Member("SetMOBASelectCharaSkin", [](TextOrNil, int, int, int) {}),
    Member("ShowMOBALobbyChatWindow", [](bool) {}),
    Member("MOBALobbySendChat", [](TextOrNil, TextOrNil, int) {}),
    Member("UpdateMOBALobbyChatWindow", [](int, TextOrNil) {}),
    Member("SetMOBALoadingText", [](int, TextOrNil) {}),
    Member("ShowMOBAFriendUI", [](bool) {}),
    Member("SetMOBAVSMode", [](int) {}),
    Member("SetMOBAAuthorText", [](TextOrNil) {}),
    Member("SelectMOBATarget", [](int) {}),
    Member("SelectMOBATargetAndIsAttack", [](int, bool) {}),
    Member("ActivateMOBAMode", [](bool) {}),
    Member("SetMOBAShowGameScene", [](bool) {}),
    Member("SetMOBAClickSceneObjectType", [](int) {}),
};

} // namespace
