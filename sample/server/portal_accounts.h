// The accounts behind the portal's sample backend: registration, every way to log in, real names, and the computer
// client that a phone logs in.
#pragma once

#include "sample/server/world_store.h"

#include <map>
#include <optional>
#include <string>

namespace sample {

class PortalAccounts {
public:
    // A new world gets its first accounts.
    explicit PortalAccounts(WorldStore& store);

    struct Reply {
        int code = 0; // 0: done
        std::string message;
        nlohmann::json entity;
        std::string session; // opened by this reply
    };
    // None for requests that have nothing to do with accounts. `session` is the request's, "" without one.
    std::optional<Reply> Answer(const std::string& path, const nlohmann::json& arguments, const std::string& session);

    bool IsOpen(const std::string& session) const { return !UserName(session).empty(); }
    // Whose session it is; "" when it has ended.
    std::string UserName(const std::string& session) const;
    void EndSessions();

    // What the last code sent to the phone was, for tests.
    std::string CodeFor(const std::string& phone) const;

    // The computer client: a code to scan, and who it is logged in as.
    std::string ClientCode() const;
    std::string ClientUser() const { return m_clientUser; }

private:
    using Json = nlohmann::json;
    using Handler = Reply (PortalAccounts::*)(const Json& arguments, const std::string& session);
    static const std::map<std::string, Handler>& Handlers();

    Reply SendCode(const Json& arguments, const std::string&);
    Reply Login(const Json& arguments, const std::string&);
    Reply MobileLogin(const Json& arguments, const std::string&);
    Reply OneClickLogin(const Json& arguments, const std::string&);
    Reply WechatLogin(const Json& arguments, const std::string&);
    Reply WechatAssociate(const Json& arguments, const std::string&);
    Reply Register(const Json& arguments, const std::string&);
    Reply EditPassword(const Json& arguments, const std::string& session);
    Reply CheckLogin(const Json&, const std::string& session);
    Reply CheckToken(const Json&, const std::string& session);
    Reply BindInfo(const Json&, const std::string& session);
    Reply AccountStatus(const Json&, const std::string& session);
    Reply ApproveName(const Json& arguments, const std::string& session);
    Reply AccountInfos(const Json& arguments, const std::string&);
    Reply ScanCode(const Json& arguments, const std::string& session);
    Reply BindClient(const Json& arguments, const std::string& session);
    Reply CheckBindPhone(const std::string& account) const;
    Reply SendBindCode(const Json& arguments, const std::string& session);
    Reply BindPhone(const Json& arguments, const std::string& session);
    Reply UnbindPhone(const Json& arguments, const std::string& session);
    Reply RecheckCode(const Json& arguments, const std::string&);
    Reply ChangeProfile(const Json& arguments, const std::string& session);
    Reply CheckAppeal(const Json& arguments, const std::string&);
    Reply PrepareAppeal(const Json& arguments, const std::string&);
    Reply CheckAppealCode(const Json& arguments, const std::string&);
    Reply Appeal(const Json& arguments, const std::string&);

    // By name or phone; null when nobody has it.
    Json Find(const std::string& account) const;
    Json UserOf(const std::string& session) const { return Find(UserName(session)); }
    Json Make(const std::string& account, const std::string& phone);
    void Keep(const Json& account);
    void SetPassword(Json& account, const std::string& password);
    Reply Open(const Json& account, bool isNew);
    void Send(const std::string& phone);
    bool TakeCode(const std::string& phone, const std::string& code);

    WorldStore& m_store;
    std::string m_client; // the id that the computer client shows now
    std::string m_clientUser;
};

} // namespace sample
