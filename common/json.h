// JSON as all rooms use it: reading and writing are compiled once, in json.cpp, and not in each source that does them.
#pragma once

#include <nlohmann/json.hpp>

#include <string>

using Json = nlohmann::json;
using OrderedJson = nlohmann::ordered_json; // where readers mind the order of members; slow with many

namespace common {
using JsonText = nlohmann::detail::iterator_input_adapter<std::string::const_iterator>;
}

extern template class nlohmann::basic_json<>;
extern template class nlohmann::basic_json<nlohmann::ordered_map>;
extern template class nlohmann::detail::serializer<nlohmann::json>;
extern template class nlohmann::detail::serializer<nlohmann::ordered_json>;
extern template class nlohmann::detail::lexer<nlohmann::json, common::JsonText>;
extern template class nlohmann::detail::parser<nlohmann::json, common::JsonText>;
