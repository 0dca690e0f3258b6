// Requests whose answers depend on what people did before. A feature is a source with rows: a path and the function
// that answers it. Whatever it remembers lies in the store, by the user's name. Each request also has a line in
// answers.json (portal_backend.h), or it is refused before it comes here.
#pragma once

#include "sample/server/world_store.h"

#include <algorithm>
#include <span>

namespace sample {

struct PortalCall {
    const nlohmann::json& arguments;
    const std::string& user;      // "": nobody is logged in
    const nlohmann::json& rows;   // what answers.json has for it: a list's rows, or the entity
    const nlohmann::json& shared; // what answers.json has for several
    WorldStore& store;

    std::string Text(const char* argument) const;
    int Number(const char* argument, int otherwise = 0) const;
    // What `shared` tells of the user's past: nothing for a newcomer.
    nlohmann::json Past(const char* list) const;
};

// Three people have been here for long. Whoever opens an account begins with nothing.
bool HasPast(const std::string& user);

// Ends the request: the user reads why.
struct PortalRefusal {
    std::string reason;
    int code = 9100;
};

struct PortalRow {
    const char* path;
    nlohmann::json (*answer)(const PortalCall& call);
};

std::span<const PortalRow> HallRows();   // searches, adverts and versions
std::span<const PortalRow> GameRows();   // played and followed
std::span<const PortalRow> DeviceRows(); // in the cloud
std::span<const PortalRow> CommentRows();
std::span<const PortalRow> PointsRows();  // earned and spent
std::span<const PortalRow> MissionRows(); // and the coupons that they bring
std::span<const PortalRow> MessageRows(); // and the feedback that some answer
std::span<const PortalRow> InviteRows();  // and rankings
std::span<const PortalRow> OrderRows();   // for cloud devices

// The order behind a page that pays it; null without one.
nlohmann::json OrderToPay(const WorldStore& store, const std::string& orderNo);
// What a user does on that page. "" when there is no such order.
std::string PayOrder(WorldStore& store, const std::string& orderNo);
// Ten points for one of the lottery's prizes: its name, or null without the points.
nlohmann::json DrawPrize(const PortalCall& call);

// A field as text; "" without one.
std::string TextOf(const nlohmann::json& record, const char* field);
std::string TimeText(int64_t secondsFromNow = 0, const char* format = "%Y-%m-%d %H:%M:%S");
// The same in days of the calendar, some of which have 23 or 25 hours.
std::string DayText(int fromToday, const char* format = "%Y-%m-%d");

// The user's records of a kind, the newest first. They begin with those `atFirst`, of which the last is the oldest.
nlohmann::json RecordsOf(const PortalCall& call, const char* kind, const char* key, const nlohmann::json& atFirst);

// What several features do.
int PointsOf(const WorldStore& store, const std::string& user);
void ChangePoints(WorldStore& store, const std::string& user, int by, const std::string& why);
// Returns its id.
int GiveCoupon(const PortalCall& call, nlohmann::json coupon);
// A new device, or with its id more days for an old one.
void GiveDevice(WorldStore& store, const std::string& user, int id, int gameType, int days);
size_t CountDevices(const PortalCall& call);
// Whether one of the user's devices plays there.
bool IsOnCloud(const PortalCall& call, const nlohmann::json& serverId);
// Null for none.
nlohmann::json VersionWithId(const PortalCall& call, int id);
// The next number for something new, over all users.
int NewNumber(WorldStore& store, const std::string& kind, int first);

} // namespace sample
