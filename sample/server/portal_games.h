// What the users of the portal's sample backend play: their records, and cloud devices that play on by themselves. It
// changes as the users change it, for as long as the server runs.
#pragma once

#include <nlohmann/json.hpp>

#include <map>
#include <optional>
#include <string>

namespace sample {

class PortalGames {
public:
    // `address` is where the server's pictures and lists are.
    explicit PortalGames(const std::string& address);

    // None for requests about other things.
    std::optional<nlohmann::json> Answer(const std::string& path, const nlohmann::json& arguments);

private:
    using Json = nlohmann::json;
    using Handler = Json (PortalGames::*)(const Json& arguments);
    static const std::map<std::string, Handler>& Handlers();

    Json Played(const Json&);
    Json AddPlayed(const Json& arguments);
    Json DeletePlayed(const Json& arguments);

    Json Devices(const Json& arguments);
    Json Device(const Json& arguments);
    Json DeviceOnServer(const Json& arguments);
    Json Stop(const Json& arguments);
    Json Rename(const Json& arguments);
    Json Merge(const Json& arguments);
    Json Newcomer(const Json&);
    Json Expired(const Json&);
    Json History(const Json& arguments);
    Json WithoutGain(const Json&);
    Json SwitchReportOff(const Json& arguments);
    Json Reports(const Json& arguments);

    Json* Find(const Json& id);
    void AddDevice(const std::string& name, int gameType, int hours);

    std::string m_address;
    Json m_played = Json::array(), m_devices = Json::array();
    int m_lastId = 800;
};

} // namespace sample
