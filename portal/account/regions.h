// Where in the country an account may belong.
#pragma once

#include <QString>

#include <vector>

namespace portal {

struct Region {
    QString code, name;
};
struct Province : Region {
    std::vector<Region> cities; // none for the smallest
};

const std::vector<Province>& provinces();

} // namespace portal
