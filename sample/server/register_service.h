// The account service behind the gateway: new accounts, codes by SMS, bound phones, forgotten passwords; and the check
// of real names on the web.
#pragma once

#include "sample/server/kept_records.h"
#include "sample/server/web_server.h"

#include <memory>
#include <string>
#include <string_view>

namespace sample {

class RegisterService {
public:
    explicit RegisterService(std::shared_ptr<KeptRecords> kept) : m_kept(std::move(kept)) {}

    // Empty for a request that has nothing to do with accounts.
    std::string Answer(const std::string& request);

private:
    std::shared_ptr<KeptRecords> m_kept;
};

// Names are asked for when a game server wants them. Any thread.
struct RealNames {
    static bool IsKnown(const std::string& token);
    static void Serve(WebServer& web); // below "/accounts"
};

// The page "/accounts/login", by which the game logs in whoever writes down a name and its password. A name that nobody
// has is his from then on.
void ServeLoginPage(WebServer& web, std::shared_ptr<WorldStore> world);

} // namespace sample
