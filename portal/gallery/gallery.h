// A page with every shared view, to look at them in light and dark.
#pragma once

#include "portal/app/core/router.h"
#include "portal/app/views/pictures.h"

namespace portal {

std::span<const Route> galleryRoutes();

// Paints the pictures that the gallery shows; other addresses go on to `others`.
FetchPicture withGalleryPictures(FetchPicture others);

} // namespace portal
