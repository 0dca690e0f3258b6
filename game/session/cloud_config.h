// What a client on a cloud device is started with, and what its player chose on his phone. Main thread only.
#pragma once

#include "game/base/singleton.h"
#include "game/util/global_config.h"

#include <nlohmann/json_fwd.hpp>

#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <set>
#include <string>
#include <string_view>

// The file that the phone's client made of its own settings.
struct CloudGameConfig {
    GlobalVarConfig GlobalVar;
    std::shared_ptr<const nlohmann::json> GameSetting; // an object for each group of settings

    // The launchers' reports of use, which go on from here.
    struct Report {
        std::string url;
        std::shared_ptr<nlohmann::ordered_json> data; // none when the phone had no report
    };
    Report gametime, start;
    int day = 0; // since 1970
    int launcher_type = 0;

    // What the scripts keep for the role.
    std::map<std::string, int32_t> customNumbers;
    std::map<std::string, std::string> customTexts;
};

class CloudConfig : public Singleton<CloudConfig> {
public:
    uint32_t zone_id = 0;
    std::string user_account;
    uint32_t cloud_game_type = 0;
    uint64_t cloud_space_resource_id = 0;
    uint64_t cloud_session_id = 0;
    uint16_t cloud_port = 0;      // of the controller, on the device itself
    uint64_t cloud_role_guid = 0; // 0: the last role, or a new one
    std::string cloud_role_name;
    std::string cloud_game_file;
    std::string cloud_trace_id;
    std::string cloud_game_config_dir; // writable; the log goes there
    std::string cloud_game_player_data_report_domain;
    bool cloud_online_debug = false;

    const std::string& cloud_game_config_file() const { return m_configFile; }
    // Reads it at once. One that can't be used is logged, and what was read before stays.
    void set_cloud_game_config_file(std::string path);
    // None elsewhere, and without a file.
    CloudGameConfig* GetCloudConfigPtr() const { return m_gameConfig.get(); }

    // When the player's role last died (game clock), and by whose hand; 0 and empty while it lives.
    uint32_t died_tick = 0;
    std::string killer_name;

    // Which of a role's own values the scripts want to have on all its devices. False for one that is there already.
    bool add_sync_custom_data(std::string_view key) { return m_syncCustomData.emplace(key).second; }

private:
    void load_game_config();

    std::string m_configFile;
    std::shared_ptr<CloudGameConfig> m_gameConfig;
    std::set<std::string, std::less<>> m_syncCustomData;
};
