// Skills that the game treats in ways of their own. A link is what all levels of a skill share.
#pragma once

#include <cstdint>

enum SkillLink : uint16_t {
    ZHILIAO_SKILLLINK = 9,
    DRUG_SKILLLINK = 11,
    HUICHUN_SKILLLINK = 24,
    TAOSKILL1_SKILLLINK = 46,
    TAOSKILL2_SKILLLINK = 47,
    RUSH_SKILLLINK = 48,
    move_skilllinkid = 50,
    IVISIABLE_SKILLLINK = 52,
    HUOFU_SKILLLINK = 55,
    GONGSHA_SKILLLINK = 56,
    CHISHA_SKILLLINK = 57,
    BANYUE_SKILLLINK = 58,
    FIRE_SKILLLINK = 59,
    MAGICSHIELD_SKILLLINK = 75,
    ITEM_MOVE_SKILLLINKID = 96,
    ITEM_BACKCITY_SKILLLINKID = 97,
    POJI_SKILLLINK = 128,
    PODUN_SKILLLINK = 129,
    MULTIDRUG_SKILLLINK = 3117,
    TAOSKILL3_SKILLLINK = 3130,
};

// Their ids, for those that have no levels.
constexpr uint16_t DIG_SKILLID = 62, DIGMINE_SKILLID = 68;
constexpr int DIGWEAP_ITEMID = 1204; // what one digs with

// The switches of a warrior's strikes, as scripts and servers number them.
enum SkillSwitchIndex : int { GONGSHA_INDEX = 2, CHISHA_INDEX, BANYUE_INDEX, POJI_INDEX, PODUN_INDEX, SwitchCount };

enum AttackType : int {
    ATTACK_COMMON,
    ATTACK_FIRE,   // a charge
    ATTACK_CHISHA, // a thrust through two tiles
    ATTACK_BANYUE, // a sweep
    ATTACK_GONGSHA,
    ATTACK_DIGMINE,
    ATTACK_POJI,
    ATTACK_PODUN,
};
