#include "game/util/values/xml_text.h"

#include <pugixml.hpp>

#include <sstream>

std::string InnerText(const pugi::xml_node& node)
{
    struct Collect : pugi::xml_tree_walker {
        std::string text;
        bool for_each(pugi::xml_node& each) override
        {
            if (each.type() == pugi::node_pcdata || each.type() == pugi::node_cdata)
                text += each.value();
            return true;
        }
    };
    if (!node.first_child().next_sibling() && !node.first_child().first_child()) // nearly always
        return node.child_value();
    Collect collect;
    pugi::xml_node walked = node;
    walked.traverse(collect);
    return std::move(collect.text);
}

std::string OuterXml(const pugi::xml_node& node)
{
    std::ostringstream text;
    node.print(text, "", pugi::format_raw);
    return std::move(text).str();
}
