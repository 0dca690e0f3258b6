// What the launchers that start the game want to know: who plays, for how long, who registered and paid. And what the
// maker wants to know: payments and downloads that fail. Main thread only.
#pragma once

#include "game/base/singleton.h"

#include <nlohmann/json_fwd.hpp>

#include <cstdint>
#include <map>
#include <string>
#include <string_view>

class GameReport : public Singleton<GameReport> {
public:
    // Once a frame. Looks at the clock every 600 frames.
    void Update();

    // After each login. The time of play counts anew for another user.
    void SetUserId(uint32_t userId);

    void ReportLogin();
    void ReportRegister(const std::string& userId, const std::string& account);
    void ReportPay(uint32_t money, uint32_t source, std::string_view orderNo);
    void ReportWebSiteError(const std::string& ip, const std::string& port, const std::string& message, int protocolId,
                            const std::string& request);
    void ReportResError(const std::string& bundle, const std::string& path, const std::string& address);

    // Of the way that the user came: "zoz_gid", "trace_id", …; "0" for what isn't known.
    std::string RjPointValue(std::string_view key) const;

    // A report as it goes out, for a cloud device that goes on reporting in this client's place.
    struct GameReportData {
        std::string url, data;
    };
    GameReportData GetGameTimeSendReportData() const;
    GameReportData GetStartSendReportData() const;
    static int GetDay(); // since 1970, in UTC
    int64_t GetGameTimeLastReportTick() const { return m_ReportTimeTick; }

private:
    friend class Singleton<GameReport>;
    GameReport();

    bool CanReport() const;
    nlohmann::ordered_json Head() const;
    std::string EventBody(int type, int subType, const nlohmann::ordered_json& represent) const;
    void SendEvent(int type, int subType, const nlohmann::ordered_json& represent, const std::string& tag) const;
    std::string PlayTimeBody() const;
    void ReportUserPlayTime();
    void PlanNextDayStart(int& lastDay);
    bool IsNextDayStartDue();
    void UpdateOnCloud();
    void SendMonitorReport(int type, int subType, const nlohmann::ordered_json& content, const std::string& tag) const;

    std::map<std::string, std::string, std::less<>> m_RjPointMap;
    std::string m_ReportUserUniqueId;
    uint32_t m_UserId = 0;
    int m_SystemTickCount = 0;
    int64_t m_ReportTimeTick = 0; // seconds since 1970
    int m_ReportTimeCount = 0;
    int m_LastDay;
    // The first report of a day comes at a time of its own, so that not all clients report at midnight.
    bool m_hasNextDayStart = false;
    uint32_t m_NextDayStartFrom = 0, m_NextDayStartDelay = 0; // game clock
};
