// All requests that log a player in: with a password, with a token that somebody handed over, and again without the
// player, after a jump to another server or when the line was cut. Main thread only.
//
// The road: connect; the login server sends its random key (game/handlers/login_handlers.cpp); a login request; the
// list of roles; into the world with one of them.
#pragma once

#include "game/base/singleton.h"
#include "game/protocol/login_messages.h"
#include "game/session/re_login.h"

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

// What the login server knows of a client on a cloud device.
enum EClientStatus : int { eInvalid, eOffline, eSelect, eOnline };

class AutoLoginHandle : public Singleton<AutoLoginHandle>, public ReLogin {
public:
    bool m_RegisterAndLogin = false; // with a new account, as soon as the key is there
    bool m_RemembersAccount = true;  // for the next start
    int m_cloudLoginStatus = eInvalid;
    bool m_oldClientIsCloud = false; // the account's client before this one

    // Says what is missing in a box. Nothing happens while a login waits for its answer.
    void Login(const std::string& account, const std::string& password);
    void Login() { Login(m_UserName, m_PassWord); }
    void SetUserNameAndPwd(std::string account, std::string password) // for the next one
    {
        m_UserName = std::move(account);
        m_PassWord = std::move(password);
    }
    // With the account and token of the session. False without them.
    bool TokenLogin();
    void CloudLogin();
    // Connects as somebody whom another service knows: the login window sends the token. Says so when there is no
    // server.
    void ConnectAs(const std::string& user, const std::string& token, const std::string& platform);
    // The next start knows the phone and its token.
    void ConnectByPhone(const std::string& phone, const std::string& token);
    // Once more on a new connection, as whoever logged in last.
    void HandleConnectServer();

    void HandleLogin();                        // asks for the roles
    void HandleSelelctRole(uint64_t roleGuid); // enters the world with one
    void DoServerSelect(int index);            // connects to one of the list's servers; the first for a wrong number
    void DoJumpServer2(uint32_t areaId);       // to another area, with m_SelcetRoleGUID
    void DoReLogin();                          // from the connection on, as m_UserName
    // No more than five in half a minute. Asking counts.
    bool IsCanAutoRelogin();
    // Nothing goes on by itself any more.
    void HandleError();

    // What the next start offers. The password is enciphered.
    void SaveUserName(const std::string& account);
    void SavePassword(const std::string& password, const std::string& account);
    void SaveAccount(); // both of the last password login
    // Of the messenger's account that logged in last; empty for others.
    std::string GetUnionID() const;
    static std::string GetPwd(const std::string& account);

private:
    friend class Singleton<AutoLoginHandle>;
    AutoLoginHandle() = default;
    void SendDigest(const std::string& account);

    std::string m_UserName, m_PassWord;                // as typed; secret
    std::optional<protocol::LoginReq3rd> m_tokenLogin; // the last one, for other servers
    std::string m_connectsWith;                        // the token that ConnectAs was given; secret
    std::vector<uint32_t> m_AutoLoginTick;
};

// The application on the phone gives each device one.
std::string DeviceId();
