// The numbers by which the servers, the tables and the scripts name things.
#pragma once

#include "game/protocol/message.h"

namespace protocol {

// ---- Roles

enum gender_type : u8 { gender_null, gender_male, gender_female };
// 0 stands for no job and the jobs run from 1 to 4, so job_max is an upper bound and not their
// number.
enum job_type : u8 { job_nullptr, job_warrior, job_mage, job_tao, job_archer, job_max };

// Clockwise; up is towards the servers' row 0.
enum DIR : u8 { DIR_UP, DIR_RUP, DIR_R, DIR_RD, DIR_D, DIR_LD, DIR_L, DIR_LU };

// The servers know the first two. 2 from them puts a role on its tile at once.
enum move_type : int {
    // Starting at -1 puts move_walk at 0, move_run at 1 and move_rush at the 2 mentioned above.
    move_unknow = -1,
    move_walk,
    move_run,
    move_rush,
    move_fly,
    move_ride,
    move_swim,
    move_swim_fast,
    move_jump,
    move_skill,
    move_follow,
};

// The position is the number, from 0 for atk_mode_all to 6 for atk_mode_camp. A mode put in
// between would renumber those behind it.
enum atk_mode_type : u8 {
    atk_mode_all,
    atk_mode_peace,
    atk_mode_team,
    atk_mode_guild,
    atk_mode_pk,
    atk_mode_alliance,
    atk_mode_camp,
};

enum relive_type : u8 { relive_skill, relive_local, relive_map, relive_dungeon };
enum stall_state_type : u8 { stall_state_null, stall_state_ready, stall_state_ok };
// With friend at 0 and team at 1, the last value is also the number of switches and can size an
// array.
enum player_switch_type : u8 { player_switch_type_friend, player_switch_type_team, player_switch_type_max };

// What the hero companion does.
enum CLIENT_HERO_STATE : u8 {
    // Idle is 0, so a zeroed state reads as a companion that does nothing.
    CLIENT_DUMMY_STATE_IDLE,
    CLIENT_DUMMY_STATE_CONTROL,
    CLIENT_DUMMY_STATE_FOLLOW,
    CLIENT_DUMMY_STATE_FIGHT,
    CLIENT_DUMMY_STATE_PROTECT,
};

// A role's attributes. Behind the named ones come pairs, each of an attribute's number and its value, then those that
// scripts use as they like.
enum role_attr : int {
    // clang-format off
    role_level, role_job, role_hp, role_max_hp, role_mp, role_max_mp, role_max_phy_def, role_min_phy_def,
    // Up to role_can_be_through the position alone makes the number: role_level is 0,
    // role_max_mag_def 8. Inserting or removing a name shifts those behind it as far as the next
    // written number. In the pairs for defence and attack the max comes before the min.
    role_max_mag_def, role_min_mag_def, role_max_phy_atk, role_min_phy_atk, role_max_mag_atk, role_min_mag_atk,
    role_max_tao_atk, role_min_tao_atk, role_hit, role_miss, role_move_speed, role_attack_speed, role_weight,
    role_max_weight, role_equip_weight, role_max_equip_weight, role_brawn, role_max_brawn, role_point, role_point_hp,
    role_point_mp, role_point_phy_atk, role_point_mag_atk, role_point_tao_atk, role_point_phy_def, role_point_mag_def,
    role_ele_1_atk, role_ele_2_atk, role_ele_3_atk, role_ele_4_atk, role_ele_5_atk, role_ele_1_def, role_ele_2_def,
    role_ele_3_def, role_ele_4_def, role_ele_5_def, role_hp_rec, role_mp_rec, role_poison_rec, role_energy,
    role_max_energy, role_burst, role_luck_curse, role_pk, role_prestige, role_meritorious, role_achievement,
    role_reincarnation, role_rein_hp, role_rein_mp, role_rein_max_phy_def, role_rein_min_phy_def,
    role_rein_max_mag_def, role_rein_min_mag_def, role_rein_max_phy_atk, role_rein_min_phy_atk, role_rein_max_mag_atk,
    role_rein_min_mag_atk, role_rein_max_tao_atk, role_rein_min_tao_atk, role_rein_hit, role_rein_miss,
    role_rein_burst, role_rein_weight, role_rein_equip_weight, role_rein_brawn, role_bag_size_0, role_bag_size_1,
    role_bag_size_2, role_bag_size_3, role_bag_size_4, role_warehouse_size, role_warehouse_adv_size, role_max_hp_pct,
    role_max_mp_pct, role_max_phy_def_pct, role_min_phy_def_pct, role_max_mag_def_pct, role_min_mag_def_pct,
    role_max_phy_atk_pct, role_min_phy_atk_pct, role_max_mag_atk_pct, role_min_mag_atk_pct, role_max_tao_atk_pct,
    role_min_tao_atk_pct, role_ele_1_atk_pct, role_ele_2_atk_pct, role_ele_3_atk_pct, role_ele_4_atk_pct,
    role_ele_5_atk_pct, role_ele_1_def_pct, role_ele_2_def_pct, role_ele_3_def_pct, role_ele_4_def_pct,
    role_ele_5_def_pct, role_max_weight_pct, role_max_equip_weight_pct, role_max_brawn_pct, role_hp_rec_pct,
    role_mp_rec_pct, role_poison_rec_pct, role_move_speed_pct, role_attack_speed_pct, role_suck_hp, role_suck_hp_pct,
    role_suck_max_hp_pct, role_suck_mp, role_suck_mp_pct, role_suck_max_mp_pct, role_ref_phy, role_ref_phy_pct,
    role_ref_mag, role_ref_mag_pct, role_imm_mag, role_imm_mag_pct, role_imm_phy, role_imm_phy_pct, role_atk_mode,
    role_can_walk, role_can_run, role_can_turn, role_can_jump_map, role_can_phy_atk, role_can_mag_atk,
    role_can_use_item, role_is_phy_imm, role_is_mag_imm, role_is_stealth, role_has_mana_shield, role_has_collide,
    role_has_repelled, role_can_push, role_can_use_skill, role_is_black, role_has_imm_shield, role_imm_shield,
    role_has_bag_guard, role_has_equip_guard, role_is_gray, role_is_chaos, role_is_poisoning, role_is_ghost,
    role_is_pk, role_can_through, role_can_zhenshi, role_can_opt_bag, role_can_change_atk_mode, role_inner_force,
    role_inner_force_lv, role_inner_force_rec, role_inner_force_rec_pct, role_max_inner_force,
    role_inner_force_exp_pct, role_inner_force_derate_pct, role_big_bag_size, role_is_pretending_dead,
    // Written numbers keep the gaps open. role_can_be_through is 165, so 166, 168 and 170 to 179
    // have no name here, and counting goes on from role_has_team at 180.
    role_is_ignore_inv_detect, role_can_be_through, role_only_show_mp = 167, role_has_shift = 169,
    role_has_team = 180, role_gender, role_head, role_hair, role_hair_color, role_gm_level, role_identify, role_title,
    role_gold_settlement, role_stall, role_friend_switch, role_team_switch, role_has_family, role_exp_pct,
    role_mag_miss, role_intensity, role_attack_pct, role_defense_pct, role_gp_runtime, role_gp, role_ride_switch,
    role_vip_level, role_vip_buytimes, role_lock_switch, role_effect1, role_effect2, role_effect3, role_effect4,
    role_effect5, role_camp, role_avatar, role_rage, role_max_rage, role_hunt_drop_pct, role_ignore_def,
    role_ignore_def_pct, role_ignore_imm, role_ignore_imm_pct, role_ignore_def_valid, role_igonre_imm_valid,
    role_fashion_switch, role_fashion_weapon_switch, role_ignore_mag_imm_pct, role_ignore_phy_imm_pct,
    role_ignore_ref, role_ignore_ref_pct, role_ignore_mag_miss, role_max_hp_base, role_max_mp_base,
    role_max_phy_def_base, role_min_phy_def_base, role_max_mag_def_base, role_min_mag_def_base, role_max_phy_atk_base,
    role_min_phy_atk_base, role_max_mag_atk_base, role_min_mag_atk_base, role_max_tao_atk_base, role_min_tao_atk_base,
    // Easily confused with the attributes that lack the "_ex": role_max_hp_pct is 81, while
    // role_max_hp_pct_ex is 239.
    role_max_hp_pct_ex, role_max_mp_pct_ex, role_max_phy_def_pct_ex, role_min_phy_def_pct_ex, role_max_mag_def_pct_ex,
    role_min_mag_def_pct_ex, role_max_phy_atk_pct_ex, role_min_phy_atk_pct_ex, role_max_mag_atk_pct_ex,
    role_min_mag_atk_pct_ex, role_max_tao_atk_pct_ex, role_min_tao_atk_pct_ex, role_extra_proficiency_inc,
    role_ignore_phy_def, role_ignore_phy_def_pct, role_ignore_mag_def, role_ignore_mag_def_pct, role_ignore_ele_1_def,
    role_ignore_ele_2_def, role_ignore_ele_3_def, role_ignore_ele_4_def, role_ignore_ele_5_def,
    role_ignore_ele_1_def_pct, role_ignore_ele_2_def_pct, role_ignore_ele_3_def_pct, role_ignore_ele_4_def_pct,
    // This is 266, which leaves 267 to 299 unnamed before the pairs begin at 300.
    role_ignore_ele_5_def_pct, role_spell_speed_pct,

// Calls X for ten numbers by pasting a last digit to `tens`. An empty `tens` gives 0 to 9 without
// a leading zero, which would make the numbers octal and change the names.
#define TEN_OF(X, tens) X(tens##0) X(tens##1) X(tens##2) X(tens##3) X(tens##4) X(tens##5) X(tens##6) X(tens##7) \
    X(tens##8) X(tens##9)
// The attribute takes the even number and its value the odd one after it: pair 7 is 314 and 315.
// Code can therefore reach pair n as role_dyn_att0 + 2 * n.
#define PAIR(number) role_dyn_att##number = 300 + 2 * number, role_dyn_value##number,
// One number each, so role_custom_att_25 is 525.
#define CUSTOM(number) role_custom_att_##number = 500 + number,
    // A hundred pairs fill 300 to 499. role_dyn_att_end then becomes 500, the same number as
    // role_custom_att_0, so it is a bound and not an attribute.
    TEN_OF(PAIR, ) TEN_OF(PAIR, 1) TEN_OF(PAIR, 2) TEN_OF(PAIR, 3) TEN_OF(PAIR, 4)
    TEN_OF(PAIR, 5) TEN_OF(PAIR, 6) TEN_OF(PAIR, 7) TEN_OF(PAIR, 8) TEN_OF(PAIR, 9)
    role_dyn_att_end,
    // Twenty tens make 200 attributes, 500 to 699, and the end marker 700.
    TEN_OF(CUSTOM, ) TEN_OF(CUSTOM, 1) TEN_OF(CUSTOM, 2) TEN_OF(CUSTOM, 3) TEN_OF(CUSTOM, 4)
    TEN_OF(CUSTOM, 5) TEN_OF(CUSTOM, 6) TEN_OF(CUSTOM, 7) TEN_OF(CUSTOM, 8) TEN_OF(CUSTOM, 9)
    TEN_OF(CUSTOM, 10) TEN_OF(CUSTOM, 11) TEN_OF(CUSTOM, 12) TEN_OF(CUSTOM, 13) TEN_OF(CUSTOM, 14)
    TEN_OF(CUSTOM, 15) TEN_OF(CUSTOM, 16) TEN_OF(CUSTOM, 17) TEN_OF(CUSTOM, 18) TEN_OF(CUSTOM, 19)
    role_custom_att_end,
#undef CUSTOM
#undef PAIR
#undef TEN_OF
    // An array of this size has room for each attribute number, the unnamed ones in the gaps
    // included.
    role_attr_max = role_custom_att_end,
    // clang-format on
};

// Values of the player beyond 32 bits.
enum role_attr_ext : int {
    // These count from 0 again, so role_exp has the same number as role_level in role_attr. A bare
    // number means nothing until it is known which of the two enums it belongs to.
    role_exp,
    role_ingot,
    role_bind_ingot,
    role_integral,
    role_gold,
    role_bind_gold,
    role_gold_deposit,
    role_inner_force_exp,
    role_attr_ext_max,
};

// ---- Items

// Where an item lies: on its role, in a page of the bag (40 cells each), in one of the two warehouses (40 and 144
// cells) or in a slot that extends the bag. The hero companion has the same places.
enum item_site : u16 {
    // 0 is no place; the first group of places on the role runs from 1 to 21.
    site_nullptr,
    site_weapon,
    site_helmet,
    // Places that exist twice have neighbouring numbers: the wrists 3 and 4, the rings 10 and 11.
    site_wrist_0,
    site_wrist_1,
    site_armor,
    site_juju,
    site_shoes,
    site_shoulder,
    site_necklace,
    site_ring_0,
    site_ring_1,
    site_medal,
    site_gem,
    site_wings,
    site_amulet,
    site_mount,
    site_shield,
    site_fashion,
    site_hat,
    site_gloves,
    site_jewelry,
    site_equip_end,

    // The end of one range is the first cell of the next: 22 is both site_equip_end and the bag's
    // first cell. Cell n of a page, counted from 0, is the page's start plus n, so cell 5 of the
    // second page is 67.
    site_bag_0 = site_equip_end,
    site_bag_1 = 62,
    site_bag_2 = 102,
    site_bag_3 = 142,
    site_bag_4 = 182,
    // The smaller warehouse covers 222 to 261.
    site_warehouse = 222,
    // 144 cells from 262 on end at 405, just before site_bag_end. A change of any page's size
    // would move the starts behind it, and these are written as plain numbers.
    site_warehouse_adv = 262,
    site_bag_end = 406,

    // The slots that extend the bag take one number each, 406 to 410, unlike the pages, whose
    // names mark only a first cell.
    site_expand_0 = site_bag_end,
    site_expand_1,
    site_expand_2,
    site_expand_3,
    site_expand_4,
    site_expand_end,

    // 411 ends the places so far but not the enum: site_glasses has the same number, and the later
    // places on the role lie above it. A check against site_end alone would leave these out.
    site_end = site_expand_end,
    site_,

    // Further places on the role.
    site_glasses = site_expand_end,
    // This is 412, the same as site_, so a switch can't have a case for both.
    site_bracelet_0,
    site_bracelet_1,
    site_mask,
    site_kneelet,
    site_chestplate,
    site_cloak,
    site_earrings,
    site_headwear,
    site_legguard,
    site_jade,
    site_instrument,
    site_hangings,
    site_fashion_weapon,
    // The reserved places run from 425 to 433, directly before the custom ones.
    site_equip_reserved_1,
    site_equip_reserved_2,
    site_equip_reserved_3,
    site_equip_reserved_4,
    site_equip_reserved_5,
    site_equip_reserved_6,
    site_equip_reserved_7,
    site_equip_reserved_8,
    site_equip_reserved_9,
    // This is 434, and names follow for the first twenty, up to 453. The others have only numbers:
    // custom place n is site_equip_custom_0 + n, with n below 150.
    site_equip_custom_0,
    site_equip_custom_1,
    site_equip_custom_2,
    site_equip_custom_3,
    site_equip_custom_4,
    site_equip_custom_5,
    site_equip_custom_6,
    site_equip_custom_7,
    site_equip_custom_8,
    site_equip_custom_9,
    site_equip_custom_10,
    site_equip_custom_11,
    site_equip_custom_12,
    site_equip_custom_13,
    site_equip_custom_14,
    site_equip_custom_15,
    site_equip_custom_16,
    site_equip_custom_17,
    site_equip_custom_18,
    site_equip_custom_19,
    // Written out because counting on would give 454; 434 + 150 is 584.
    site_equip_custom_end = 584, // there are 150 of them
};

// The fields of an item that change by themselves (ItemAttrNtf).
enum item_attr : u32 {
    // Counts from 0, so a position change has number 0 and can't be told from a field that was
    // left zeroed.
    item_att_pos,
    item_att_amount,
    item_att_durability,
    item_att_max_durability,
    item_att_use_count,
    item_att_is_bound,
    item_att_life,
    item_att_skill_id,
    item_att_cd,
};

// What the window for selling and repairing is open for.
enum FIXSELL_TYPE : u8 { SELL_TYPE, FIX_TYPE, ADV_FIX_TYPE };

// ---- Money

enum stall_price_type : u8 { stall_price_gold, stall_price_ingot, stall_price_max };

// As an enum class it doesn't convert from an integer by itself, which keeps the mall's differing
// numbers from slipping in without the function below.
enum class PRICE_TYPE : int { unknown, gold, bind_gold, ingot, bind_ingot, integral };

// The mall has numbers of its own. Unknown ones are ingots.
constexpr PRICE_TYPE ConvertValueTypeToPriceType(u8 value_type)
{
    // The mall's number is the index, so the order of this list is the mapping: 3 gives gold,
    // which is 1 in PRICE_TYPE. Reordering it would change the currency of prices.
    constexpr PRICE_TYPE types[] = {PRICE_TYPE::ingot, PRICE_TYPE::bind_ingot, PRICE_TYPE::integral, PRICE_TYPE::gold,
                                    PRICE_TYPE::bind_gold};
    // A u8 can't be negative, so the upper bound is enough; 5 and above fall back to ingots.
    return value_type < std::size(types) ? types[value_type] : PRICE_TYPE::ingot;
}

// The values also work as bits: item is 1, role is 2, and both together are 3.
enum CBG_OPEN_STATUS : u32 { e_CBG_OPEN_NULL, e_CBG_OPEN_ITEM, e_CBG_OPEN_ROLE, e_CBG_OPEN_ITEM_AND_ROLE };

// ---- Quests and notices

// The lists of a quest's goals.
enum quest_track_state : int {
    // The lists have the numbers 1 to 7; 0 is none, and the max of 8 sizes an array indexed by
    // them directly.
    quest_track_state_null,
    quest_track_state_group_hunting,
    quest_track_state_hunting,
    quest_track_state_huntlevel,
    quest_track_state_group_item,
    quest_track_state_item,
    quest_track_state_apply_item,
    quest_track_state_npc,
    quest_track_state_max,
};

enum eSysMsgType : u8 {
    // Counting starts at 8, so the three that follow are 9, 10 and 11.
    eMsgType_SysInfo = 8,
    eMsgType_ActiveNotice,
    eMsgType_SysNotice,
    eMsgType_PlayerNotice,
};

} // namespace protocol
