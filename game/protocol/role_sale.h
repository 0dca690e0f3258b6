// What is checked before a role is offered on the market: the person, by a code from the phone and the end of the ID
// number, and the price.
#pragma once

#include "game/protocol/message.h"

#include <optional>
#include <string_view>

namespace protocol {

// Also the codes under which the scripts hear of them.
enum e_Client_Err {
    e_Client_Err_None,
    e_Client_Err_IdCardCheck_Count,
    e_Client_Err_IdCardCheck_Match,
    e_Client_Err_CheckVerifyCode_Empty,
    e_Client_Err_MessageBox_SellRole,
    e_Client_Err_MessageBox_CancelSellRole,
};
std::string_view TextOf(e_Client_Err error);

// The first fault of what the player typed. `idCardNumber` is the whole number as the server gave it; without one
// nobody can be recognised.
e_Client_Err CheckSeller(std::string_view verifyCode, std::string_view lastSix, std::string_view idCardNumber);

// A typed whole price in hundredths, as all requests of the market carry it. None below 1 and beyond what the field
// holds.
template <class Field>
std::optional<Field> InHundredths(i64 price)
{
    Field result;
    if (price < 1 || __builtin_mul_overflow(price, i64(100), &result))
        return {};
    return result;
}

} // namespace protocol
