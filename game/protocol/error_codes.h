// The codes in which the servers report failures.
#pragma once

#include <cstdint>
#include <string_view>

namespace protocol {

enum EErrCode : int32_t {
#define ERROR_CODE(name, number, text) name = number,
#include "game/protocol/error_codes.inc"
#undef ERROR_CODE
};

// The text that a person sees; empty for an unknown code.
class CErrInfo {
public:
    static std::string_view GetErrDesc(int32_t code);
};

} // namespace protocol
