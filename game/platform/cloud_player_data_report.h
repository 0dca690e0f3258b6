// What a cloud device tells its owner of the role that plays there: money, experience, place, whom it fights, what it
// gets, and who killed it. Every 5 seconds when something has changed, and at once when it dies or comes onto a map.
// Does nothing elsewhere. Main thread only.
#pragma once

#include "game/base/owner.h"

#include <cstdint>
#include <map>
#include <string>
#include <utility>

class Monster;

class CloudPlayerDataReport : public OwnedStore<CloudPlayerDataReport, Owner::Role> {
public:
    void Update(); // once a frame
    void Death(const std::string& killer);
    void EnterMap() { m_player_enter_map = true; }
    void PlayerAppear();
    void PlayerMove() { m_player_move = true; }
    void AttackNewMonster(const Monster* target);
    void KillNewMonster(const Monster* target);
    void AddNewItem(uint64_t guid, const std::string& name);

private:
    enum ReportType { TIMED_REPORT = 0, DEATH = 3, ENTER_MAP = 4 };
    using Names = std::map<uint64_t, std::string>;
    struct ItemInfo {
        std::string name;
        int64_t get_time = 0; // seconds since 1970
    };
    void ReportData(ReportType type);
    void Send(std::string body);
    // What has come since the last report; without a former value nothing has.
    static int64_t Gain(int64_t& before, int64_t now);

    uint32_t m_report_tick = 0; // game clock
    bool m_player_enter_map = false, m_player_move = false;
    // Of this time between two reports, by their ids.
    Names m_last_attacked_monsters, m_attacked_monsters, m_wounded_monsters, m_killed_monsters;
    std::map<uint64_t, ItemInfo> m_new_items;
    int64_t m_gold = 0, m_ingot = 0, m_integral = 0, m_level = 0;
    std::string m_killer_name;
    int m_player_px = 0, m_player_py = 0;
    int seq = 0;
};
