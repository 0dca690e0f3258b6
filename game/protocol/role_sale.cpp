/*
 * Maps the codes of a role sale to their Chinese texts, and checks what the seller typed in a
 * fixed order: that the phone code is present, the length of the ID ending, then the ending
 * itself.
 */
#include "game/protocol/role_sale.h"

#include <algorithm>

namespace protocol {

std::string_view TextOf(e_Client_Err error)
{
    switch (error) {
    case e_Client_Err_IdCardCheck_Count:
        return "身份证位数不对";
    case e_Client_Err_IdCardCheck_Match:
        return "身份证不匹配";
    case e_Client_Err_CheckVerifyCode_Empty:
        return "验证码不能为空";
    case e_Client_Err_MessageBox_SellRole:
        return "弹窗上架确认";
    case e_Client_Err_MessageBox_CancelSellRole:
        return "弹窗上架取消";
    default:
        return {};
    }
}

e_Client_Err CheckSeller(std::string_view verifyCode, std::string_view lastSix, std::string_view idCardNumber)
{
    constexpr size_t kAsked = 6;
    if (verifyCode.empty())
        return e_Client_Err_CheckVerifyCode_Empty;
    if (lastSix.size() != kAsked)
        return e_Client_Err_IdCardCheck_Count;
    // Folds ASCII letters only, so that 31345x fits a number ending in 31345X.
    const auto upper = [](char letter) { return letter >= 'a' && letter <= 'z' ? char(letter - 32) : letter; };
    // The size test must stand first: with fewer than six characters, end() - kAsked would point
    // before the beginning.
    const bool isSame =
        idCardNumber.size() >= kAsked && std::equal(lastSix.begin(), lastSix.end(), idCardNumber.end() - kAsked,
                                                    [&](char one, char other) { return upper(one) == upper(other); });
    return isSame ? e_Client_Err_None : e_Client_Err_IdCardCheck_Match;
}

} // namespace protocol
