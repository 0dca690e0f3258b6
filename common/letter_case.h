// Names that people write in capitals or not.
#pragma once

#include <string>

namespace common {

// Only the letters of ASCII change, in every locale.
inline std::string SmallLetters(std::string text)
{
    for (char& letter : text)
        if (letter >= 'A' && letter <= 'Z')
            letter = char(letter + ('a' - 'A'));
    return text;
}

} // namespace common
