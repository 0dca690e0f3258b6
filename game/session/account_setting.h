// How the player logged in last, in each server area. Everybody shares the one record and sees the others' changes.
// Main thread only.
#pragma once

#include "game/util/tables/data_pools.h"

#include <string>

enum LAST_LOGIN_TYPE : int { LOGIN_NOT, LOGIN_ACCOUT, LOGIN_WX, LOGIN_QQ, LOGIN_PHONE };

struct AccountSetting {
    std::string m_WXToken; // the tokens are secret: enciphered in the file, never logged
    std::string m_WXNickName;
    int32_t m_LastLoginAccoutType = LOGIN_NOT;
    std::string m_PhoneNum;
    std::string m_PhoneLoginToken;
    std::string m_WifiAccessToken;
    DATA_ROW_FIELDS(AccountSetting, {"m_WXToken", &Self::m_WXToken}, {"m_WXNickName", &Self::m_WXNickName},
                    {"m_LastLoginAccoutType", &Self::m_LastLoginAccoutType}, {"m_PhoneNum", &Self::m_PhoneNum},
                    {"m_PhoneLoginToken", &Self::m_PhoneLoginToken}, {"m_WifiAccessToken", &Self::m_WifiAccessToken})
};

class AccountSettingDataPool : public ListDataPool<AccountSetting> {
public:
    static AccountSettingDataPool& Instance();
    std::string Path() const override { return "../../Config/AccountSetting.xml"; }
    std::string DesName() const override { return "账号设置"; }
    std::string ItemName() const override { return "root/class/group"; }
    PathType CfgPathType() const override { return PathType::Config; }

    // Read at the first call; without a file the defaults hold.
    AccountSetting& GetAccountSetting();
    void SaveAccountSetting();
};
