// Who plays has told his real name. The login server says what it knows of the account; a web service checks names and
// identity cards, and may take a moment. Main thread only.
#pragma once

#include "game/base/owner.h"

#include <nlohmann/json_fwd.hpp>

#include <cstdint>
#include <functional>
#include <initializer_list>
#include <optional>
#include <string>
#include <string_view>
#include <utility>

enum class URL_TYPE : int;

class IdCardVerify : public OwnedStore<IdCardVerify, Owner::Account> {
public:
    std::string m_AccountId; // of the current login
    std::string m_Index;     // the server's token for the check; secret
    int m_RealnameStatus = 0;

    // After the login: on to the roles, or to what the status asks for.
    void CheckIdentity();
    void CompleteAnti(); // on to the roles
    void ReturnToLogin();
    void GoOn();

    // The window of the check sends this; the answer appears there.
    void AntiAddiction(const std::string& trueName, const std::string& idCard);
    // How far the check is: 1 under way, 3 not begun; 100000 when nobody knows. Asks at most once in five seconds, and
    // answers what it knows in between.
    using IdStateCB = std::function<void(int state)>;
    void CheckVerifyStateAPI(const std::string& luaCallbackFuncName, IdStateCB done);
    void Update(); // each frame
    // A payment was refused: because of the name, or for another reason that the text tells.
    void CheckPayment(int code, const std::string& text);
    // Opens the window of the check in the middle of the game.
    static void VerifyInGame();

private:
    // The answer's data; none without an answer, null for one that nobody can read.
    using Answer = std::function<void(const std::optional<nlohmann::json>& data)>;
    using Fields = std::initializer_list<std::pair<std::string_view, std::string>>;
    void Ask(URL_TYPE type, const char* tag, Fields fields, Answer done) const;
    void CheckVerifyState();
    void AntiMessageBox(int text, void (IdCardVerify::*then)());
    void GoToIdentity();

    std::optional<uint32_t> m_CheckVerifyStateTick; // game clock
    std::optional<uint32_t> m_askAgainAt;           // the same
    int m_CheckVerifyLastState = 100000;
};
