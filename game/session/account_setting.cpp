#include "game/session/account_setting.h"

#include "game/base/debug.h"
#include "game/util/files/crypto.h"
#include "game/util/files/path_utility.h"

#include <utility>

namespace {

constexpr std::string AccountSetting::* kSecrets[] = {&AccountSetting::m_WXToken, &AccountSetting::m_PhoneLoginToken,
                                                      &AccountSetting::m_WifiAccessToken};

std::string Path()
{
    std::string path;
    PathUtility::GetRealPath("AccountSetting.xml", path, PathType::Config, true);
    return path;
}

// Files from earlier versions have them in the clear.
std::string Decipher(const std::string& text)
{
    try {
        return text.empty() ? text : Crypto::AESDecrypt(text, common::Encoding::Utf8, Crypto::Key(), Crypto::IvKey());
    } catch (const std::exception&) {
        return text;
    }
}

} // namespace

POOL_INSTANCE(AccountSettingDataPool)

AccountSetting& AccountSettingDataPool::GetAccountSetting()
{
    if (Count() == 0) {
        if (!ReadOwnFile(::Path()))
            Add(AccountSetting());
        for (const auto secret : kSecrets)
            Get(0)->*secret = Decipher(Get(0)->*secret);
    }
    return *Get(0);
}

void AccountSettingDataPool::SaveAccountSetting()
{
    AccountSetting& setting = GetAccountSetting();
    const AccountSetting plain = setting;
    for (const auto secret : kSecrets)
        if (std::string& text = setting.*secret; !text.empty())
            text = Crypto::AESEncrypt(text, common::Encoding::Utf8, Crypto::Key(), Crypto::IvKey());
    ToXml(::Path());
    setting = plain;
}
