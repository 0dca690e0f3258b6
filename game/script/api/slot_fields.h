// Single fields of a slot, by the numbers that scripts know (ITEMGUIDATA_ITEMGUID and so on). False for a slot that is
// gone and for an unknown number.
#pragma once

#include <cstdint>

bool GetSlotField(uint32_t slot, int field); // into LuaRet
bool SetSlotField(uint32_t slot, int field); // to LuaArg
