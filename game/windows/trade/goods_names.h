// Which of many goods have a text in their names, for a field that is typed into. Each further letter looks only at
// what was left, and one that is taken back costs nothing.
#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <vector>

class GoodsNames {
public:
    struct Good {
        std::string_view name; // its owner keeps it
        uint16_t id;
    };
    explicit GoodsNames(std::vector<Good> goods) : m_goods(std::move(goods)) {}

    // Places in Goods(), in its order; valid until the next call.
    std::span<const uint32_t> Matching(std::string_view text);
    const std::vector<Good>& Goods() const { return m_goods; }

private:
    struct Step {
        std::string text;
        std::vector<uint32_t> found;
    };
    std::vector<Good> m_goods;
    std::vector<Step> m_steps; // each text begins with the one before
};
