#include "portal/app/core/xml.h"

#include <pugixml.hpp>

#include <string>

namespace portal {

QString xmlChildText(const pugi::xml_node& element, const char* name)
{
    std::string text;
    for (const pugi::xml_node& part : element.child(name).children())
        if (part.type() == pugi::node_pcdata || part.type() == pugi::node_cdata)
            text += part.value();
    return QString::fromStdString(text);
}

} // namespace portal
