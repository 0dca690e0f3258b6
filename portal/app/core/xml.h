// The small XML files of the host and the operators.
#pragma once

#include <QString>

namespace pugi {
class xml_node;
}

namespace portal {

// All text and character data of the first child with that name, in document order; "" when there is none.
QString xmlChildText(const pugi::xml_node& element, const char* name);

} // namespace portal
