// Counts the steps that people take on their way into the game: one object for each event. Main thread only.
//
//     TrackingDataHelper::Count(PayRegState::ENTET_GS);
#pragma once

#include <string>

enum class BuryPoint : int {
    PC_CRASH = 1,
    MULTI_LAUNCHER_START_TIME,
    LAUNCHER_ERROR,
    GMAME_DATA,
    MMPK_USE_FREQUENCY,
    LOGIN_REG_COUNT
};

enum class PayRegState : int {
    SELECT_LOGIN_TYPE = 1,
    SELECT_PHONE_LOGIN,
    GET_PHONE_CODE,
    PHONE_LOGIN_SUCCESS,
    SELECT_WECHAT_LOGIN,
    WECHAT_AUTH_SUCCESS,
    WECHAT_LOGIN_SUCCESS,
    SELECT_ACCOUNT_LOGIN,
    OPEN_REGISTER_ACCOUNT,
    REGISTER_ACCOUNT_SUCCESS,
    ACCOUNT_LOGIN_SUCCESS,
    ENTET_GS
};

class TrackingDataHelper {
public:
    explicit TrackingDataHelper(BuryPoint type);
    // A step of whoever isn't in the world yet, where the server list wants them counted.
    static void Count(PayRegState step);

    void SetUUID(std::string uuid) { m_UUID = std::move(uuid); }
    // To the address that the server list names. Nobody waits for the answer.
    void UploadData(PayRegState step, const std::string& userName, const std::string& info) const;

private:
    BuryPoint m_Type;
    std::string m_UUID;
};
