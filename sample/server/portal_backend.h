// Plays the portal's backend: checks each request's signatures and answers from a file.
//
// That file (sample/portal/answers.json) has one line for each request, named by verb and path:
//     "POST /smallTarget/getTemplateDetail": {"sign": "editionId requestKey", "entity": {...}}
//   sign    what the MD5 digest in "sign" is made of: arguments of the request, settings, or "=text"; "minute" is the
//           signature of the game log
//   entity  the answer; a text "@name" takes a list from "shared", "{server}" becomes this server's address
//   plain   the answer has no envelope
//   file    the request brings a picture
//   cookie  the answer opens a session
//   day     of the rows' times in a long list: 1 the days to come, -1 those gone
// Lists are served in the pages that the request asks for; long ones are made of a few rows (portal_lists.h). Once the
// world is kept, accounts and whatever people did there decide instead of the file (portal_features.h).
#pragma once

#include "common/json.h"
#include "sample/server/portal_accounts.h"
#include "sample/server/web_server.h"

#include <map>
#include <memory>
#include <set>

namespace sample {

class PortalBackend {
public:
    // `folder` has answers.json, and deployment.json with the keys. Throws when they can't be read.
    PortalBackend(const std::string& folder, const std::string& address);

    // From now on logins are real, and people find again what they did. "" keeps the world for this run only.
    void KeepWorld(const std::string& file);
    // What the last code by SMS to the phone was.
    std::string CodeFor(const std::string& phone) const;

    // What the file says of a request, named by verb and path. Null when it doesn't know it.
    const nlohmann::json& RuleOf(const std::string& request) const;

    WebAnswer Answer(const WebQuery& query);
    // The computer client that a phone logs in: a page with the code to scan, and the code alone.
    WebAnswer ClientPage(const WebQuery& query) const;

    // A picture that somebody handed in, by the last part of its address; "" for none.
    std::string Upload(const std::string& name) const;

    // Requests of sessions that were open until now are refused with code 106.
    void EndSessions();

    // Why requests were refused: one line each, for tests.
    std::vector<std::string> Faults() const;

    // The pages where an order is paid.
    WebAnswer Pay(const WebQuery& query);
    // The pages of the web, and what the lottery's page asks for.
    WebAnswer Page(const WebQuery& query);

    // Those of deployment.json.
    const nlohmann::json& Settings() const { return m_settings; }

private:
    std::string Fault(const WebQuery& query, const nlohmann::json& rule, const nlohmann::json& arguments) const;
    std::string Value(const std::string& word, const nlohmann::json& arguments) const;
    bool IsOpen(const std::string& session) const;
    nlohmann::json Entity(const std::string& path, const nlohmann::json& rule, const nlohmann::json& arguments,
                          const std::string& session, nlohmann::json& reply);

    void KeepUpload(const std::string& form, nlohmann::json& entity);

    const std::string m_address;
    nlohmann::json m_answers;
    nlohmann::json m_shared; // what several of them use
    nlohmann::json m_settings;
    mutable std::mutex m_lock;
    std::vector<std::string> m_faults;
    int m_session = 1;
    std::set<std::string> m_payPages;                                          // fetched ones
    std::map<std::string, std::pair<std::string, nlohmann::json>> m_lastDraws; // user -> turn and prize
    std::unique_ptr<WorldStore> m_world;
    std::unique_ptr<PortalAccounts> m_accounts;
};

// Lets the server answer everything below /api and /cloud, and what the other services of the portal are asked.
void ServePortal(WebServer& server, std::shared_ptr<PortalBackend> backend);

} // namespace sample
