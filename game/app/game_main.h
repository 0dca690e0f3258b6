// The root behaviour: the start scene carries it, and the whole game hangs on it.
#pragma once

#include "game/framework/behaviour_singleton.h"
#include "game/session/cloud_mode.h"

#include <map>
#include <string>
#include <string_view>

class GameMain : public MonoSingleton<GameMain>, public CloudMode {
public:
    void OnWake() override;
    void OnFrame() override;
    void OnLateFrame() override;
    void OnFocus(bool hasFocus) override;
    void OnQuit() override;
    bool SetField(std::string_view name, const nlohmann::json& value) override;

    // The host may call it.
    void OnMessage(std::string_view text);

    // Reads what the launcher handed over into the session: plain "user=… tock=…" words, or all in one enciphered text
    // under "kwz" or "cloud". `siteArguments` of the server list, parted by blanks, replace the program's own.
    using Arguments = std::vector<std::string>;
    static void ProcessCmdLine(const Arguments& arguments, std::string_view siteArguments);
    static std::map<std::string, std::string> ParseCmdLine(const Arguments& arguments);
    static void ParseKwzCmdLine(std::string_view value);
    static void ParseCloudCmdLine(std::string_view value);

private:
    bool UseTestResouce = false;
};

// Picks the part of the start scene that the program shows.
class GameMode : public engine::Behaviour {
public:
    enum eGameMode : int { Client, UIEditor };
    static inline eGameMode Mode = Client;

    void OnWake() override;
    bool SetField(std::string_view name, const nlohmann::json& value) override;
};
