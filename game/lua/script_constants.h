// The numbers that scripts know by name: events, and the columns of the tables of items, skills, buffs, suits and
// attributes.
#pragma once

#include <functional>
#include <string>

void ForEachScriptConstant(const std::function<void(const std::string& name, int value)>& take);
