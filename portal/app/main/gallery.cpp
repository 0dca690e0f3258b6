#include "portal/app/main/gallery.h"

namespace portal {

class GalleryLogic : public PageLogic {
    Q_OBJECT
};

std::span<const Route> galleryRoutes()
{
    static const Route rows[]{
        {"/gallery_screen", "app/main/GalleryPage.qml", Login::No, make<GalleryLogic>},
    };
    return rows;
}

} // namespace portal

#include "gallery.moc"
