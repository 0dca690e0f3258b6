// Sizes of what a role carries.
#pragma once

struct Const {
    static constexpr int MAX_BAG_COUNT = 5;
    static constexpr int MAX_SLOT_PER_BAG = 40;
    static constexpr int MAX_BAG_SLOT = 200;
    static constexpr int MAX_WAREHOUSE_SIZE = 40;
    static constexpr int MAX_WAREHOUSE_ADV_SIZE = 144;
    static constexpr int ROLEEQUIEMNT_COUNT = 194;
    static constexpr int PACKTOOL_COUNT = 5;
    static constexpr int MAX_CUSTOM_EQUIP_SIZE = 150;
};
