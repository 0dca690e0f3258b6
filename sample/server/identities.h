// Who somebody is: the names, passwords, phones, codes and tokens of everybody, for the game's login, the account
// service and the portal alike. Servers that are given the same world know the same people. Any thread.
#pragma once

#include "sample/server/world_store.h"

#include <string>
#include <string_view>

namespace sample {

constexpr auto kSessionKind = "session"; // of the portal -> the account's name

struct Identities {
    // Capitals don't count in an account's name.
    static std::string KeyOf(std::string_view name);

    // {"userName", "cellphone", "digest" when there is a password, and what the portal shows}; null when nobody has
    // that name or phone.
    static nlohmann::json Find(const WorldStore& world, std::string_view account);
    // Where nobody has an account, everybody gets in.
    static bool AreNone(const WorldStore& world);

    static nlohmann::json Make(WorldStore& world, const std::string& name, const std::string& phone);
    static void Keep(WorldStore& world, const nlohmann::json& account);
    // Whoever had a token or a session logs in anew, but for the session that asks for it.
    static void SetPassword(WorldStore& world, nlohmann::json& account, std::string_view password,
                            std::string_view asker = {});
    static bool IsPassword(const nlohmann::json& account, std::string_view password);
    // The 16 bytes that the game's login goes by in place of the password; none without one.
    static std::string LoginDigest(const nlohmann::json& account);
    // A phone's number belongs to who has the phone: only a code makes it an account's name.
    static bool IsPhone(std::string_view name);

    // Lets its account in to the game.
    static std::string GiveToken(WorldStore& world, const nlohmann::json& account);
    static bool IsToken(const WorldStore& world, const nlohmann::json& account, std::string_view token);

    // By SMS, which here is the server's output.
    static void SendCode(WorldStore& world, const std::string& phone);
    // A few wrong ones spend it.
    static bool IsCode(WorldStore& world, const std::string& phone, std::string_view code);
    // The same, and a right one is good no more.
    static bool TakeCode(WorldStore& world, const std::string& phone, std::string_view code);
    // Still good; "" without one.
    static std::string CodeFor(const WorldStore& world, const std::string& phone);
};

std::string RandomText(std::string_view alphabet, int count);
std::string RandomId(); // 32 digits

} // namespace sample
