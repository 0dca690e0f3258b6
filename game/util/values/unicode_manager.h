// Which characters players may type: those of ASCII and code page 936.
#pragma once

#include "common/encoding.h"

class UnicodeManager {
public:
    static bool IsGbkValid(char32_t character)
    {
        constexpr char32_t kWideBlank = 0x3000;
        return character <= 127 ||
               (character != kWideBlank && common::DoubleByteCode(character, common::Encoding::Gb2312) > 0xFF);
    }
};
