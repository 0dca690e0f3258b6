#include "sample/server/identities.h"

#include "common/digest.h"
#include "common/letter_case.h"

#include <fmt/format.h>

#include <algorithm>
#include <ctime>
#include <random>

namespace sample {
namespace {

constexpr auto kAccountKind = "account";
constexpr auto kTokenKind = "token"; // of an account
constexpr auto kCodeKind = "code";   // by phone
constexpr int64_t kCodeLasts = 600;  // seconds

std::string DigestOf(const Json& account, std::string_view password)
{
    return common::Md5Hex(Identities::KeyOf(account["userName"].get<std::string>()).append(password));
}

} // namespace

std::string RandomText(std::string_view alphabet, int count)
{
    std::random_device random;
    std::string text;
    while (count-- > 0)
        text += alphabet[std::uniform_int_distribution<size_t>(0, alphabet.size() - 1)(random)];
    return text;
}

std::string RandomId()
{
    return RandomText("0123456789abcdef", 32);
}

std::string Identities::KeyOf(std::string_view name)
{
    return common::SmallLetters(std::string(name));
}

Json Identities::Find(const WorldStore& world, std::string_view account)
{
    Json byPhone;
    for (auto& [name, known] : world.All(kAccountKind, "")) {
        if (KeyOf(name) == KeyOf(account))
            return std::move(known);
        if (!account.empty() && known["cellphone"] == account)
            byPhone = std::move(known);
    }
    return byPhone;
}

bool Identities::AreNone(const WorldStore& world)
{
    return world.All(kAccountKind, "").empty();
}

Json Identities::Make(WorldStore& world, const std::string& name, const std::string& phone)
{
    const size_t number = world.All(kAccountKind, "").size() + 1;
    const Json made{{"userName", name},
                    {"nickName", name},
                    {"cellphone", phone},
                    {"userId", 10000 + number},
                    {"platformUsrId", 880000 + number},
                    {"headImg", ""}};
    Keep(world, made);
    return made;
}

void Identities::Keep(WorldStore& world, const Json& account)
{
    world.Put(kAccountKind, "", account["userName"].get<std::string>(), account);
}

void Identities::SetPassword(WorldStore& world, Json& account, std::string_view password, std::string_view asker)
{
    account["digest"] = DigestOf(account, password);
    Keep(world, account);
    world.RemoveAll(kTokenKind, KeyOf(account["userName"].get<std::string>()));
    for (const auto& [session, name] : world.All(kSessionKind, ""))
        if (name == account["userName"] && session != asker)
            world.Remove(kSessionKind, "", session);
}

bool Identities::IsPassword(const Json& account, std::string_view password)
{
    return account.value("digest", "") == DigestOf(account, password);
}

std::string Identities::LoginDigest(const Json& account)
{
    const std::string digits = account.value("digest", "");
    std::string bytes;
    for (size_t at = 0; at + 1 < digits.size(); at += 2)
        bytes += char(std::stoi(digits.substr(at, 2), nullptr, 16));
    return bytes;
}

bool Identities::IsPhone(std::string_view name)
{
    return name.size() == 11 && std::ranges::all_of(name, [](char letter) { return letter >= '0' && letter <= '9'; });
}

std::string Identities::GiveToken(WorldStore& world, const Json& account)
{
    const std::string token = "sample-token-" + RandomId();
    world.Put(kTokenKind, KeyOf(account["userName"].get<std::string>()), token, true);
    return token;
}

bool Identities::IsToken(const WorldStore& world, const Json& account, std::string_view token)
{
    return !world.Get(kTokenKind, KeyOf(account["userName"].get<std::string>()), token).is_null();
}

void Identities::SendCode(WorldStore& world, const std::string& phone)
{
    const std::string code = RandomText("0123456789", 5);
    world.Put(kCodeKind, "", phone, {{"code", code}, {"tries", 5}, {"at", int64_t(std::time(nullptr))}});
    fmt::print("SMS to {}: your code is {}\n", phone, code);
}

bool Identities::IsCode(WorldStore& world, const std::string& phone, std::string_view code)
{
    Json sent = world.Get(kCodeKind, "", phone);
    if (phone.empty() || sent.is_null() || sent["tries"] == 0 ||
        std::time(nullptr) - sent.value("at", int64_t(0)) > kCodeLasts)
        return false;
    if (sent["code"] == code)
        return true;
    sent["tries"] = sent["tries"].get<int>() - 1;
    world.Put(kCodeKind, "", phone, sent);
    return false;
}

bool Identities::TakeCode(WorldStore& world, const std::string& phone, std::string_view code)
{
    const bool isRight = IsCode(world, phone, code);
    if (isRight)
        world.Remove(kCodeKind, "", phone);
    return isRight;
}

std::string Identities::CodeFor(const WorldStore& world, const std::string& phone)
{
    const Json sent = world.Get(kCodeKind, "", phone);
    return sent.is_null() ? "" : sent["code"].get<std::string>();
}

} // namespace sample
