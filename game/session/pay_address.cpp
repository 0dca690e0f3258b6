#include "game/session/game_status.h"
#include "game/session/server_list.h"

#include "common/base64.h"
#include "common/cipher_keys.h"
#include "common/letter_case.h"
#include "common/rc4.h"
#include "engine/core/clock.h"
#include "engine/core/device.h"
#include "engine/core/random.h"

namespace {

// The host of the address that starts at the front of the text, in lower case; empty when there is none. Browsers take
// "\" for "/", and what stands before "@" is a user.
std::string HostOf(std::string_view address)
{
    const size_t scheme = address.find("://");
    if (scheme == std::string_view::npos)
        return {};
    std::string_view host = address.substr(scheme + 3);
    host = host.substr(0, host.find_first_of("/\\?#;,| \t\r\n"));
    host = host.substr(host.find('@') == std::string_view::npos ? 0 : host.rfind('@') + 1);
    host = host.substr(0, host.find(':'));
    return common::SmallLetters(std::string(host));
}

// Whether one of the addresses in the text has that host.
bool HasHost(std::string_view addresses, std::string_view host)
{
    for (size_t at = addresses.find("://"); at != std::string_view::npos; at = addresses.find("://", at + 3))
        if (HostOf(addresses.substr(at)) == host)
            return true;
    return false;
}

// Equal texts look different each time.
std::string RandomPrefix()
{
    constexpr int kLengths[] = {5, 7, 8, 11, 13, 14, 17, 19};
    constexpr std::string_view kLetters = "0123456789ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz";
    std::string text(size_t(kLengths[engine::Random::Int(0, int(std::size(kLengths)) - 1)]), ' ');
    for (char& c : text)
        c = kLetters[size_t(engine::Random::Int(0, int(kLetters.size()) - 1))];
    return text + "|";
}

} // namespace

void GameStatus::UrlAddSubPackageID(std::string& url) const
{
    if (url.find("subpackageid=") != std::string::npos)
        return;
    url += url.find('?') == std::string::npos ? '?' : '&';
    url += "subpackageid=" + ServerList::Instance().GetSiteValue("m_SubPackageId");
}

void GameStatus::AddParamToPayUrl(std::string& url) const
{
    const ServerList& servers = ServerList::Instance();
    const std::string host = HostOf(url);
    if (host.empty() || !(HasHost(servers.GetSiteValue("m_PayMoneyUrl"), host) ||
                          HasHost(servers.GetSiteValue("m_ComplaintUrl"), host) || HasHost(m_DefPayUrls, host)))
        return;
    const std::string text =
        fmt::format("{}{}|time:{}|userId:{}|serverId:{}|groupId:{}", RandomPrefix(), engine::Host::Call("getRjPoint"),
                    engine::Clock::UtcMilliseconds() / 1000, m_CurLoginUserID, servers.GetSiteValue("m_AreaID"),
                    servers.GetSiteValue("m_GroupID"));
    url += "&secret=" + EncryptPayParam(text);
    UrlAddSubPackageID(url);
}

std::string GameStatus::EncryptPayParam(std::string_view text)
{
    std::string bytes = common::Rc4(common::CipherKeys::Get("pay.rc4_key"), std::string(text));
    const std::string& key = common::CipherKeys::Get("pay.xor_key");
    for (size_t i = 0; i < bytes.size(); ++i)
        bytes[i] = char(bytes[i] ^ key[i % key.size()]);
    std::string result = common::EncodeBase64(bytes);
    for (char& c : result)
        c = c == '+' ? '*' : c == '/' ? '-' : c == '=' ? '.' : c;
    return result;
}
