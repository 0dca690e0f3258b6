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
// Lists are served in the pages that the request asks for.
#pragma once

#include "sample/server/portal_accounts.h"
#include "sample/server/portal_games.h"
#include "sample/server/web_server.h"

#include <nlohmann/json.hpp>

#include <memory>

namespace sample {

class PortalBackend {
public:
    // `folder` has answers.json, and deployment.json with the keys. Throws when they can't be read.
    PortalBackend(const std::string& folder, const std::string& address);

    // From now on logins are real: the accounts of the file decide, not the answers. "" keeps them for this run only. What
    // the users play is real as well.
    void KeepAccounts(const std::string& file);
    // What the last code by SMS to the phone was.
    std::string CodeFor(const std::string& phone) const;

    WebAnswer Answer(const WebQuery& query);
    // The computer client that a phone logs in: a page with the code to scan, and the code alone.
    WebAnswer ClientPage(const WebQuery& query) const;

    // Requests of sessions that were open until now are refused with code 106.
    void EndSessions();

    // Why requests were refused: one line each, for tests.
    std::vector<std::string> Faults() const;

private:
    std::string Fault(const WebQuery& query, const nlohmann::json& rule, const nlohmann::json& arguments) const;
    std::string Value(const std::string& word, const nlohmann::json& arguments) const;
    bool IsOpen(const std::string& session) const;
    nlohmann::json Entity(const nlohmann::json& rule, const nlohmann::json& arguments, nlohmann::json& reply) const;

    nlohmann::json m_answers;
    nlohmann::json m_settings;
    mutable std::mutex m_lock;
    std::vector<std::string> m_faults;
    int m_session = 1;
    std::unique_ptr<PortalAccounts> m_accounts;
    std::unique_ptr<PortalGames> m_games;
    const std::string m_address;
};

// Lets the server answer everything below /api and /cloud, and what the other services of the portal are asked.
void ServePortal(WebServer& server, std::shared_ptr<PortalBackend> backend);

} // namespace sample
