// The font that a text asks for, or the usual one: a text in a font that nobody configured would be invisible.
#pragma once

#include <string_view>

struct FontInfo;

// A name that isn't known is logged once. None before the fonts are there.
const FontInfo* FontOrUsual(std::string_view name);
