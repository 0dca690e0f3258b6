// Small answers and deeds that windows, messages and scripts share: names and pictures of players, what may be typed
// into the account's fields, and web pages outside the game.
#pragma once

#include "engine/core/routine.h"

#include <cstdint>
#include <string>
#include <string_view>

struct Tools {
    // ---- Players

    static constexpr int MAX_TRADEP2P_GRIDDIS = 10; // tiles between two who trade

    // 0, empty and -1 when there is no such role.
    static uint64_t GetPlayerHeroGUID();
    static std::string GetPlayerSelfFamilyName();
    static int64_t GetPlayerSelfMoney();
    static bool GetSelfTeamSwitch(); // may be invited
    static bool IsTarAndSelfAlive(uint64_t role);
    static int32_t GetPlayerGridDisToSelf(uint64_t role); // tiles

    static std::string GetPlayerProfession(int job);
    static std::string GetPlayerGender(int gender);
    // The portrait of that number. Scripts may know better.
    static int64_t GetTeamHeaderImageID(int32_t header, int gender);
    static void ChangeAttacMode(int mode);
    static void HeroSummon(uint64_t hero);
    static void HeroQuite(uint64_t hero);

    // ---- What is typed. The first two tell the player what is wrong.

    static bool CheckPassword(std::string_view text);
    static bool CheckAccount(std::string_view text);
    static bool CheckPhone(std::string_view text);
    static bool CheckPhoneVerifyCode(std::string_view text);
    static bool CheckTrueName(std::string_view text);
    static bool CheckIDCard(std::string_view text);

    // ---- The phone around the game

    // In the phone's browser: http and https only, which is added when it's missing. Never on a cloud device.
    static void OpenUrl(std::string address);
    static void OpenRechargeUrl();
    // Shows what is on the screen now to friends in the messenger: scene 0 to one of them, 1 to all.
    static engine::Routine WechatShareCapture(int scene, std::string path);

    static std::string GetMiniMapFullPath(std::string_view file);
};
