// What the numbers over those who were hit stand for.
#pragma once

#include <cstdint>

// `other` is over someone else, `self` over the player; zhiming are critical hits, mianyi immune ones.
enum HurtType : int32_t {
    other_small_num,
    other_zhiming_num,
    other_ewaishanghai_num,
    self_small_num,
    self_zheming_num,
    self_ewaishanghai_num,
    add_hp_num,
    add_exp_num,
    other_miss,
    self_miss,
    other_mianyi,
    self_mianyi,
    self_zheming_num2,
    other_zhiming_num2,
    self_attach_num,
    other_attach_num,
    other_attach_num1,
    other_attach_num9 = other_attach_num1 + 8,
    other_attach_ex_num1 = 25,
    other_attach_ex_num10 = 34,
    mp_num = 35,
    mp_num_add,
    hurt_type_end,
    hurt_none = -1,
};
