// What pugixml leaves to its users.
#pragma once

#include <string>

namespace pugi {
class xml_node;
}

// The texts of an element and everything in it, joined.
std::string InnerText(const pugi::xml_node& node);
// The element as it would stand in a file, on one line.
std::string OuterXml(const pugi::xml_node& node);
