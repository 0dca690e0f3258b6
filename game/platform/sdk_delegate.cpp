#include "game/platform/sdk_delegate.h"

#include "common/json.h"
#include "game/data/language_texts.h"
#include "game/framework/managers.h"
#include "game/gui/controls/message_box.h"
#include "game/net/net_manager.h"
#include "game/platform/game_report.h"
#include "game/platform/tracking_data.h"
#include "game/player/game_manager.h"
#include "game/player/player_self.h"
#include "game/protocol/game_codes.h"
#include "game/session/game_status.h"
#include "game/session/server_list.h"
#include "game/stores/family_data.h"
#include "game/util/device_utility.h"

#include "engine/core/clock.h"
#include "engine/core/random.h"

#include <limits>

void SDKDelegate::Login()
{
    PlatformSDK::Instance().ThirdLogin([this](const ChannelLogin& login) { OnSDKLogin(login); });
}

void SDKDelegate::OnSDKLogin(const ChannelLogin& login)
{
    GameStatus& status = GameStatus::Instance();
    if (!login.succeeded) {
        status.m_UserNameStr.clear();
        status.m_UserTockenStr.clear();
        status.m_PlatformName.clear();
        return MessageBox::Tell(login.error);
    }
    m_OpenID = login.userId;
    m_AppID = login.appId;
    if (status.m_OemPlatform == "quick2")
        return QuickGetChannelCode(login.userToken, login.appId);
    status.m_UserNameStr = login.userName;
    status.m_UserTockenStr = login.userToken;
    status.m_PlatformName = login.platformName;
    Managers::Net()->TestInitialize();
}

void SDKDelegate::SwitchAccount(const ChannelLogin& login)
{
    if (ServerList::Instance().GetServerNameList().empty())
        return MessageBox::Tell(LanguageText(504));
    GameStatus& status = GameStatus::Instance();
    if (status.m_OemPlatform.empty())
        return;
    m_OpenID = login.userId;
    m_AppID = login.appId;
    status.m_UserNameStr = login.userName;
    status.m_UserTockenStr = login.userToken;
    Managers::Net()->TestInitialize();
}

// ---- Roles

namespace {

OrderedJson Head(const SDKDelegate::Role& role)
{
    return {{"roleId", std::to_string(role.id)}, {"roleName", role.name}, {"roleLevel", role.level},
            {"roleGender", role.gender},         {"roleJob", role.job},   {"roleVip", role.vip}};
}

std::optional<SDKDelegate::Role> PlayersRole()
{
    using namespace protocol;
    const PlayerSelf* const self = PlayerSelf::Get();
    if (!self)
        return std::nullopt;
    const FamilyBasicInfoD& family = FamilyDataMgr::Instance().GetBasicInfo();
    const auto number = [self](role_attr name) { return int(self->GetProperty(name)); };
    return SDKDelegate::Role{.id = self->GetID(),
                             .name = self->name(),
                             .level = number(role_level),
                             .gender = number(role_gender),
                             .job = number(role_job),
                             .vip = number(role_vip_level),
                             .ingots = self->GetProperty(role_ingot),
                             .experience = self->GetProperty(role_exp),
                             .familyId = family.family_guid,
                             .familyName = family.name};
}

} // namespace

void SDKDelegate::CreateRole(const Role& role, uint32_t server) const
{
    if (GameStatus::Instance().m_OemPlatform.empty())
        return;
    OrderedJson record = Head(role);
    record.update({{"roleBalance", 0},
                   {"roleRein", 0},
                   {"rolePower", "0"},
                   {"roleExp", "0"},
                   {"custom", ""},
                   {"createTime", DeviceUtility::GetNowTime("%Y-%m-%d %H:%M:%S")},
                   {"familyId", ""},
                   {"familyName", ""},
                   {"serverId", std::to_string(server)},
                   {"serverName", GameStatus::Instance().m_CurServerName}});
    PlatformSDK::Call("createRole", {record.dump()});
}

void SDKDelegate::UpdateRole() const
{
    const std::optional<Role> role = GameStatus::Instance().m_OemPlatform.empty() ? std::nullopt : PlayersRole();
    if (!role)
        return;
    OrderedJson record = Head(*role);
    record.update({{"roleBalance", role->ingots},
                   {"roleRein", 0},
                   {"rolePower", "0"},
                   {"roleExp", std::to_string(role->experience)},
                   {"custom", ""},
                   {"createTime", "0"},
                   {"familyId", std::to_string(role->familyId)},
                   {"familyName", role->familyName},
                   {"serverId", ServerList::Site("m_AreaID")},
                   {"serverName", GameStatus::Instance().m_CurServerName}});
    PlatformSDK::Call("updateRole", {record.dump()});
}

void SDKDelegate::Pay(int money, const std::string& productId, const std::string& productName,
                      const std::string& productDesc, int count, const std::string& customParam) const
{
    const std::optional<Role> role = PlayersRole();
    if (!role)
        return;
    const GameStatus& status = GameStatus::Instance();
    OrderedJson record = {{"money", money},
                          {"count", count},
                          {"productId", productId},
                          {"productName", productName},
                          {"productDesc", productDesc}};
    record.update(Head(*role));
    record.update({{"serverId", ServerList::Site("m_AreaID")},
                   {"agentId", ServerList::Site("m_AgentID")},
                   {"groupId", ServerList::Site("m_GroupID")},
                   {"serverName", status.m_CurServerName},
                   {"orderNo", GetOrderNo()},
                   {"openId", m_OpenID},
                   {"username", status.m_UserNameStr},
                   {"customParam", customParam}});
    PlatformSDK::Call("thirdPay", {record.dump()});
}

std::string SDKDelegate::GetOrderNo()
{
    return DeviceUtility::GetNowTime("%Y%m%d%H%M%S") +
           std::to_string(engine::Random::Int(0, std::numeric_limits<int>::max()));
}

void SDKDelegate::ReportLoginData(const std::string& userId) const
{
    PlatformSDK::Call("umengLogin", {userId});
}

void SDKDelegate::ReportRegisterData(const std::string& userId, const std::string& userName) const
{
    GameReport::Instance().ReportRegister(userId, userName);
    if (GameStatus::Instance().m_OemPlatform.empty())
        TrackingDataHelper(BuryPoint::LOGIN_REG_COUNT)
            .UploadData(PayRegState::REGISTER_ACCOUNT_SUCCESS, std::to_string(GameStatus::Instance().m_UserID), userId);
    if (!userId.empty())
        PlatformSDK::Call("umengReg", {userId});
}

void SDKDelegate::ReportStartPayData(int money, const std::string& orderNo, const std::string& productName) const
{
    PlatformSDK::Call("umengStartPay",
                      {std::to_string(GameStatus::Instance().m_UserID), orderNo, productName, std::to_string(money)});
}

void SDKDelegate::ReportFinishPayData(int money, int source, const std::string& orderNo,
                                      const std::string& productName) const
{
    PlatformSDK::Call("umengServerFinishPay", {std::to_string(GameStatus::Instance().m_UserID), orderNo, productName,
                                               std::to_string(money), source});
}
