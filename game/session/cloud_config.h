// What a client on a cloud device is started with. Main thread only.
#pragma once

#include "game/base/door.h"
#include "game/base/singleton.h"

#include <cstdint>
#include <functional>
#include <set>
#include <string>
#include <string_view>
#include <utility>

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
    // Loads the player's settings from it at once.
    void set_cloud_game_config_file(std::string path)
    {
        m_configFile = std::move(path);
        LoadGameConfig(m_configFile);
    }
    static inline Door<void(const std::string& path)> LoadGameConfig{"the player's settings on a cloud device"};

    // When the player's role last died (game clock), and by whose hand; 0 and empty while it lives.
    uint32_t died_tick = 0;
    std::string killer_name;

    // Which of a role's own values the scripts want to have on all its devices. False for one that is there already.
    bool add_sync_custom_data(std::string_view key) { return m_syncCustomData.emplace(key).second; }

private:
    std::string m_configFile;
    std::set<std::string, std::less<>> m_syncCustomData;
};
