// Pictures for the portal: lanterns on the river, painted for any name, so that every address of a picture leads to
// one.
#pragma once

#include <string>

namespace sample {

// An SVG. Names with "head" or "avatar" give a face, those with "icon" a sign, "splash" a tall picture, others a wide
// one.
std::string PaintPicture(const std::string& name);

// A dark skin of the portal: an archive with pictures in place of the app's own.
std::string SkinPack();

} // namespace sample
