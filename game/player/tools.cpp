#include "game/player/tools.h"

#include "common/encoding.h"
#include "common/file.h"
#include "common/json.h"
#include "common/text.h"
#include "game/base/debug.h"
#include "game/data/language_texts.h"
#include "game/gui/controls/message_box.h"
#include "game/lua/game_base_bridge.h"
#include "game/lua/lua_manager.h"
#include "game/net/net_module.h"
#include "game/player/player_self.h"
#include "game/protocol/combat_messages.h"
#include "game/roles/role_manager.h"
#include "game/session/cloud_mode.h"
#include "game/session/game_status.h"
#include "game/session/server_list.h"
#include "game/stores/prompts.h"
#include "game/util/files/path_utility.h"

#include "engine/core/device.h"
#include "engine/gfx/picture.h"
#include "engine/gfx/surface.h"

#include <algorithm>

namespace {

// ---- Kinds of characters

bool IsDigit(char c)
{
    return c >= '0' && c <= '9';
}

bool IsLetterOrDigit(char c)
{
    return IsDigit(c) || (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z');
}

bool IsOfAccount(char c)
{
    return IsLetterOrDigit(c) || c == '@' || c == '_' || c == '.';
}

bool IsAll(std::string_view text, size_t shortest, size_t longest, bool (*fits)(char))
{
    return text.size() >= shortest && text.size() <= longest && std::ranges::all_of(text, fits);
}

bool IsBetween(std::string_view digits, int from, int to)
{
    const int number = common::WholeNumber<int>(digits).value_or(-1);
    return number >= from && number <= to;
}

bool Tell(bool isRight, int text)
{
    if (!isRight)
        MessageBox::Show(LanguageText(text), MESSAGE_STYLE_OKCANCEL);
    return isRight;
}

} // namespace

// ---- Players

uint64_t Tools::GetPlayerHeroGUID()
{
    const RoleManager* const roles = Managers::Role();
    return roles ? roles->GetPlayerHeroGUID() : 0;
}

std::string Tools::GetPlayerSelfFamilyName()
{
    const PlayerSelf* const self = PlayerSelf::Get();
    return self ? self->m_RoleProperty.family_name : std::string();
}

int64_t Tools::GetPlayerSelfMoney()
{
    const PlayerSelf* const self = PlayerSelf::Get();
    return self ? self->GetProperty(protocol::role_gold) : 0;
}

bool Tools::GetSelfTeamSwitch()
{
    const PlayerSelf* const self = PlayerSelf::Get();
    return self && self->GetProperty(protocol::role_team_switch) > 0;
}

bool Tools::IsTarAndSelfAlive(uint64_t id)
{
    const PlayerSelf* const self = PlayerSelf::Get();
    const Role* const role = id && self ? Managers::Role()->FindRole(id) : nullptr;
    return role && role->IsAlive() && self->IsAlive();
}

int32_t Tools::GetPlayerGridDisToSelf(uint64_t id)
{
    PlayerSelf* const self = PlayerSelf::Get();
    Role* const role = id && self ? Managers::Role()->FindRole(id) : nullptr;
    return role ? self->GetServerPos().Distance(role->GetServerPos()) : -1;
}

std::string Tools::GetPlayerProfession(int job)
{
    constexpr int kUnknown = 197, kNames[] = {kUnknown, 109, 108, 107};
    const auto index = uint8_t(job);
    if (index == protocol::job_archer)
        return "弓箭手"; // the texts know only the first three
    return LanguageText(index < std::size(kNames) ? kNames[index] : kUnknown);
}

std::string Tools::GetPlayerGender(int gender)
{
    return LanguageText(gender == 1 ? 337 : gender == 2 ? 338 : 197);
}

int64_t Tools::GetTeamHeaderImageID(int32_t header, int gender)
{
    return GameBaseBridge::Hook("GetClientTeamHeaderImageID", (gender == 2 ? 1989905000 : 1989900000) + int64_t(header),
                                header, gender);
}

void Tools::ChangeAttacMode(int mode)
{
    if (NetModule* const net = Modules::Net())
        net->Send(protocol::AtkModeReq{.atk_mode = uint8_t(mode)});
}

void Tools::HeroSummon(uint64_t hero)
{
    LuaManager::CallFunction("HeroSummon", std::to_string(hero));
}

void Tools::HeroQuite(uint64_t hero)
{
    LuaManager::CallFunction("HeroQuite", std::to_string(hero));
}

// ---- What is typed

bool Tools::CheckPassword(std::string_view text)
{
    return Tell(IsAll(text, 6, 16, IsLetterOrDigit), 332);
}

bool Tools::CheckAccount(std::string_view text)
{
    return Tell(IsAll(text, 4, 26, IsOfAccount), 333);
}

bool Tools::CheckPhone(std::string_view text)
{
    return IsAll(text, 11, 11, IsDigit) && text[0] == '1' && text[1] != '0';
}

bool Tools::CheckPhoneVerifyCode(std::string_view text)
{
    return IsAll(text, 5, 5, IsDigit);
}

// At least two Chinese characters; parts of a name may have a dot between them.
bool Tools::CheckTrueName(std::string_view text)
{
    constexpr char32_t kFirst = 0x4e00, kLast = 0x9fa5, kDot = 0xb7;
    int count = 0;
    bool wasDot = true;
    for (size_t at = 0; at < text.size(); ++count) {
        const char32_t character = common::NextCharacter(text, at);
        const bool isDot = character == kDot;
        if ((isDot && wasDot) || (!isDot && (character < kFirst || character > kLast)))
            return false;
        wasDot = isDot;
    }
    return count >= 2 && !wasDot;
}

// Region, birthday, number, and a digit or X that checks them.
bool Tools::CheckIDCard(std::string_view text)
{
    if (text.size() != 18 || !std::ranges::all_of(text.substr(0, 17), IsDigit))
        return false;
    const char last = text[17];
    return text[0] != '0' && IsBetween(text.substr(6, 4), 1800, 3999) && IsBetween(text.substr(10, 2), 1, 12) &&
           IsBetween(text.substr(12, 2), 1, 31) && (IsDigit(last) || last == 'x' || last == 'X');
}

// ---- The phone around the game

void Tools::OpenUrl(std::string address)
{
    const bool isClean = std::ranges::none_of(address, [](unsigned char c) { return c < ' ' || c == 0x7f; });
    if (address.empty() || CloudMode::CloudClient || !isClean)
        return;
    if (!address.starts_with("http://") && !address.starts_with("https://"))
        address = "http://" + address;
    engine::Device::OpenWebAddress(address);
}

void Tools::OpenRechargeUrl()
{
    const ServerList& servers = ServerList::Instance();
    const GameStatus& status = GameStatus::Instance();
    const std::string addresses = servers.GetSiteValue("m_PayMoneyUrl");
    const std::string base = addresses.substr(0, addresses.find(';'));
    if (base.empty())
        return;
    const std::string user = status.IsKwz() || status.m_PlatformName.empty() ? std::to_string(status.m_CurLoginUserID)
                                                                             : status.m_UserNameStr;
    std::string address = fmt::format("{}{}zoneid={}&userid={}", base, base.find('?') == base.npos ? '?' : '&',
                                      servers.GetSiteValue("m_AreaID"), user);
    address += GameBaseBridge::PayMoneyUrlAppend();
    status.AddParamToPayUrl(address);
    OpenUrl(address);
}

engine::Routine Tools::WechatShareCapture(int scene, std::string path)
{
    co_await engine::EndOfFrame();
    engine::Surface* const surface = engine::Surface::Current();
    if (!surface)
        co_return;
    const std::string picture = surface->ReadPixels().EncodePng();
    if (common::ReplaceFile(path, picture))
        engine::Host::Call("wxShareCapture", nlohmann::json{scene, path}.dump());
    else
        CDebug::LogError("{0} can't be written: the picture isn't shared", path);
}

std::string Tools::GetMiniMapFullPath(std::string_view file)
{
    return PathUtility::GetExtraPath(fmt::format("CustomMiniMap/{}", file));
}
